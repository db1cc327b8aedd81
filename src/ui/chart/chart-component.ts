/*
 * Follows the source in the `chart` input and keeps its drawing up to date. A source is subscribed
 * to after a delay; its type, data and options are combined with the component's own options,
 * debounced, and joined with the lazily loaded library and the class changes of the root element.
 * Each result then goes to one `ChartCanvas`, made at the first need and kept for later sources.
 * Clicks on that canvas come back as outputs, and `rendered` tells whether a chart stands there.
 */
import {
  booleanAttribute,
  Component,
  computed,
  DOCUMENT,
  ErrorHandler,
  inject,
  input,
  numberAttribute,
  type OnDestroy,
  output,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import type { Chart, InteractionItem } from 'chart.js';
import {
  catchError,
  combineLatest,
  debounce,
  defer,
  EMPTY,
  filter,
  map,
  Observable,
  of,
  switchMap,
  timer,
} from 'rxjs';
import { PlatformService } from '#core';
import { Numbers } from '#util';
import { hostElement } from '../events';
import type { ChartCanvas, ChartDrawing } from './chart-canvas';
import { CHART_DEFAULT_OPTIONS } from './chart-defaults';
import type { ChartSource } from './chart-source';

const DEFAULT_RATIO = CHART_DEFAULT_OPTIONS.aspectRatio;

/**
 * Asked whenever the options are computed, but not observed: a change of the system setting alone
 * redraws nothing.
 */
const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/**
 * Holds back null and undefined. Until type, data and options have each come once nothing is
 * drawn, and a later null leaves the last chart standing.
 */
const given = <T>(stream: Observable<T>) =>
  stream.pipe(filter((value): value is NonNullable<T> => !!value));

/** Emits at once, and again whenever the classes of the element change. */
function classChanges(element: Element): Observable<void> {
  return new Observable((subscriber) => {
    const observer = new MutationObserver(() => subscriber.next());
    observer.observe(element, { attributeFilter: ['class'] });
    // `combineLatest` waits for a first value from every stream, so without this one no chart
    // would appear before a class changed.
    subscriber.next();
    return () => observer.disconnect();
  });
}

/** Draws a `ChartSource` in the colours of the theme. The first chart loads the chart library. */
@Component({
  selector: 'qv-chart',
  template: '',
  styles: `
    :host {
      position: relative;
      display: block;
      width: 100%;
      min-width: 0;
      align-content: center;
    }
    canvas {
      max-width: 100%;
    }
  `,
  // An ordinary shadow root would get a copy of every style sheet of the application.
  encapsulation: ViewEncapsulation.ExperimentalIsolatedShadowDom,
  host: { '[class.qv-chart-rendered]': 'rendered()', '[style.min-height.px]': 'minHeight()' },
})
export class ChartComponent implements OnDestroy {
  private readonly host = hostElement();
  private readonly root = inject(DOCUMENT).documentElement;
  private readonly platform = inject(PlatformService);
  private readonly errors = inject(ErrorHandler);

  readonly chart = input<ChartSource | null>();
  readonly animate = input(false, { transform: booleanAttribute });
  readonly animationDuration = input(1500, { transform: numberAttribute });
  readonly aspectRatio = input(DEFAULT_RATIO, {
    transform: (ratio: unknown) => Numbers.ensureFloat(ratio, DEFAULT_RATIO),
  });
  /** Milliseconds before a new source is looked at. */
  readonly delay = input(250, { transform: numberAttribute });
  /** Milliseconds of quiet between a change and its drawing. */
  readonly debounce = input(250, { transform: numberAttribute });
  readonly minHeight = input<number | null>(250);

  readonly clickCanvas = output<Chart>();
  readonly clickDataset = output<InteractionItem[]>();
  readonly clickElements = output<InteractionItem[]>();
  readonly clickElement = output<InteractionItem[]>();

  private readonly drawn = signal(false);
  readonly rendered = this.drawn.asReadonly();
  readonly rendered$ = toObservable(this.drawn);

  private canvas?: ChartCanvas;
  /**
   * These are spread last, so they win over a source's own `aspectRatio` or `animation`. A
   * duration of 0 turns the animation off.
   */
  private readonly ownOptions$ = toObservable(
    computed(() => ({
      aspectRatio: this.aspectRatio(),
      devicePixelRatio: this.platform.getDevicePixelRatio(),
      animation: { duration: this.animate() && !prefersStillness() ? this.animationDuration() : 0 },
    })),
  );

  constructor() {
    // A new source ends the subscription to the one before, together with its waiting timers.
    // Without a source the chart is cleared at once, with no delay.
    toObservable(this.chart)
      .pipe(
        switchMap((source) => (source ? this.follow(source) : of(this.draw(undefined)))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnDestroy(): void {
    this.canvas?.clear();
  }

  /**
   * With the default 250 ms for both waits, the first drawing comes 500 ms after the source at the
   * earliest. Class changes join after the debounce, so they redraw without waiting.
   */
  private follow(source: ChartSource): Observable<void> {
    const drawings = timer(this.delay()).pipe(
      switchMap(() =>
        combineLatest([
          given(source.getType()),
          given(source.getData()),
          given(source.getOptions()),
          this.ownOptions$,
        ]),
      ),
      debounce(() => timer(this.debounce())),
      map(([type, data, options, own]) => ({
        type,
        data,
        options: { ...CHART_DEFAULT_OPTIONS, ...options, ...own },
        components: source.components,
      })),
    );
    // Loading begins on subscription and so runs alongside the delay instead of after it.
    const library = defer(() => import('./chart-canvas'));
    return combineLatest([drawings, library, classChanges(this.root)]).pipe(
      map(([drawing, { ChartCanvas }]) => {
        // Made only once, so the click listener is attached only once too.
        this.canvas ??= this.listenTo(new ChartCanvas(this.host.shadowRoot!));
        // One dataset with an entry is enough, even if that entry is 0; with nothing but empty
        // datasets the chart is cleared.
        this.draw(drawing.data.datasets?.some(({ data }) => data?.length) ? drawing : undefined);
      }),
      catchError((error) => {
        // The error ends only this source's stream. The outer one lives on, so the next source is
        // drawn as usual.
        this.errors.handleError(error);
        return EMPTY;
      }),
    );
  }

  private draw(drawing: ChartDrawing | undefined): void {
    if (drawing) this.canvas?.draw(drawing);
    else this.canvas?.clear();
    this.drawn.set(!!drawing);
  }

  private listenTo(surface: ChartCanvas): ChartCanvas {
    surface.canvas.addEventListener('click', (event) => {
      // Looked up at each click, since a redraw may have put another chart on the same canvas.
      const { chart } = surface;
      if (!chart) return;
      this.clickCanvas.emit(chart);
      // The last argument asks for the elements' final positions, not those in the middle of an
      // animation. A click beside all elements gives an empty array, which is emitted as well.
      const hit = chart.getElementsAtEventForMode(event, 'nearest', { intersect: true }, true);
      for (const clicks of [this.clickDataset, this.clickElements, this.clickElement])
        clicks.emit(hit);
    });
    return surface;
  }
}
