import { rowHeightOf } from '#ui';

/** The height of a row in a list of cards to pick from. */
export const pickerRowHeight = () => rowHeightOf(60);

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
  const height = pickerRowHeight();
  const top = list.getBoundingClientRect().top + index * height;
  const view = scroller.getBoundingClientRect();
  const above = top - view.top - covered;
  const below = top + height - view.bottom;
  scroller.scrollTop += above < 0 ? above : Math.max(below, 0);
}
