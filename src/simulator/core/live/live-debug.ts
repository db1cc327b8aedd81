/** Switch this on to follow the live channel in the console. */
export const LIVE_DEBUG = false;
