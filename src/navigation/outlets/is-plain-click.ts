/** False for the clicks with which people ask the browser for a new tab or window. */
export function isPlainClick(click: Event): boolean {
  if (!(click instanceof MouseEvent)) return true;
  return click.button === 0 && !click.ctrlKey && !click.metaKey && !click.shiftKey;
}
