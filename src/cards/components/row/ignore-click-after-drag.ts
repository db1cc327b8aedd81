/**
 * A sliding row moves with the mouse, so a drag ends in a click on whatever it began on: that would
 * close the row again, or press one of its buttons. Returns the function that stops listening.
 */
export function ignoreClickAfterDrag(row: HTMLElement): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  let wasDragged = false;
  row.addEventListener('pointerdown', () => (wasDragged = false), options);
  row.addEventListener('ionDrag', () => (wasDragged = true), options);
  row.addEventListener(
    'click',
    (event) => {
      // A click by keyboard has no detail.
      if (wasDragged && event.detail) event.stopPropagation();
    },
    options,
  );
  return () => listening.abort();
}
