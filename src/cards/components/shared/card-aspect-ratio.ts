/** Width over height. */
export const CARD_ASPECT_RATIO = 0.70874;
