import { EMPTY, Observable, skip, switchMap, takeUntil, timer } from 'rxjs';
import type { MasterDetailComponent } from '#shell/frame';

/** The panel changes the width at once, and the grid its columns a moment later. */
const SETTLING_MS = 500;

/**
 * Keeps a card where it is on the screen while the detail panel opens or closes, which gives the
 * grid another number of columns. A card that is out of view is not followed.
 */
export function holdCardInPlace(
  frame: MasterDetailComponent,
  offsetOfCard: () => number | undefined,
): Observable<never> {
  return frame.isPanelVisible$.pipe(
    skip(1),
    switchMap(() => {
      const scroller = frame.scrollElement();
      const content = frame.scrolledContent()?.nativeElement;
      const offset = offsetOfCard();
      if (!scroller || !content || offset === undefined) return EMPTY;
      const place = offset - scroller.scrollTop;
      if (Math.abs(place) > scroller.clientHeight) return EMPTY;
      const hold = () => (scroller.scrollTop = (offsetOfCard() ?? offset) - place);
      return whileResizing(content, hold).pipe(takeUntil(timer(SETTLING_MS)));
    }),
  );
}

/** Calls back after each layout that has changed the size, and before it is painted. */
function whileResizing(element: HTMLElement, onResize: () => void): Observable<never> {
  return new Observable(() => {
    const sizes = new ResizeObserver(onResize);
    sizes.observe(element);
    return () => sizes.disconnect();
  });
}
