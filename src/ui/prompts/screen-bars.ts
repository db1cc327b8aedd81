/** The pages' own bars. A message that covered one would put its buttons where theirs are. */
const BARS = 'ion-toolbar, ion-footer, qv-sticky-header';

/** They come and go above the bars, and leave them in their place. */
const PASSING = 'ion-action-sheet, ion-alert, ion-loading, ion-toast';

/** A sheet leaves as much of the page in sight above its header. */
const SHEET_GAP = 16;

/** The height of the header at the top of the screen, with the bar that sticks to it. */
export function heightOfTopBars(): number {
  let height = 0;
  for (let bar = barAt(1) ?? barAt(SHEET_GAP); bar; bar = barAt(height + 1)) {
    const { bottom } = bar.getBoundingClientRect();
    if (bottom <= height) break;
    height = bottom;
  }
  return height;
}

/** The height of the tabs or of a form's buttons at the bottom of the screen. */
export function heightOfBottomBars(): number {
  const bar = barAt(innerHeight - 1);
  return bar ? innerHeight - bar.getBoundingClientRect().top : 0;
}

function barAt(y: number): Element | null | undefined {
  const elements = document.elementsFromPoint(innerWidth / 2, y);
  return elements.find((element) => !element.closest(PASSING))?.closest(BARS);
}
