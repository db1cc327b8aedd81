/*
 * Evaluates breakpoint queries with matchMedia and passes the results on to watches, elements,
 * streams and plain resize listeners. A resize event notifies them at once unless the throttle
 * timer is running; in that case it is only recorded, and the timer notifies when it ends. Streams
 * are shared by cleaned query text, while each watch keeps its own last result.
 */
import { DestroyRef, DOCUMENT, inject, Service } from '@angular/core';
import { BehaviorSubject, defer, distinctUntilChanged, type Observable, Subject } from 'rxjs';
import { Environment } from '#core';
import { MEDIA_CONFIG } from './media-config';
import { MediaQueryParser } from './media-query-parser';
import { MediaReflection } from './media-reflection';

export interface MediaElementController {
  showElement(): void;
  hideElement(): void;
}

interface Watch {
  query: string;
  matches: boolean;
  react(matches: boolean): void;
}

/** Answers breakpoint queries such as "<md" or ">=hlg and >md", once or as the window changes. */
@Service()
export class MediaService {
  private readonly config = inject(MEDIA_CONFIG);
  private readonly window = inject(DOCUMENT).defaultView;
  private readonly parser = new MediaQueryParser(this.config.breakpoints);
  private readonly watches = new Set<Watch>();
  private readonly elements = new Map<MediaElementController, string>();
  private readonly streams = new Map<string, BehaviorSubject<boolean>>();
  private readonly resized$ = new Subject<void>();
  private resized = false;
  private throttleTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    const onResize = () => {
      this.resized = true;
      if (this.throttleTimer === undefined) this.notifyAndThrottle();
    };
    this.window?.addEventListener('resize', onResize);
    inject(DestroyRef).onDestroy(() => {
      this.window?.removeEventListener('resize', onResize);
      clearTimeout(this.throttleTimer);
    });
  }

  /**
   * An empty query, or a document without a window, counts as not matching.
   */
  isMedia(query: string | null | undefined): boolean {
    if (query && this.window) return this.window.matchMedia(this.parser.parseQuery(query)).matches;
    if (!Environment.production) console.error('Media query was null.');
    return false;
  }

  /** The current result at once, then each change. */
  whenMedia(query: string | null | undefined): Observable<boolean> {
    const text = this.parser.cleanQuery(query ?? '');
    // Looked up at subscription, because a resize ends the subjects that nobody follows.
    return defer(() => {
      // A stored subject replays its last result, so further subscribers to a query need no
      // evaluation of their own.
      const subject = this.streams.get(text) ?? new BehaviorSubject(this.isMedia(text));
      this.streams.set(text, subject);
      return subject;
    }).pipe(distinctUntilChanged());
  }

  whenResized(): Observable<void> {
    return this.resized$.asObservable();
  }

  getConfig(): { throttle: number } {
    return { throttle: this.config.throttle };
  }

  register<T extends object>(component: T): MediaReflection<T> {
    return new MediaReflection(component, {
      watch: (query, react) => {
        // The first result is kept as well as reported, so that notify can recognise a change.
        const watch = { query, react, matches: this.isMedia(query) };
        this.watches.add(watch);
        react(watch.matches);
        return () => this.watches.delete(watch);
      },
    });
  }

  registerElement(controller: MediaElementController, query: string): void {
    this.elements.set(controller, query);
    this.showOrHide(controller, query);
  }

  deregisterElement(controller: MediaElementController): void {
    this.elements.delete(controller);
  }

  private notifyAndThrottle(): void {
    // The timer is set before anyone is notified, so a resize event sent by a reaction is recorded
    // and cannot start a nested round.
    this.throttleTimer = setTimeout(() => {
      this.throttleTimer = undefined;
      // The event that started the throttle also set the flag, so a lone resize at 0 ms notifies
      // at 0 and 25 ms and stops at 50 ms.
      if (!this.resized) return;
      this.resized = false;
      this.notifyAndThrottle();
    }, this.config.throttle);
    this.notify();
  }

  private notify(): void {
    for (const watch of this.watches) {
      // Past this check the answer has flipped, so negating the stored result gives the new one
      // without asking matchMedia again.
      if (this.isMedia(watch.query) === watch.matches) continue;
      watch.matches = !watch.matches;
      watch.react(watch.matches);
    }
    for (const [controller, query] of this.elements) this.showOrHide(controller, query);
    for (const [query, subject] of this.streams) {
      // Dropping unfollowed subjects keeps the map from growing with every query ever used.
      if (subject.observed) subject.next(this.isMedia(query));
      else this.streams.delete(query);
    }
    // Coming last, this lets resize listeners find the watches, elements and streams already
    // updated.
    this.resized$.next();
  }

  private showOrHide(controller: MediaElementController, query: string): void {
    if (this.isMedia(query)) controller.showElement();
    else controller.hideElement();
  }
}
