import { afterNextRender, computed, inject, Injector, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { debounceTime, distinctUntilChanged, map } from 'rxjs';
import { CardListCursorService, detailsRoute } from '#cards/components';
import type { CardLike, CardListCard } from '#cards/core';
import { ActiveDeckService, DecksService, type DeckZone, type SelectedDeckCard } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { signalOf, transaction } from '#platform';
import { ScopedTimer } from '#ui';
import { equal, type Nil } from '#util';
import { resolveEntry } from './resolve-entry';
import type { ShownGroup, ZoneCard } from './zone-card';

const LIST_ID = 'decklist-cards';
const LIST_QUIET_MS = 100;
const DETAILS_QUIET_MS = 15;

/** What the deck page on screen lends to the controller. */
export interface DeckPageHooks {
  groups(): readonly ShownGroup[];
  population(): Record<string, CardListCard> | undefined;
  scrollToTop(): void;
  /** Brings the selected row into view, after it has been drawn as selected. */
  revealSelected(): void;
}

/**
 * The half of `DecklistViewController` that knows which card is selected: the list that the keys
 * and the card detail page step through, and the selection in the deck's UI record, which follows it.
 */
export abstract class DeckListCursor {
  protected readonly active = inject(ActiveDeckService);
  protected readonly decks = inject(DecksService);
  private readonly injector = inject(Injector);
  private readonly outlets = inject(NamedOutletService);
  private readonly opening = new ScopedTimer();

  readonly list = inject(CardListCursorService)
    .createListManager<CardListCard>(LIST_ID, {
      scrollOnIndexChanged: false,
      reducer: ({ zone }) => ({ zone }),
    })
    .subscribe();

  /** Null while no deck page is on screen. */
  protected readonly page = signal<DeckPageHooks | null>(null);
  protected readonly deck = toSignal(this.decks.query.selectActive());
  private readonly zone = signalOf(this.active.activeZoneKey$.pipe(map((key) => key as DeckZone)));
  private readonly latest = toSignal(this.list.latest$.pipe(map(({ item }) => item)));

  /** The active zone's groups, or the results that stand in their place. */
  protected readonly zoneGroups = computed(() =>
    this.page()
      ?.groups()
      .filter(({ zone }) => zone === this.zone() || zone === 'none'),
  );
  private readonly listCards = computed(() => this.zoneGroups()?.flatMap(({ cards }) => cards));

  /** The entry that was selected last, also after its details have been closed. */
  readonly activeCard = computed(() => this.entryOf(this.latest()));

  constructor() {
    toObservable(this.listCards)
      .pipe(debounceTime(LIST_QUIET_MS), takeUntilDestroyed())
      .subscribe((cards) => {
        // An open commander is in no group, and stays selected while it is edited.
        if (cards && this.page() && this.list.getSelected()?.zone !== 'command') this.show(cards);
      });

    this.list.list$
      .pipe(
        map((list) => list?.cursor.item),
        distinctUntilChanged<CardLike | Nil>(equal),
        debounceTime(0),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.storeSelection());
  }

  /** Call it whenever a deck page is entered. */
  attach(page: DeckPageHooks): void {
    this.page.set(page);
    this.list.activate(true);
  }

  detach(page: DeckPageHooks): void {
    if (this.isAttached(page)) this.page.set(null);
  }

  isAttached(page: DeckPageHooks): boolean {
    return this.page() === page;
  }

  /** The entry under the cursor, while the keys belong to this list. */
  selectedCard(): ZoneCard | null {
    return this.list.isActive() ? this.entryOf(this.list.getSelected()) : null;
  }

  /** Puts the cursor on a card. `cards` replaces the groups on screen as the list to walk. */
  select(card: CardListCard, zone: DeckZone, cards?: readonly CardListCard[]): void {
    transaction(() => {
      this.show(cards?.map((one) => ({ ...one, zone })) ?? this.listCards() ?? []);
      void this.list.select(card);
    });
    this.storeSelection();
  }

  moveCursor(step: number): void {
    if (!this.list.isActive()) return;
    this.show(this.listCards() ?? []);
    this.list.shiftIndex(step, { scroll: false });
    this.storeSelection();
    afterNextRender(() => this.page()?.revealSelected(), { injector: this.injector });
  }

  openCardDetails(
    card: CardListCard,
    zone: DeckZone,
    cards?: readonly CardListCard[],
    { segment }: { segment?: string } = {},
  ): void {
    const commanding = this.list.getSelected()?.zone === 'command' && this.isSelected(card);
    if (!commanding) this.select(card, zone, cards);
    this.opening.start(DETAILS_QUIET_MS, () => {
      const i = this.list.get()?.cards?.findIndex(({ refId }) => refId === card.refId) ?? -1;
      const place = i >= 0 && { i, s: LIST_ID, refId: card.refId };
      const queryParams = { format: this.deck()?.format, segment, ...place };
      const route = detailsRoute(card);
      if (route) void this.outlets.navigate(route, { queryParams });
    });
  }

  setActive(deckId: string, card: CardLike | null): void {
    const selectedCards = card ? [toSelection(card)] : [];
    if (!equal(selectedCards, this.selectionOf(deckId)) && this.decks.query.hasEntity(deckId)) {
      this.decks.updateDeckUI(deckId, { selectedCards });
    }
  }

  /** Lets the selection follow an entry that a menu has changed. */
  updateActive(deckId: string, card: CardLike): void {
    const isSelected = this.selectionOf(deckId).some(({ refId }) => refId === card.refId);
    if (isSelected) this.setActive(deckId, card);
  }

  clearSelectedCard(deckId: string): void {
    void this.list.clearSelected();
    this.setActive(deckId, null);
    const cards = this.listCards();
    if (cards) this.show(cards);
  }

  private show(cards: readonly CardListCard[]): void {
    transaction(() => {
      // New cards would bring back the last selection, even one that has been cleared.
      const hadSelection = this.list.hasSelected();
      this.list.update({ prop: 'refId', cards });
      if (!hadSelection) void this.list.clearSelected();
      this.list.activate(true);
    });
  }

  private isSelected(card: CardLike): boolean {
    return this.list.getSelected()?.oracle_id === card.oracle_id;
  }

  private storeSelection(): void {
    const deck = this.deck();
    if (deck && this.page()) this.setActive(deck.id, this.entryOf(this.list.getSelected()));
  }

  private selectionOf(deckId: string): SelectedDeckCard[] {
    return this.decks.query.ui.getEntity(deckId)?.selectedCards ?? [];
  }

  private entryOf(item: CardLike | Nil): ZoneCard | null {
    const deck = this.deck();
    if (!item || !deck) return null;
    // The list keeps only a few fields of each card, and the deck has no record of a mere result.
    const shown = this.list.population.find(({ refId }) => refId === item.refId);
    return resolveEntry(deck, this.zone(), { ...shown, ...item }, this.page()?.population());
  }
}

function toSelection({ id, oracle_id, refId, zone, quantity }: CardLike): SelectedDeckCard {
  return { id, oracle_id, refId, zone, quantity } as SelectedDeckCard;
}
