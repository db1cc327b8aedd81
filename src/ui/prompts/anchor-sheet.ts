const WIDTH = 280;
const GAP = 4;
const EDGE = 8;

/** Whether a menu should open at its control: with a mouse, the bottom of the screen is far away. */
export function prefersAnchoredSheet(): boolean {
  return !!globalThis.matchMedia?.('(pointer: fine) and (min-width: 768px)').matches;
}

/** Places an action sheet or an alert below its control, or above it where there is more room. */
export function anchorSheet(
  sheet: HTMLIonActionSheetElement | HTMLIonAlertElement,
  control: Element,
): void {
  sheet.animated = false;
  sheet.cssClass = ['anchored', sheet.cssClass ?? []].flat();
  const { top, bottom, left } = control.getBoundingClientRect();
  const [above, below] = [top, innerHeight - bottom];
  const x = Math.max(EDGE, Math.min(left, innerWidth - WIDTH - EDGE));
  const inset =
    below >= above
      ? `${bottom + GAP}px auto auto ${x}px`
      : `auto auto ${innerHeight - top + GAP}px ${x}px`;
  sheet.style.setProperty('--anchored-inset', inset);
  sheet.style.setProperty('--anchored-width', `${WIDTH}px`);
  sheet.style.setProperty('--anchored-height', `${Math.max(above, below) - GAP - EDGE}px`);
}
