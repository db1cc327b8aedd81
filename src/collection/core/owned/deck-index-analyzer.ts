/*
 * Finds asked cards in decks, or lists everything the inventory decks hold. The two streaming
 * methods share one filtered stream of active decks, while `findAllCollected` takes its decks from
 * the caller and applies no inventory filter here. Searches go through a `HolderSearch`, which
 * hands one deck at a time to `findInDeck` and merges the answers.
 */
import { inject, Service } from '@angular/core';
import { defer, map, type Observable } from 'rxjs';
import { type CardIndex, indexify } from '#cards/core';
import { type Deck, DecksQuery, getCombinedZones, PLAYED_ZONES } from '#decks/core';
import type { Nil } from '#util';
import type { FollowOptions } from './collection-index-analyzer';
import {
  type CollectedEntry,
  type CollectionIndexResult,
  filterIndexResult,
} from './collection-index-result';
import { HolderSearch } from './holder-search';
import {
  type AskedCards,
  type DeckSearchOptions,
  findInDeck,
  isInventoryDeck,
  withoutRepeats,
} from './owned-index';

/** The cards of the decks that count as inventory. All of them stand under `haves`. */
export type DeckInventory = Record<'arena' | 'haves' | 'wants', CardIndex<CollectedEntry>>;

/** Finds cards in the user's decks. It answers from the device, without waiting for a sync. */
@Service()
export class DeckIndexAnalyzer {
  private readonly decks$ = inject(DecksQuery).selectActiveDecks$.pipe(
    map((decks) => decks.filter(isInventoryDeck)),
  );

  readonly filterIndexResult = filterIndexResult;

  /** Follows the decks that count as inventory. */
  findAllCollected$(
    cards: AskedCards | Nil,
    options: FollowOptions<DeckSearchOptions> = {},
  ): Observable<CollectionIndexResult> {
    // `defer` builds a new search for each subscriber. Its cache then lasts as long as the
    // subscription, so after an edit only decks that arrive as new objects are searched again.
    return defer(() => this.decks$.pipe(searchOf(cards, options).follow(options.debounceTime)));
  }

  findAllCollected(
    decks: { haves?: readonly Deck[] } | Nil,
    cards: AskedCards | Nil,
    options: DeckSearchOptions = {},
  ): Promise<CollectionIndexResult> {
    // Without decks the search runs over an empty list, so the promise still resolves to a merged
    // result.
    return searchOf(cards, options).run(decks?.haves ?? []);
  }

  getCollectionDecks$({
    predicate = () => true,
  }: Pick<DeckSearchOptions, 'predicate'> = {}): Observable<DeckInventory> {
    const entriesOf = (deck: Deck): CollectedEntry[] =>
      getCombinedZones(deck, { zones: PLAYED_ZONES }).map((entry) => ({
        ...entry,
        deckId: deck.id,
        deckName: deck.name,
      }));
    return this.decks$.pipe(
      map((decks) => decks.filter((deck) => predicate(deck)).flatMap(entriesOf)),
      map((entries) => ({ arena: {}, haves: indexify(entries), wants: {} })),
    );
  }
}

/**
 * A deck that the predicate rejects answers with an empty result, and that answer is cached like
 * any other. The predicate must therefore not change its mind about the same deck object while a
 * search is followed.
 */
function searchOf(cards: AskedCards | Nil, options: DeckSearchOptions): HolderSearch<Deck> {
  const { predicate = () => true } = options;
  return new HolderSearch(withoutRepeats(cards, options), (deck, asked) =>
    predicate(deck) ? findInDeck(deck, asked, options) : {},
  );
}
