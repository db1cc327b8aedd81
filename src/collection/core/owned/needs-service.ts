/*
 * Combines the binder and deck searches into streams of owned copies, and compares lists or decks
 * with the binders to get what they still need. Methods that take a stream switch to the newest
 * list or deck and drop the work for the one before. Needs are all computed by `needsOf`, which
 * measures paper and Arena separately. The small lookups at the end read a finished result and
 * search nothing themselves.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable, of, shareReplay, switchMap, take } from 'rxjs';
import { type CardLike, CardPopulater, populateCards } from '#cards/core';
import {
  type DeckLike,
  getCombinedZones,
  isArenaDeck,
  type Zoned,
  type ZoneSelection,
  PLAYED_ZONES,
} from '#decks/core';
import type { Nil } from '#util';
import { CollectionIndexAnalyzer, type FollowOptions } from './collection-index-analyzer';
import {
  byBucket,
  COLLECTED_TYPES,
  type CollectionIndexResult,
  type CollectionIndexTotals,
  createIndexResultTotals,
  type IndexFilterOptions,
  type NeedsResult,
} from './collection-index-result';
import { DeckIndexAnalyzer } from './deck-index-analyzer';
import { type BinderInventory, calculateMissingWanted, getMergedRefs } from './missing-wanted';
import {
  type AskedCards,
  type BinderSearchOptions,
  bucketOfEntry,
  type DeckSearchOptions,
} from './owned-index';
import {
  entriesOfCard,
  filterResultToCard,
  getCollectedQuantity,
  getNeededQuantity,
  type MatchOptions,
} from './result-lookups';

type InBinders = FollowOptions<BinderSearchOptions>;
type InDecks = FollowOptions<DeckSearchOptions>;
type Owned$ = Observable<CollectionIndexResult>;
type Needs = Partial<NeedsResult> | Nil;

export interface NeededOptions extends MatchOptions {
  /** Whether to also compute what the Arena collection lacks. */
  arena?: boolean;
}

/** Tells how many copies of a card the user owns, where they are, and what a list still needs. */
@Service()
export class NeedsService {
  private readonly binders = inject(CollectionIndexAnalyzer);
  private readonly decks = inject(DeckIndexAnalyzer);
  private readonly populater = inject(CardPopulater);

  readonly filterIndexResult = filterResultToCard;
  readonly getCollectedQuantity = getCollectedQuantity;
  readonly getMergedRefs = getMergedRefs;
  readonly quantity = getNeededQuantity;

  getOwnedCards(cards: AskedCards | Nil, options?: InBinders): Owned$ {
    return this.binders.findAllCollected$(cards, options);
  }

  getOwnedCards$(cards$: Observable<AskedCards | Nil>, options?: InBinders): Owned$ {
    // Changes in the binders arrive through the inner stream, and changes of the question through
    // the outer one. `switchMap` makes sure that a late answer to an old question cannot replace a
    // newer one.
    return cards$.pipe(switchMap((cards) => this.getOwnedCards(cards, options)));
  }

  getOwnedDeckCards(cards: AskedCards | Nil, options?: InDecks): Owned$ {
    // `keepProps` comes after the spread, so it replaces whatever the caller passed under that
    // name.
    return this.decks.findAllCollected$(cards, { ...options, keepProps: ['zone'] });
  }

  getOwnedDeckCards$(cards$: Observable<AskedCards | Nil>, options?: InDecks): Owned$ {
    // Each new list starts a new deck search with an empty cache. A source that repeats the same
    // list therefore causes all the decks to be searched again.
    return cards$.pipe(switchMap((cards) => this.getOwnedDeckCards(cards, options)));
  }

  /** The copies of a deck's cards in the decks that count as inventory, itself included. */
  getOwnedDeckCardsFrom$(deck$: Observable<DeckLike | Nil>, options?: InDecks): Owned$ {
    // The same `options` serve twice: `zones` picks the cards to ask about here, and the whole
    // object goes on to the deck search.
    const cards$ = deck$.pipe(map((deck) => getCombinedZones(deck, { zones: options?.zones })));
    return this.getOwnedDeckCards$(cards$, options);
  }

  /** The copies of a deck's cards in the binders, once for each zone that asks for them. */
  calculateOwnedCards$(deck$: Observable<DeckLike | Nil>, options?: InBinders): Owned$ {
    // The zones are fixed here and include "maybe", so that cards which are only being considered
    // get counts as well. The zone stays on the entries, which lets `OwnedCardsPipe` pick out the
    // copies found for one zone.
    const zones = [...PLAYED_ZONES, 'maybe'] as const;
    const cards$ = deck$.pipe(map((deck) => getCombinedZones(deck, { zones })));
    return this.getOwnedCards$(cards$, { ...options, keepProps: ['zone'] });
  }

  filterIndexResult$(
    result$: Observable<Partial<CollectionIndexResult> | Nil>,
    card: CardLike | Nil,
    options?: IndexFilterOptions & MatchOptions,
  ): Observable<CollectionIndexTotals> {
    // Without a card the answer is a single set of empty totals, and `result$` is not subscribed
    // to at all.
    if (!card) return of(createIndexResultTotals());
    return result$.pipe(map((result) => filterResultToCard(result, card, options)));
  }

  calculateNeeded<Card extends CardLike>(
    cards: readonly Card[] | Nil,
    { arena, exact }: NeededOptions = {},
  ): Observable<NeedsResult<Card>> {
    // The needs are computed again whenever the binders change. Without `arena`, null is passed as
    // the Arena list, which leaves that part of the result empty.
    return this.binders
      .getCollectionBinders$()
      .pipe(map((inventory) => needsOf(inventory, cards, arena ? cards : null, { exact })));
  }

  calculateNeeded$<Card extends CardLike>(
    cards$: Observable<readonly Card[] | Nil>,
    options?: NeededOptions,
  ): Observable<NeedsResult<Card>> {
    return cards$.pipe(switchMap((cards) => this.calculateNeeded(cards, options)));
  }

  /** A deck that counts as inventory owns its entries, except those marked as something else. */
  calculateNeededCards$(
    deck$: Observable<DeckLike | Nil>,
    { zones = PLAYED_ZONES }: { zones?: ZoneSelection } = {},
  ): Observable<NeedsResult<Zoned>> {
    return deck$.pipe(
      switchMap((deck) => {
        // The full list is kept beside the reduced one because the Arena shortage is measured on
        // every entry, even those that the deck itself owns on paper.
        const all = getCombinedZones(deck, { zones });
        // In an inventory deck with 4 Bolts under `haves` and 2 Bears marked `wants`, only the 2
        // Bears are compared with the binders. In other decks all 6 cards are.
        const needed = all.filter(
          (one) => !deck?.inventoryEnabled || bucketOfEntry(one) !== 'haves',
        );
        return this.binders
          .getCollectionBinders$()
          .pipe(map((inventory) => needsOf(inventory, needed, isArenaDeck(deck) ? all : null)));
      }),
    );
  }

  calculateNeededCards(
    deck: DeckLike | Nil,
    inventory: BinderInventory | Nil,
    { zones = PLAYED_ZONES }: { zones?: ZoneSelection } = {},
  ): NeedsResult<Zoned> {
    // This takes one given state of the inventory and asks for every entry of the chosen zones,
    // whatever bucket the entry is in. `calculateNeededCards$` leaves some out for inventory
    // decks, so the two can differ for the same deck.
    const all = getCombinedZones(deck, { zones });
    return needsOf(inventory, all, isArenaDeck(deck) ? all : null);
  }

  /** Entries whose card is not found are dropped. Totals stay as they were. */
  populateIndexResult$<Result extends CollectionIndexResult>(result: Result): Observable<Result> {
    // This throws at the call itself, not through the stream, so an error handler on the returned
    // observable would not receive it.
    if (!result) throw new Error('Must provide collection index result to populate');
    // The ids of all these buckets are collected first, so that a single request for card records
    // serves them together. Only its first answer is used, and it is shared between subscribers.
    const ids = COLLECTED_TYPES.flatMap((bucket) => result[bucket].map(({ id }) => id));
    return this.populater.populate(ids).pipe(
      take(1),
      map((population) => ({
        ...result,
        ...byBucket((bucket) => populateCards('id', result[bucket], { population })),
      })),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /**
   * Presence is decided by entries, not by their quantities.
   */
  is(needs: Needs, card: CardLike | Nil, list: keyof NeedsResult): boolean {
    return entriesOfCard(needs?.[list], card).length > 0;
  }

  isMissing(needs: Needs, card: CardLike | Nil): boolean {
    return this.is(needs, card, 'missing');
  }

  isWanted(needs: Needs, card: CardLike | Nil): boolean {
    return this.is(needs, card, 'wanted');
  }

  quantityMissing(needs: Needs, card: CardLike | Nil): number {
    return getNeededQuantity(needs, card, 'missing');
  }

  quantityWanted(needs: Needs, card: CardLike | Nil): number {
    return getNeededQuantity(needs, card, 'wanted');
  }

  quantityNeeded(needs: Needs, card: CardLike | Nil): number {
    return getNeededQuantity(needs, card);
  }
}

/**
 * Paper and Arena take separate lists because callers may ask for different cards in each. The
 * Arena binder is passed as the only `haves` and without `wants`, so its whole shortage comes out
 * as missing. With no Arena binder that list is empty, even if cards were asked for.
 */
function needsOf<Card extends CardLike>(
  inventory: BinderInventory | Nil,
  onPaper: readonly Card[] | Nil,
  inArena: readonly Card[] | Nil,
  options?: MatchOptions,
): NeedsResult<Card> {
  // This binder is used for the Arena part only; `calculateMissingWanted` ignores it when it
  // counts the paper copies.
  const binder = inventory?.arena;
  const arena = binder ? calculateMissingWanted({ haves: [binder] }, inArena, options).missing : [];
  return { ...calculateMissingWanted(inventory, onPaper, options), arena };
}
