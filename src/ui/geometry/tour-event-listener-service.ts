import { DOCUMENT, inject, type OnDestroy, Service } from '@angular/core';
import { Subject } from 'rxjs';

/** The document's scrolling and the window's resizing, reported while a tour asks for them. */
@Service()
export class TourEventListenerService implements OnDestroy {
  private readonly document = inject(DOCUMENT);

  readonly scrollEvent = new Subject<{ scrollX: number; scrollY: number }>();
  readonly resizeEvent = new Subject<Event>();

  // The browser attaches the same function only once, however often listening is started.
  private readonly onScroll = () => this.scrollEvent.next({ scrollX, scrollY });
  private readonly onResize = (event: Event) => this.resizeEvent.next(event);

  startListeningScrollEvents(): void {
    this.document.addEventListener('scroll', this.onScroll);
  }

  stopListeningScrollEvents(): void {
    this.document.removeEventListener('scroll', this.onScroll);
  }

  startListeningResizeEvents(): void {
    window.addEventListener('resize', this.onResize);
  }

  stopListeningResizeEvents(): void {
    window.removeEventListener('resize', this.onResize);
  }

  ngOnDestroy(): void {
    this.stopListeningScrollEvents();
    this.stopListeningResizeEvents();
  }
}
