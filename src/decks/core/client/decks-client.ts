/*
 * Reads decks and their changes from the decks back end and has decks assessed on the server. The
 * lists of a user's decks come from methods of the base class, and the other requests go through
 * its `api`, except `validateOnServer`, which sends a reduced deck to the legacy address. Lookups
 * of bracket tags and win rates answer a failure with an empty result, while the remaining methods
 * add no such fallback of their own.
 */
import { Service } from '@angular/core';
import { catchError, map, type Observable } from 'rxjs';
import type { CardLike } from '#cards/core';
import {
  ApiUtil,
  type DocResult,
  emptyDocResult,
  emptyPageResult,
  LegacyServiceAddress,
  type PagedResult,
  paging,
  type PagingOptions,
  readAllPages,
  RestApi,
  uploadContext,
} from '#core';
import type { DeckChange } from '../card-lists';
import type {
  Deck,
  DeckBracket,
  DeckBracketTag,
  DeckCard,
  DeckLike,
  DeckViolation,
  DeckWinRecord,
  ValidationCard,
  ValidationDeckBody,
} from '../records';
import { StoredListsClient } from '../stored-lists';
import { DecksServiceAddress } from './decks-service-address';

/** A deck as the back ends assess it, with its companions in a list of their own. */
export type AssessedDeck = DeckLike & { companion?: DeckCard[] };

@Service()
export class DecksClient extends StoredListsClient<Deck> {
  private readonly legacyApi = new RestApi(LegacyServiceAddress);

  constructor() {
    super(DecksServiceAddress, 'decks');
  }

  getUserDecks(userId: string, options?: PagingOptions): Observable<PagedResult<Deck>> {
    return this.getOwned(userId, options);
  }

  getAllUserDecks(userId: string, options?: PagingOptions): Observable<Deck[]> {
    return this.getAllOwned(userId, options);
  }

  getDeckChanges(id: string, options?: PagingOptions): Observable<PagedResult<DeckChange>> {
    return this.api.get(['decks', id, 'changes'], { query: paging(options) });
  }

  /** Fails rather than leave a gap, over which a replay would give a deck that never was. */
  getAllDeckChanges(id: string, options?: PagingOptions): Observable<DeckChange[]> {
    // `page` stands behind the spread, so the page that `readAllPages` asks for replaces one that
    // the caller's options may hold.
    return readAllPages((page) => this.getDeckChanges(id, { ...options, page }), { strict: true });
  }

  /** Converts decks of the first storage layout. Each keeps its id. */
  getConvertedDecks(decks: readonly object[]): Observable<PagedResult<Deck>> {
    return this.api.post(['decks', 'convert', 'v1'], { decks }, { context: uploadContext() });
  }

  getBracketTags(): Observable<PagedResult<DeckBracketTag>> {
    return this.api
      .get<PagedResult<DeckBracketTag>>(['decks', 'brackets', 'tags'])
      .pipe(catchError(ApiUtil.handleError('getBracketTags', emptyPageResult<DeckBracketTag>())));
  }

  getWinRate(id: string): Observable<DocResult<DeckWinRecord>> {
    return this.api
      .get<DocResult<DeckWinRecord>>(['decks', id, 'arena-winrate'])
      .pipe(catchError(ApiUtil.handleError('getWinRate', emptyDocResult<DeckWinRecord>())));
  }

  validateBracketOnServer(
    deck: AssessedDeck,
    { tier }: { tier?: number } = {},
  ): Observable<DeckBracket | null> {
    // A reply that is null and one without a `doc` both come out as null. A failed request isn't
    // caught here, so null doesn't stand for an error.
    return this.api
      .post<DocResult<DeckBracket> | null>(['decks', 'bracket'], { deck, tier })
      .pipe(map((reply) => reply?.doc ?? null));
  }

  validateOnServer(
    deck: AssessedDeck,
    formats: readonly (string | undefined)[],
  ): Observable<DeckViolation[]> {
    // No violations may come as null, which becomes an empty list. Errors pass on to the
    // subscriber, so an empty list is not the sign of a failed request.
    return this.legacyApi
      .post<DeckViolation[] | null>(['decks', 'validate'], toValidationBody(deck), {
        query: { formats },
      })
      .pipe(map((violations) => violations || []));
  }
}

function toValidationBody(deck: AssessedDeck): ValidationDeckBody {
  // Keeps four fields of each entry and renames `set_code` to `setcode`. A list that the deck
  // lacks is sent as an empty one.
  const list = (entries: readonly (DeckCard & CardLike)[] | undefined): ValidationCard[] =>
    (entries ?? []).map(({ id, name, set_code, quantity }) => ({
      id,
      name,
      setcode: set_code,
      quantity,
    }));
  return {
    format: deck.format,
    main: list(deck.main),
    sb: list(deck.sb),
    maybe: list(deck.maybe),
    command: list(deck.command),
    companion: list(deck.companion),
  };
}
