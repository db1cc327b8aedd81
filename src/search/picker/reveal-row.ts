/** The height of a row in a list of cards to pick from. */
export const PICKER_ROW_HEIGHT = 60;

/**
 * Scrolls just far enough for a row of the list to be in view.
 *
 * @param covered The height of what sticks to the top of the scroller, and would hide the row.
 */
export function revealRow(
  scroller: HTMLElement,
  list: Element,
  index: number,
  covered: number,
): void {
  const top = list.getBoundingClientRect().top + index * PICKER_ROW_HEIGHT;
  const view = scroller.getBoundingClientRect();
  const above = top - view.top - covered;
  const below = top + PICKER_ROW_HEIGHT - view.bottom;
  scroller.scrollTop += above < 0 ? above : Math.max(below, 0);
}
