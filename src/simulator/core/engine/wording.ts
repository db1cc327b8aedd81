/**
 * Gives the ending for log lines; 0 takes the "s" too.
 */
export const plural = (count: number) => (count === 1 ? '' : 's');

/** "1 card", "3 cards". */
export const cardCount = (count: number) => `${count} card${plural(count)}`;
