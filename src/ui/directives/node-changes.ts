import { Observable } from 'rxjs';

/** The batches of mutations below an element in which nodes were added or removed. */
export function nodeChanges(element: Element): Observable<MutationRecord[]> {
  return new Observable((subscriber) => {
    const observer = new MutationObserver((changes) => subscriber.next(changes));
    observer.observe(element, { childList: true, subtree: true });
    return () => observer.disconnect();
  });
}
