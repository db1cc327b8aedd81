import { inject, type OnDestroy, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { DomRefService } from '../chrome';

/** The document's scrolling and the window's resizing, reported while a tour asks for them. */
@Service()
export class TourEventListenerService implements OnDestroy {
  private readonly document = inject(DomRefService).getNativeDocument();
  private readonly window = inject(DomRefService).getNativeWindow();

  readonly scrollEvent = new Subject<{ scrollX: number; scrollY: number }>();
  readonly resizeEvent = new Subject<Event>();

  // The browser attaches the same function only once, however often listening is started.
  private readonly onScroll = () =>
    this.scrollEvent.next({ scrollX: this.window.scrollX, scrollY: this.window.scrollY });
  private readonly onResize = (event: Event) => this.resizeEvent.next(event);

  startListeningScrollEvents(): void {
    this.document.addEventListener('scroll', this.onScroll);
  }

  stopListeningScrollEvents(): void {
    this.document.removeEventListener('scroll', this.onScroll);
  }

  startListeningResizeEvents(): void {
    this.window.addEventListener('resize', this.onResize);
  }

  stopListeningResizeEvents(): void {
    this.window.removeEventListener('resize', this.onResize);
  }

  ngOnDestroy(): void {
    this.stopListeningScrollEvents();
    this.stopListeningResizeEvents();
  }
}
