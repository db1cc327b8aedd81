/*
 * Detects sticking by watching two markers, one for each end of the header, with an
 * IntersectionObserver. Their visibility feeds a computed flag; an effect compares it with the
 * flag last reported and, if they differ, waits before it reports the new one. A flag that flips
 * back during the wait cancels it, so such brief changes are not announced. The observer starts
 * after the first render, when the markers exist, and ends with the component.
 */
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  numberAttribute,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { BehaviorSubject, map } from 'rxjs';
import { PlatformService } from '#core';
import { Numbers } from '#util';
import { hostElement, ScopedTimer } from '../events';

/** The rubber band of iOS lets a header come loose for a moment; this long, that is ignored. */
export const STICKY_HEADER_IOS_DEBOUNCE = 100;

type Wait = number | string | null;

/** Sticks to an edge of its scroll container and tells whether it is stuck. */
@Component({
  selector: 'qv-sticky-header',
  template: `
    <div #top class="marker" [style.top]="topMarkerOffset()"></div>
    <div #bottom class="marker" [style.bottom]="bottomMarkerOffset()"></div>
    <div class="inner"><ng-content /></div>
  `,
  styleUrl: './sticky-header-component.css',
  host: {
    '[class]': 'classes()',
    '[class.qv-sticky-header--disabled]': '!enabled()',
    '[class.qv-sticky-header--background]': 'stickyBackground()',
    '[class.qv-sticky-header--force]': 'forceStuck()',
  },
})
export class StickyHeaderComponent {
  readonly enabled = input(true, { transform: booleanAttribute });
  readonly forceStuck = input(false, { transform: booleanAttribute });
  readonly debounce = input<Wait>(10);
  readonly debounceStuck = input<Wait>(null);
  readonly debounceUnstuck = input<Wait>(null);
  readonly offsetTop = input(-1, { transform: numberAttribute });
  readonly offsetBottom = input(-1, { transform: numberAttribute });
  /** Only the marker at the sticking edge counts. */
  readonly partial = input(false, { transform: booleanAttribute });
  /**
   * Read once, after the first render; a later value does not move the observer. Without one the
   * viewport is the root.
   */
  readonly root = input<Element | ElementRef<Element> | null>();
  readonly side = input<'top' | 'bottom'>('top');
  readonly stickyBackground = input(false, { transform: booleanAttribute });
  readonly stickyClass = input('qv-sticky-header--stuck');

  readonly stickyChanged = output<boolean>();
  readonly stickyStuck = output<StickyHeaderComponent>();
  readonly stickyUnstuck = output<StickyHeaderComponent>();

  private readonly host = hostElement();
  private readonly isIos = inject(PlatformService).is('ios');
  private readonly timer = new ScopedTimer();
  private readonly topMarker = viewChild.required<ElementRef<HTMLElement>>('top');
  private readonly bottomMarker = viewChild.required<ElementRef<HTMLElement>>('bottom');
  /** Which markers are in view; null until the first report. */
  private readonly visible = signal<{ top: boolean; bottom: boolean } | null>(null);
  private readonly reported = signal(false);
  /**
   * Written together with `reported`, so `sticky$` and `sticky` agree, and late subscribers get
   * the last flag at once.
   */
  private readonly reports = new BehaviorSubject(false);

  private readonly stuckNow = computed(() => {
    const visible = this.visible();
    if (!visible || !this.enabled()) return false;
    // Seen from the sticking edge, near hidden and far in view means stuck. With both hidden the
    // header is out of view, which counts only with `partial`.
    const [near, far] =
      this.side() === 'top' ? [visible.top, visible.bottom] : [visible.bottom, visible.top];
    return !near && (far || this.partial());
  });

  /** The stuck flag after its wait. */
  readonly sticky = this.reported.asReadonly();
  readonly sticky$ = this.reports.asObservable();
  readonly notSticky$ = this.sticky$.pipe(map((stuck) => !stuck));
  readonly isTopVisible$ = toObservable(computed(() => !!this.visible()?.top));
  readonly isBottomVisible$ = toObservable(computed(() => !!this.visible()?.bottom));

  protected readonly classes = computed(() => {
    const stuck = this.sticky() && this.stickyBackground();
    return `qv-sticky-header--side-${this.side()} ${stuck ? this.stickyClass() : ''}`;
  });

  // A full-screen content element publishes how far its header or footer overlaps it.
  private readonly overlap = computed(() => `var(--offset-${this.side()}, 0px)`);
  private readonly sign = computed(() => (this.side() === 'top' ? 1 : -1));
  /**
   * With side top, no overlap and the default -1 this comes to -1px, one pixel above the header;
   * an overlap of 56px makes it -57px. The marker can so leave the view while the header itself
   * stays at the edge.
   */
  protected readonly topMarkerOffset = computed(
    () => `calc(${-this.sign()} * (${this.overlap()} - ${this.offsetTop()}px))`,
  );
  protected readonly bottomMarkerOffset = computed(
    () => `calc(${this.sign()} * ${this.overlap()} + ${this.offsetBottom()}px)`,
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    // The markers can't be read before they are rendered. `inject` needs the constructor, so
    // `destroyRef` is taken ahead of this callback.
    afterNextRender(() => destroyRef.onDestroy(this.observeMarkers()));
    effect(() => {
      const stuck = this.stuckNow();
      // Only the flag may rerun the effect; if tracked, the reported flag and the wait inputs
      // would too, and could restart a running wait.
      untracked(() => {
        if (stuck === this.sticky()) this.timer.cancel();
        else this.timer.start(this.waitFor(stuck), () => this.report(stuck));
      });
    });
  }

  /** The stuck flag before its wait. */
  get isStuck(): boolean {
    return this.stuckNow();
  }

  addClass(name: string): void {
    this.host.classList.add(name);
  }

  removeClass(name: string): void {
    this.host.classList.remove(name);
  }

  private observeMarkers(): () => void {
    const top = this.topMarker().nativeElement;
    const root = this.root();
    const observer = new IntersectionObserver(
      (entries) => {
        // A report may name only the marker that changed, so the other keeps its last state. The
        // new object lets the signal notice the change.
        const visible = { top: false, bottom: false, ...this.visible() };
        for (const entry of entries) {
          visible[entry.target === top ? 'top' : 'bottom'] = entry.isIntersecting;
        }
        this.visible.set(visible);
      },
      { root: root instanceof ElementRef ? root.nativeElement : root },
    );
    observer.observe(top);
    observer.observe(this.bottomMarker().nativeElement);
    return () => observer.disconnect();
  }

  private waitFor(stuck: boolean): number {
    // On iOS with the defaults, sticking waits 10 and coming loose 100; elsewhere both wait 10. A
    // 0 counts as set.
    const own = stuck
      ? this.debounceStuck()
      : (this.debounceUnstuck() ?? (this.isIos ? STICKY_HEADER_IOS_DEBOUNCE : null));
    return Numbers.ensureInteger(own ?? this.debounce(), 0);
  }

  private report(stuck: boolean): void {
    // Both states change before the outputs fire, so a listener that reads them sees the new flag.
    this.reported.set(stuck);
    this.reports.next(stuck);
    this.stickyChanged.emit(stuck);
    (stuck ? this.stickyStuck : this.stickyUnstuck).emit(this);
  }
}
