import type { Edges } from '../events';

const WIDTH = 280;
const GAP = 4;
const EDGE = 8;

/** Whether a menu should open at its control: with a mouse, the bottom of the screen is far away. */
export function prefersAnchoredSheet(): boolean {
  return !!globalThis.matchMedia?.('(pointer: fine) and (min-width: 768px)').matches;
}

/**
 * Places an action sheet or an alert below these edges, or above them where there is more room. A
 * sheet of a known height that fits neither below nor above stands beside them.
 */
export function anchorSheet(
  sheet: HTMLIonActionSheetElement | HTMLIonAlertElement,
  { top, bottom, left, right }: Edges,
  height?: number,
): void {
  sheet.animated = false;
  sheet.cssClass = ['anchored', sheet.cssClass ?? []].flat();
  // Ionic sets the class only after the sheet has shown at the bottom of the screen for a moment.
  sheet.classList.add('anchored');
  const [above, below] = [top, innerHeight - bottom].map((room) => room - GAP - EDGE) as [
    number,
    number,
  ];
  const isBelow = height === undefined ? below >= above : below >= height || below >= above;
  const place = (x: number, inset: string, room: number) => {
    const start = Math.max(EDGE, Math.min(x, innerWidth - WIDTH - EDGE));
    sheet.style.setProperty('--anchored-inset', `${inset} ${start}px`);
    sheet.style.setProperty('--anchored-width', `${WIDTH}px`);
    sheet.style.setProperty('--anchored-height', `${room}px`);
  };

  if (height !== undefined && height > Math.max(above, below)) {
    const hasRoom = right + GAP + WIDTH + EDGE <= innerWidth;
    const start = Math.max(EDGE, innerHeight - height - EDGE);
    const x = hasRoom ? right + GAP : left - GAP - WIDTH;
    place(x, `${start}px auto auto`, innerHeight - 2 * EDGE);
  } else if (isBelow) {
    place(left, `${bottom + GAP}px auto auto`, below);
  } else {
    place(left, `auto auto ${innerHeight - top + GAP}px`, above);
  }
}
