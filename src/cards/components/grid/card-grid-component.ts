import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  contentChild,
  effect,
  inject,
  input,
  type OnChanges,
  signal,
  type SimpleChanges,
  type TrackByFunction,
  untracked,
  viewChild,
} from '@angular/core';
import { ColumnSizeService } from '#shell/frame';
import type { CardLike } from '#cards/core';
import { rowHeightOf, ScopedTimer, VirtualItemDirective, VirtualScrollComponent } from '#ui';
import { equal, type Nil } from '#util';
import { entryKey } from '../shared';
import {
  type CardGridOptions,
  gridDimensions,
  type GridRoom,
  measureRoom,
} from './grid-dimensions';
import {
  ArenaTemplateDirective,
  CompactTemplateDirective,
  DefaultTemplateDirective,
  type GridTemplate,
  ListTemplateDirective,
  VisualTemplateDirective,
} from './grid-templates';

const QUIET_MS = 100;

/**
 * The height of a tile's footer, where prices stand below the image. The style sheet repeats it.
 */
const FOOT_HEIGHT = 23;

/** The tile width below which two prices and a ribbon don't fit into one line. */
const SLIM_WIDTH = 150;

/** Tiles and rows are costly: more of them than this would make a frame late. */
const BUFFER_STEP = 4;

const byIdentity = (_index: number, card: unknown) => card;

/**
 * A long list of cards as tiles or rows, of which only those near the visible part exist. The grid
 * decides the geometry, and the page's templates what an item looks like.
 */
@Component({
  selector: 'qv-card-grid',
  imports: [NgTemplateOutlet, VirtualItemDirective, VirtualScrollComponent],
  templateUrl: './card-grid-component.html',
  styleUrl: './card-grid-component.css',
})
export class CardGridComponent<C extends CardLike = CardLike> implements OnChanges {
  private readonly columnSizes = inject(ColumnSizeService);

  readonly cards = input<readonly C[], readonly C[] | Nil>([], {
    transform: (cards) => cards ?? [],
  });
  /** The display mode. Nothing is drawn until it, `narrow` and `scrollContainer` are set. */
  readonly displayMode = input<string | undefined, string | Nil>(undefined, {
    transform: (mode) => mode ?? 'list',
  });
  /** The detail panel is docked beside the grid. */
  readonly narrow = input<boolean | undefined, unknown>(undefined, { transform: booleanAttribute });
  readonly scrollContainer = input<HTMLElement | Nil>();
  readonly scrollReset = input(false, { transform: booleanAttribute });
  readonly trackByFn = input<TrackByFunction<C>, TrackByFunction<C> | Nil>(byIdentity, {
    transform: (trackBy) => trackBy ?? byIdentity,
  });
  /** Every new value builds all items anew. */
  readonly triggerUpdate = input<unknown>();
  readonly options = input<CardGridOptions | Nil>();

  /** The virtual list, whose `rowHeight` and `itemsPerRow` tell where a card stands. */
  readonly scroll = viewChild<VirtualScrollComponent<C>>(VirtualScrollComponent);

  private readonly defaultTemplate = contentChild<GridTemplate<C>>(DefaultTemplateDirective);
  private readonly listTemplate = contentChild<GridTemplate<C>>(ListTemplateDirective);
  private readonly visualTemplate = contentChild<GridTemplate<C>>(VisualTemplateDirective);
  private readonly compactTemplate = contentChild<GridTemplate<C>>(CompactTemplateDirective);
  private readonly arenaTemplate = contentChild<GridTemplate<C>>(ArenaTemplateDirective);
  private readonly templates = new Map([
    ['list', this.listTemplate],
    ['visual', this.visualTemplate],
    ['compact', this.compactTemplate],
    ['arena', this.arenaTemplate],
  ]);
  protected readonly isKnownMode = computed(() => this.templates.has(this.displayMode() ?? ''));
  protected readonly template = computed(() => {
    const ofMode = this.templates.get(this.displayMode() ?? '');
    return ofMode && (ofMode() ?? this.defaultTemplate())?.template;
  });

  private readonly quiet = new ScopedTimer();
  /** Taken together, since the panel changes the width as well. */
  private readonly layout = signal<{ room: GridRoom; narrow: boolean } | null>(null, { equal });

  readonly dimensions = computed(
    () => {
      const { room = null, narrow = false } = this.layout() ?? {};
      return gridDimensions(this.displayMode() ?? 'list', this.options() ?? {}, room, narrow);
    },
    { equal },
  );
  protected readonly hasFoot = computed(
    () => this.dimensions().heightAdjust >= rowHeightOf(FOOT_HEIGHT),
  );
  protected readonly isSlim = computed(() => this.dimensions().width < rowHeightOf(SLIM_WIDTH));
  protected readonly bufferStep = BUFFER_STEP;
  protected readonly entryKey = entryKey;

  constructor() {
    const measureSoon = () => this.quiet.start(QUIET_MS, () => this.measure());
    afterRenderEffect((onCleanup) => {
      const container = this.scrollContainer();
      if (!container) return;
      untracked(() => this.measure());
      const sizes = new ResizeObserver(() => (this.layout() ? measureSoon() : this.measure()));
      sizes.observe(container);
      onCleanup(() => sizes.disconnect());
    });
    effect(() => {
      this.narrow();
      this.columnSizes.grid();
      measureSoon();
    });
  }

  ngOnChanges({ triggerUpdate }: SimpleChanges): void {
    if (triggerUpdate) this.forceUpdate();
  }

  /** Looks again at which items are visible. */
  update(): void {
    void this.scroll()?.update();
  }

  /** Builds all items anew. */
  forceUpdate(): void {
    void this.scroll()?.refresh();
  }

  /** How far down the scrolling container the row of a card begins. */
  offsetOf(index: number): number | undefined {
    return this.scroll()?.offsetOf(index);
  }

  private measure(): void {
    const container = this.scrollContainer();
    // A hidden page has no width. It keeps its layout, and with that its scroll position.
    if (!container?.clientWidth) return;
    this.layout.set({ room: measureRoom(container), narrow: !!this.narrow() });
  }
}

export const CardGridModule = [
  CardGridComponent,
  ArenaTemplateDirective,
  CompactTemplateDirective,
  DefaultTemplateDirective,
  ListTemplateDirective,
  VisualTemplateDirective,
] as const;
