import { delay, EMPTY, filter, fromEvent, merge, type Observable, tap } from 'rxjs';

/**
 * The ways out of a tour that work between two steps too: Escape, and the back button of the
 * browser or the phone. While this is subscribed, no key press reaches the page's own shortcuts.
 */
export function tourExits$(document: Document): Observable<unknown> {
  const window = document.defaultView;
  if (!window) return EMPTY;
  const escape$ = fromEvent<KeyboardEvent>(window, 'keydown', { capture: true }).pipe(
    tap((event) => event.stopPropagation()),
    filter(({ key }) => key === 'Escape'),
  );
  // The router answers a turn later, and would cancel a navigation that `finished` began before.
  const historyMoved$ = fromEvent(window, 'popstate').pipe(delay(0));
  return merge(escape$, historyMoved$, fromEvent(document, 'ionBackButton'));
}
