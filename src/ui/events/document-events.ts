import { DOCUMENT, inject, Service } from '@angular/core';
import { filter, fromEvent, type Observable, share } from 'rxjs';
import { isOnTopPage } from '#platform';

/** One listener on the document for each kind of event, kept only while somebody follows it. */
@Service()
export class DocumentEvents {
  private readonly document = inject(DOCUMENT);
  private readonly streams = new Map<string, Observable<Event>>();

  on<K extends keyof DocumentEventMap>(type: K): Observable<DocumentEventMap[K]> {
    let stream = this.streams.get(type);
    if (!stream) {
      // Browsers make touch listeners of the document passive, and those can't prevent anything.
      stream = fromEvent(this.document, type, { passive: false }).pipe(share());
      this.streams.set(type, stream);
    }
    return stream as Observable<DocumentEventMap[K]>;
  }

  /** Key presses anywhere, unless the element's page was left or lies under an overlay. */
  keysFor(element: HTMLElement): Observable<KeyboardEvent> {
    return this.on('keydown').pipe(filter(() => isOnTopPage(element)));
  }
}
