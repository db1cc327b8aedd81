import {
  BehaviorSubject,
  distinctUntilChanged,
  map,
  type Observable,
  type Subscription,
} from 'rxjs';
import type { CardLike } from '#cards/core';
import { getQueryParam } from '#core';
import { transaction } from '#platform';
import type { Nil } from '#util';
import type { CardListCursorService } from './card-list-cursor-service';
import type { CardListCursor, CardListState, CardListWithCursor } from './card-list-state';

export interface CardListManagerOptions<C extends CardLike = CardLike> {
  scrollTo?: (x: number, y: number) => unknown;
  /** The present height of a row, and the number of entries in it. */
  dimensions?: () => { childHeight?: number | Nil; itemsPerWrapGroup?: number | Nil } | Nil;
  /** The column count and the next field override `dimensions`. */
  columns?: number;
  height?: number;
  /** Further fields to keep in the stored entries. */
  reducer?: (card: C) => CardLike;
  /** `false` follows a selection that is made elsewhere without scrolling to it. */
  scrollOnIndexChanged?: boolean;
}

export type CardListChange<C> = Omit<CardListState, 'id' | 'cards'> & { cards?: readonly C[] };

export interface CardMatchOptions {
  /** An entry has to agree in the field `id` too, and not only in the list's key field. */
  strict?: boolean;
  id?: keyof CardLike;
}

const NO_CURSOR: CardListCursor = { index: -1, item: undefined };

/** A list page's hold on its list: it feeds it, selects in it and scrolls to the selection. */
export class CardListManager<C extends CardLike = CardLike> {
  /** The full records, of which the store keeps only a few fields. */
  population: readonly C[] = [];

  readonly list$: Observable<CardListWithCursor | null>;
  readonly cursor$: Observable<CardListCursor>;
  readonly listActiveIndex$: Observable<number>;
  readonly listActiveItem$: Observable<CardLike | Nil>;
  /** The last selection, also after it has been cleared. */
  readonly latest$: Observable<CardListCursor>;

  private readonly selection = new BehaviorSubject<CardListCursor | null>(null);
  readonly selection$ = this.selection.asObservable();

  private following?: Subscription;
  /** The index that this manager selected last. Any other index was selected elsewhere. */
  private ownIndex = -1;
  /** Stores the last cards again. */
  private refill?: () => void;

  constructor(
    private readonly lists: CardListCursorService,
    readonly id: string,
    private readonly options: CardListManagerOptions<C>,
  ) {
    this.list$ = lists.selectList$(id);
    const cursors = this.list$.pipe(map((list) => list?.cursor ?? NO_CURSOR));
    this.cursor$ = cursors.pipe(distinctUntilChanged((a, b) => a.index === b.index));
    this.listActiveIndex$ = this.cursor$.pipe(map(({ index }) => index));
    this.listActiveItem$ = this.cursor$.pipe(
      map(({ item }) => item),
      distinctUntilChanged(),
    );
    this.latest$ = this.list$.pipe(
      map((list) => ({ index: list?.lastIndex ?? -1, item: list?.lastCard })),
      distinctUntilChanged((a, b) => a.index === b.index && a.item === b.item),
    );
    // A page that is reloaded with one of its cards open takes its list back.
    if (getQueryParam('s') === id) this.activate(true);
  }

  subscribe(): this {
    this.following ??= this.cursor$.subscribe((cursor) => {
      const isFromElsewhere = cursor.index !== this.ownIndex;
      this.ownIndex = cursor.index;
      if (isFromElsewhere && this.options.scrollOnIndexChanged !== false) this.scrollToSelected();
      this.selection.next(cursor);
    });
    return this;
  }

  unsubscribe(): void {
    this.following?.unsubscribe();
    this.following = this.refill = undefined;
    this.lists.destroyList(this.id);
  }

  /** With `full: true` the store keeps whole records; with `false` the population stays. */
  update(change: CardListChange<C>, { full }: { full?: boolean } = {}): void {
    if (full !== false) this.population = change.cards ?? [];
    if (change.cards) this.refill = () => this.update(change, { full });
    const cards = full ? change.cards : change.cards?.map((card) => this.reduce(card, change.prop));
    transaction(() => {
      this.lists.updateList({ ...change, ...(cards && { cards }), id: this.id });
      this.ownIndex = this.getSelectedIndex();
    });
  }

  async select(
    card?: CardLike | Nil,
    index?: number | Nil,
    match?: CardMatchOptions,
  ): Promise<void> {
    // Two pages of one kind share the list's id, and the one that ends takes the list along.
    if (!this.get()) this.refill?.();
    const given = index ?? -1;
    this.selectAt(card && given < 0 ? this.find(card, match) : given, card);
  }

  clearSelected(): Promise<void> {
    return this.select(null);
  }

  activate(active = true): void {
    if (active) this.lists.setListActive(this.id);
    else this.lists.setListInactive(this.id);
  }

  isActive(): boolean {
    return this.lists.getActiveList() === this.id;
  }

  get(): CardListWithCursor | null {
    return this.lists.getList(this.id);
  }

  getSelected(): CardLike | Nil {
    return this.get()?.cursor.item;
  }

  getSelectedIndex(): number {
    return this.get()?.cursor.index ?? -1;
  }

  hasSelected(): boolean {
    return !!this.getSelected();
  }

  isSelected(card: CardLike | Nil): boolean {
    return !!card?.id && card.id === this.getSelected()?.id;
  }

  canShiftIndex(delta: number): boolean {
    return this.shifted(delta) !== this.getSelectedIndex();
  }

  /** Moves the selection by so many entries, and stops at both ends. */
  shiftIndex(delta: number, { scroll = true } = {}): void {
    if (!this.canShiftIndex(delta)) return;
    const index = this.shifted(delta);
    this.selectAt(index, this.population[index]);
    if (scroll) this.scrollToSelected();
  }

  scrollToSelected(): void {
    const { scrollTo, dimensions, columns, height } = this.options;
    const index = this.getSelectedIndex();
    if (index < 0 || !scrollTo) return;
    const row = dimensions?.();
    const rowHeight = height || row?.childHeight;
    const perRow = columns || row?.itemsPerWrapGroup || 1;
    if (rowHeight) scrollTo(0, Math.floor(index / perRow) * rowHeight);
  }

  private shifted(delta: number): number {
    const { gap = -1 } = this.get() ?? {};
    // The entry below a removed one has moved up into its place.
    const from = gap < 0 ? this.getSelectedIndex() : gap - Number(delta > 0);
    return Math.max(0, Math.min(from + delta, this.population.length - 1));
  }

  private selectAt(activeIndex: number, card: CardLike | Nil): void {
    transaction(() => {
      this.activate(true);
      this.update({ activeCard: card ?? null, activeIndex }, { full: false });
    });
  }

  private find(card: CardLike, { strict, id = 'id' }: CardMatchOptions = {}): number {
    const list = this.get();
    if (!list) throw new Error('List not found in Store.');
    const { cards = [], prop = 'id' } = list;
    return cards.findIndex(
      (entry) => entry[prop] === card[prop] && (!strict || entry[id] === card[id]),
    );
  }

  private reduce(card: C, prop: keyof CardLike | undefined): CardLike {
    const { id, oracle_id, collector_number, name, set_code } = card;
    const key = prop && { [prop]: card[prop] };
    return {
      id,
      oracle_id,
      collector_number,
      name,
      set_code,
      ...this.options.reducer?.(card),
      ...key,
    };
  }
}
