import { ErrorHandler, inject, Service } from '@angular/core';
import { catchError, EMPTY, map, type Observable, of } from 'rxjs';
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';
import { type Deck, type DeckZone, zoneOf } from '../records';
import { DecksService } from '../service';
import { forDisplay } from '../stored-lists';
import { DeckTagsService } from '../tags';
import { type HeldCard, type ListMatch, searchLists } from './search-lists';

export interface DeckQuickSearchResult {
  id: string;
  /**
   * The deck, without entries unless the caller gave the decks or a card matched. Never to be
   * stored.
   */
  deck: Deck;
  matches: ListMatch[];
}

export interface DeckQuickSearchOptions {
  /** The decks to search. Defaults to the active decks, and follows their changes. */
  decks?: readonly Deck[] | Nil;
  /** The cards that the card search found for the same term. */
  cards?: readonly CardLike[] | Nil;
  limit?: number | Nil;
}

const SEARCHED_ZONES = ['command', 'main', 'sb'] as const;

/** Finds decks as the user types: by name, description, tags and format, or by a card they hold. */
@Service()
export class DeckQuickSearch {
  private readonly query = inject(DecksService).query;
  private readonly tags = inject(DeckTagsService);
  private readonly errors = inject(ErrorHandler);

  getQuickSearchResults(
    term: string | Nil,
    options: DeckQuickSearchOptions = {},
  ): Observable<DeckQuickSearchResult[]> {
    const decks$: Observable<readonly Deck[]> = options.decks
      ? of(options.decks)
      : this.query.selectActiveDecks$;
    return decks$.pipe(
      map((decks) => decks.filter((deck) => !this.tags.isTagged(deck, DeckTagsService.ARCHIVED))),
      map((decks) => search(term, decks, options)),
      catchError((error: unknown) => {
        this.errors.handleError(error);
        return EMPTY;
      }),
    );
  }
}

function search(
  term: string | Nil,
  decks: readonly Deck[],
  { decks: given, cards, limit }: DeckQuickSearchOptions,
): DeckQuickSearchResult[] {
  const cardsByOracleId = new Map(cards?.map((card) => [card.oracle_id, card]));
  const hits = searchLists(term, decks, {
    limit,
    fieldsOf: ({ name, description, tags, format }) => ({
      name: [name],
      description: [description],
      tags: [tags?.filter(Boolean).join(' ')],
      format: [format],
    }),
    findHeld: (deck) => (cards?.length ? findHeld(deck, cardsByOracleId) : undefined),
  });
  return hits.map(({ list, matches, held }) => ({
    id: list.id,
    deck: given || held ? list : withoutEntries(list),
    matches,
  }));
}

function withoutEntries(deck: Deck): Deck {
  const none = (zone: DeckZone) => forDisplay([], zoneOf(deck, zone));
  return {
    ...deck,
    main: none('main'),
    sb: none('sb'),
    command: none('command'),
    maybe: none('maybe'),
  };
}

function findHeld(
  deck: Deck,
  cards: ReadonlyMap<string | undefined, CardLike>,
): HeldCard | undefined {
  for (const location of SEARCHED_ZONES) {
    const entry = zoneOf(deck, location).find(({ oracle_id }) => cards.has(oracle_id));
    if (entry) return { name: cards.get(entry.oracle_id)?.name, location };
  }
  return undefined;
}
