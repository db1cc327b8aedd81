import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  contentChild,
  ElementRef,
  ErrorHandler,
  EventEmitter,
  forwardRef,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
  Output,
  signal,
  type SimpleChanges,
  type TemplateRef,
  type TrackByFunction,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { ScopedTimer } from '../events/scoped-timer';
import { outerSize } from './outer-size';
import { ScrollTracker } from './scroll-tracker';
import { type VirtualItemContext, VirtualItemDirective } from './virtual-item-directive';
import { VirtualPlaceholderDirective } from './virtual-placeholder-directive';
import { LI_VIRTUAL_SCROLL_STATE, type VirtualScrollState } from './virtual-scroll-state';
import { LI_VIRTUAL_SCROLL_STRATEGY } from './virtual-scroll-strategy';
import { VirtualViews } from './virtual-views';
import { growWindow } from './virtual-window';

type Block = ElementRef<HTMLElement>;

const FRAME_MS = 16;

const givenOr = (given: number | null | undefined, measured: number) =>
  given === undefined ? measured : (given ?? 0);

/**
 * A list or grid of items of one size, of which only those near the visible part exist. A scroll
 * step costs the same however long the list is, and touches only the rows that come or go.
 */
@Component({
  selector: 'qv-virtual-list',
  templateUrl: './virtual-scroll-component.html',
  styleUrl: './virtual-scroll-component.css',
  providers: [
    { provide: LI_VIRTUAL_SCROLL_STATE, useExisting: forwardRef(() => VirtualScrollComponent) },
  ],
  host: {
    '[class.grid]': 'gridList()',
    '[attr.grid-list]': 'gridList() || null',
    '[class.self-scrolling]': 'scrollContainer() === host',
  },
})
export class VirtualScrollComponent<T> implements VirtualScrollState<T>, OnChanges, OnDestroy {
  static readonly DEFAULT_BUFFER_LENGTH = 1;
  static readonly DEFAULT_SCROLL_THROTTLE_MS = 50;

  private readonly errors = inject(ErrorHandler);
  protected readonly host = inject<Block>(ElementRef).nativeElement;

  readonly items = input<readonly T[], readonly T[] | null | undefined>([], {
    transform: (items) => items ?? [],
  });
  readonly trackBy = input<TrackByFunction<T>>((_index, item) => item);
  readonly gridList = input(false, { transform: booleanAttribute });
  /**
   * The item width in pixels, with margins. A size that is not given is measured on the first item.
   */
  readonly itemWidth = input<number | null>();
  readonly itemHeight = input<number | null>();
  /** The list scrolls by itself unless this is bound; bound to nothing yet, it waits. */
  readonly scrollContainer = input<HTMLElement | null | undefined>(this.host);
  readonly eventCapture = input(false, { transform: booleanAttribute });
  readonly scrollDebounceMs = input(VirtualScrollComponent.DEFAULT_SCROLL_THROTTLE_MS);
  readonly scrollResetOnClear = input(false, { transform: booleanAttribute });
  readonly bufferLength = input(VirtualScrollComponent.DEFAULT_BUFFER_LENGTH);
  /** Limits the items that are built for the buffer in one frame. Those in view never wait. */
  readonly bufferStep = input(Infinity);
  readonly asyncRendering = input(false, { transform: booleanAttribute });
  /** Whether views that leave the window are kept for their return, or how many of them. */
  readonly viewCache = input<boolean | number>(false);

  // A plain emitter, since a paginator may refresh a list that has just gone.
  @Output() readonly renderedItemsChange = new EventEmitter<readonly T[]>();

  private readonly itemDirective = contentChild<VirtualItemDirective<T>>(VirtualItemDirective);
  private readonly placeholderDirective = contentChild<VirtualPlaceholderDirective<T>>(
    VirtualPlaceholderDirective,
  );
  private readonly defaultPlaceholder =
    viewChild.required<TemplateRef<VirtualItemContext<T>>>('defaultPlaceholder');
  private readonly spacerBefore = viewChild.required<Block>('spacerBefore');
  private readonly spacerAfter = viewChild.required<Block>('spacerAfter');
  /** The element that holds the live views. It moves along with them. */
  private readonly virtualWindow = viewChild.required<Block>('window');
  readonly viewContainerRef = viewChild.required('views', { read: ViewContainerRef });
  readonly virtualItem = computed(() => {
    const directive = this.itemDirective();
    if (!directive) throw new Error('qvVirtualItem directive is not defined.');
    return directive;
  });
  readonly placeholderTemplate = computed(
    () => this.placeholderDirective()?.templateRef ?? this.defaultPlaceholder(),
  );

  private readonly views: VirtualViews<T> = new VirtualViews(
    this,
    inject(LI_VIRTUAL_SCROLL_STRATEGY),
  );
  readonly renderedItems = this.views.items;
  readonly minIndex = this.views.minIndex;
  readonly maxIndex = this.views.maxIndex;
  readonly renderedViews = this.views.rendered;
  readonly cachedViews = this.views.cached;
  readonly renderingViews = this.views.rendering.asReadonly();
  /** Emits once, as soon as no render pass is under way. */
  readonly waitForRenderComplete = this.views.idle$;

  private readonly scroll = new ScrollTracker();
  readonly scrollPosition = this.scroll.position.asReadonly();
  readonly lastScrollOffset = this.scroll.lastOffset;

  private readonly measured = signal({ width: 0, height: 0 });
  /** The size of an item as given or measured; 0 while it is unknown. */
  readonly columnWidth = computed(() => givenOr(this.itemWidth(), this.measured().width));
  readonly rowHeight = computed(() => givenOr(this.itemHeight(), this.measured().height));
  private readonly needsMeasuring = computed(
    () => this.itemHeight() === undefined || (this.gridList() && this.itemWidth() === undefined),
  );
  itemsPerRow = 1;

  private readonly nextStep = new ScopedTimer();
  private readonly revision = signal(0);
  /** What the next computation has to do besides moving the window. */
  private due = { clear: true, items: true, measure: true };

  constructor() {
    afterRenderEffect((onCleanup) => {
      const container = this.scrollContainer();
      if (container) onCleanup(this.watch(container));
    });
    // After rendering, so that the page around the list is measured as it will be painted.
    afterRenderEffect(() => {
      this.virtualItem();
      this.revision();
      untracked(() => this.computeSafely());
    });
  }

  ngOnChanges({ items, trackBy, gridList }: SimpleChanges): void {
    this.due.items ||= !!items;
    this.due.clear ||= !!trackBy || !!gridList;
    this.recalculateItemSize();
  }

  ngOnDestroy(): void {
    this.views.destroy();
    this.resetScroll();
  }

  /** Looks at the items and the layout again before the next paint. Views that still fit stay. */
  async update(): Promise<void> {
    this.due.items = true;
    this.schedule();
  }

  /** Destroys every view. They are built anew before the next paint. */
  async refresh(): Promise<void> {
    await this.waitForRenderComplete.forEach(() => {
      untracked(() => this.clear());
      this.schedule();
    });
  }

  recalculateItemSize(): void {
    this.due.measure = true;
    this.schedule();
  }

  keyAt(index: number): unknown {
    return this.views.keys.at(index);
  }

  /** How far down the scroll container the row of an item begins. */
  offsetOf(index: number): number | undefined {
    const container = this.scrollContainer();
    if (!container) return undefined;
    const start = container.scrollTop - this.scrolledPast(container);
    return start + Math.floor(index / this.itemsPerRow) * this.rowHeight();
  }

  private schedule(): void {
    untracked(() => this.revision.update((revision) => revision + 1));
  }

  private watch(container: HTMLElement): () => void {
    const scrolling = this.scroll
      .moves(container, this.eventCapture(), this.scrollDebounceMs())
      .subscribe(() => this.computeSafely());

    const sizes = new ResizeObserver(() => this.recalculateItemSize());
    sizes.observe(container);
    sizes.observe(this.spacerBefore().nativeElement);
    // Ionic elements get their size a moment after they have been created.
    if (this.needsMeasuring()) sizes.observe(this.virtualWindow().nativeElement);
    // What stands above the list may shrink and pull it into view without any scrolling.
    const arrival = new IntersectionObserver(() => this.schedule());
    arrival.observe(this.host);

    return () => {
      scrolling.unsubscribe();
      sizes.disconnect();
      arrival.disconnect();
    };
  }

  /** A row that fails to render must not end the effect that keeps the list up to date. */
  private computeSafely(): void {
    try {
      this.compute();
    } catch (error) {
      this.errors.handleError(error);
    }
  }

  private compute(): void {
    if (this.renderingViews()) return;
    if (this.due.clear) this.clear();
    if (!this.viewCache()) this.views.clearCache();

    const container = this.scrollContainer();
    // A page that is hidden keeps its rows and its height, and with them its scroll position.
    if (!container || !(container.clientHeight || container.clientWidth)) return;

    if (this.due.items) this.views.takeItems(this.trackBy());
    const count = this.items().length;
    if (count && this.due.measure && this.needsMeasuring()) this.measure();

    const rowHeight = this.rowHeight();
    const sized = rowHeight > 0 && (!this.gridList() || this.columnWidth() > 0);
    if (sized) {
      const width = this.spacerBefore().nativeElement.clientWidth || container.clientWidth;
      this.itemsPerRow = this.gridList() ? Math.max(1, Math.floor(width / this.columnWidth())) : 1;
    }
    // The height comes first: a list that gets shorter moves the scroll position.
    this.setExtent(sized ? Math.ceil(count / this.itemsPerRow) * rowHeight : 0);
    if (sized) this.moveWindow(container);
    else if (!count) this.render(-1, -1);
  }

  private moveWindow(container: HTMLElement): void {
    const geometry = {
      count: this.items().length,
      itemsPerRow: this.itemsPerRow,
      rowHeight: this.rowHeight(),
      viewportHeight: container.clientHeight,
      bufferLength: this.bufferLength(),
      scrolled: this.scrolledPast(container),
    };
    const { minIndex, maxIndex, top, reach, isWhole } = growWindow(geometry, {
      budget: this.bufferStep(),
      isBuilt: (index) => this.renderedViews.has(this.keyAt(index)),
      upwards: this.lastScrollOffset.y < 0,
    });
    if (!isWhole) this.nextStep.start(FRAME_MS, () => this.computeSafely());
    this.scroll.covered = {
      from: container.scrollTop - reach.up,
      to: container.scrollTop + reach.down,
    };
    this.virtualWindow().nativeElement.style.transform = `translateY(${top}px)`;
    this.keepRows();
    this.render(minIndex, maxIndex);
  }

  /** A new width wraps the rows only with the next computation, which also moves the window. */
  private keepRows(): void {
    const { style } = this.virtualWindow().nativeElement;
    const width = this.columnWidth();
    const isGrid = this.gridList();
    style.minWidth = isGrid && this.itemsPerRow > 1 ? `${this.itemsPerRow * width}px` : '';
    style.maxWidth = isGrid ? `${(this.itemsPerRow + 1) * width - 1}px` : '';
  }

  /** How far the top of the viewport lies below the top of the list. */
  private scrolledPast(container: HTMLElement): number {
    const listTop = this.spacerBefore().nativeElement.getBoundingClientRect().top;
    // Far down a long list the browser's rectangles are a fraction of a pixel off.
    return Math.round(container.getBoundingClientRect().top + container.clientTop - listTop);
  }

  private render(minIndex: number, maxIndex: number): void {
    if (!this.due.items && minIndex === this.minIndex() && maxIndex === this.maxIndex()) return;
    this.due.items = false;
    this.views.render(minIndex, maxIndex, this.asyncRendering());
    // Whatever changes while placeholders stand is taken up when they have been replaced.
    if (this.renderingViews()) this.waitForRenderComplete.subscribe(() => this.schedule());
    this.renderedItemsChange.emit(this.renderedItems());
  }

  private measure(): void {
    if (!this.renderedViews.size) this.render(0, 0);
    const element = this.virtualWindow().nativeElement.firstElementChild;
    if (!(element instanceof HTMLElement)) return;
    this.measured.set(outerSize(element));
    this.due.measure = false;
  }

  /** The height stays until the next computation, or the page would jump to the top in between. */
  private clear(): void {
    this.due = { clear: false, items: true, measure: true };
    this.views.clear();
    this.resetScroll();
    this.renderedItemsChange.emit([]);
  }

  private setExtent(height: number): void {
    const selfScrolling = this.scrollContainer() === this.host;
    (selfScrolling ? this.spacerAfter().nativeElement : this.host).style.height = `${height}px`;
  }

  private resetScroll(): void {
    const container = this.scrollContainer();
    if (container && this.scrollResetOnClear()) container.scrollTop = 0;
  }
}
