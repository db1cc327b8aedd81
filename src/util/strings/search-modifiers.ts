/** The value may stand anywhere in the field. */
export const MOD_FUZZY = '~';
/** In a pattern, each word is captured; in a search key, the value is one phrase. */
export const MOD_GROUPS = '#';
/** The condition must not hold. */
export const MOD_NEGATE = '!';
/** In a pattern, the words keep their order; in a search key, nothing else may be there. */
export const MOD_ONLY = ':';
/** The value stands at the start of a line. */
export const MOD_ANCHOR = '^';
