import {
  type AfterViewInit,
  booleanAttribute,
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import type { RefresherCustomEvent, ScrollCustomEvent } from '@ionic/core/components';
import { firstValueFrom, ReplaySubject, Subject } from 'rxjs';
import type { BackButtonEvent } from '#navigation';
import { MediaService, mediaSignal, ScopedTimer } from '#ui';
import { DomEvents } from '#util';

/** Lets a tap finish before the content moves under the finger. */
export const GESTURE_DELAY = 100;

const RETRY_MS = 50;

const CONTROLS = 'ion-buttons, ion-button, ion-select, ion-toggle, button, a, input, label';

/**
 * What the frame of a main page and that of a detail page share: the scrolling content, its
 * events, and the gestures on the title.
 *
 * Several outputs are made from subjects, since it matters whether anybody listens: a listener
 * replaces the default action, and only a page that listens gets a pull-to-refresh.
 */
@Directive()
export abstract class ScrollingFrame implements AfterViewInit {
  readonly name = input<string | null | undefined>(null);
  readonly backgroundImage = input<string | null | undefined>(null);
  readonly contentScrollbar = input<'default' | 'none' | 'overlay'>('none');
  readonly forceOverscroll = input(false, { transform: booleanAttribute });
  readonly fullscreen = input(true, { transform: booleanAttribute });
  readonly invertToolbars = input(false, { transform: booleanAttribute });
  readonly mobileHeader = input(true, { transform: booleanAttribute });
  /** Lays the content out without Ionic's scrolling element. Read once. */
  readonly native = input(false, { transform: booleanAttribute });
  readonly scrollEnabled = input(true, { transform: booleanAttribute });
  readonly scrollEvents = input(false, { transform: booleanAttribute });
  readonly scrollX = input(true, { transform: booleanAttribute });
  readonly scrollY = input(true, { transform: booleanAttribute });
  readonly titleEnabled = input(true, { transform: booleanAttribute });

  protected readonly backClicks = new Subject<BackButtonEvent>();
  protected readonly refreshes = new Subject<RefresherCustomEvent>();
  protected readonly titleClicks = new Subject<Event>();
  protected readonly titlePresses = new Subject<Event>();
  private readonly scrolls = new Subject<{ event: ScrollCustomEvent; content: IonContent }>();
  private readonly scrollStarts = new Subject<IonContent>();
  private readonly scrollEnds = new Subject<IonContent>();
  private readonly stuckReports = new ReplaySubject<boolean>(1);

  readonly backClicked = outputFromObservable(this.backClicks);
  readonly contentRefreshed = outputFromObservable(this.refreshes);
  readonly titleClicked = outputFromObservable(this.titleClicks);
  readonly titlePressed = outputFromObservable(this.titlePresses);
  readonly scroll = outputFromObservable(this.scrolls);
  readonly scrollStart = outputFromObservable(this.scrollStarts);
  readonly scrollEnd = outputFromObservable(this.scrollEnds);
  readonly toolbarStuck = outputFromObservable(this.stuckReports);

  protected readonly media = inject(MediaService);
  protected readonly life = inject(DestroyRef);
  private readonly retry = new ScopedTimer();
  private readonly contentElement = new ReplaySubject<IonContent>(1);
  private readonly scroller = new ReplaySubject<HTMLElement>(1);
  private readonly knownScroller = signal<HTMLElement | null>(null);

  readonly content = viewChild(IonContent);
  readonly content$ = this.contentElement.asObservable();
  readonly scrollElement = this.knownScroller.asReadonly();
  readonly scrollElement$ = this.scroller.asObservable();

  readonly isTall = mediaSignal('>=hlg and >md');
  readonly isTall$ = this.media.whenMedia('>=hlg and >md');
  readonly isShort$ = this.media.whenMedia('<hmd');
  readonly isToolbarStuck = signal(false);
  readonly isToolbarStuck$ = this.stuckReports.asObservable();

  abstract readonly isHeaderScrolling: Signal<boolean>;
  readonly isHeaderScrolling$ = toObservable(computed(() => this.isHeaderScrolling()));

  ngAfterViewInit(): void {
    const content = this.content();
    if (!content) return;
    this.contentElement.next(content);
    void this.findScrollElement(content);
  }

  getIonContent(): Promise<IonContent> {
    return firstValueFrom(this.content$);
  }

  getScrollElement(): Promise<HTMLElement> {
    return firstValueFrom(this.scrollElement$);
  }

  handleTitleClicked(event: Event): void {
    // A click on one of the toolbar's controls is meant for that control alone.
    if (event.target instanceof Element && event.target.closest(CONTROLS)) return;
    if (!this.relay(this.titleClicks, event)) this.scrollBack();
  }

  onBackClicked(event: BackButtonEvent): void {
    this.backClicks.next(event);
  }

  /** The sticky bar counts only while the header scrolls; the bare detector below it always. */
  onToolbarStuck(stuck: boolean, { force = false } = {}): void {
    this.isToolbarStuck.set(stuck && (force || this.isHeaderScrolling()));
    this.stuckReports.next(this.isToolbarStuck());
  }

  qvScroll(event: ScrollCustomEvent, content: IonContent): void {
    this.scrolls.next({ event, content });
  }

  qvScrollStart(content: IonContent): void {
    this.scrollStarts.next(content);
  }

  qvScrollEnd(content: IonContent): void {
    this.scrollEnds.next(content);
  }

  /** What a tap on the title or on the scroll hint does. */
  protected abstract scrollBack(): void;

  /** Hands a gesture to the page if that listens, and otherwise stops it. */
  protected relay(listeners: Subject<Event>, event: Event): boolean {
    const isHeard = listeners.observed;
    if (isHeard) listeners.next(event);
    else DomEvents.stopPropagation(event);
    return isHeard;
  }

  protected setScrollElement(element: HTMLElement): void {
    if (this.life.destroyed) return;
    this.knownScroller.set(element);
    this.scroller.next(element);
  }

  /** Ionic waits one frame and then answers with nothing, if the outlet's portal attaches later. */
  private async findScrollElement(content: IonContent): Promise<void> {
    const element = (await content.getScrollElement()) as HTMLElement | undefined;
    if (element) this.setScrollElement(element);
    else if (!this.life.destroyed)
      this.retry.start(RETRY_MS, () => void this.findScrollElement(content));
  }
}
