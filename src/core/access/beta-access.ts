/** Puts the whole application behind the role of the beta testers. */
export const BETA_ACCESS_REQUIRED: boolean = false;
