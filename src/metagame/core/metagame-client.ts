/*
 * Turns calls for metagame data into GET requests below the `metagame` path and hands the replies
 * back as observables. Options go through `archetypeQuery` or `deckQuery`, which settle defaults
 * and drop unusable values before `RestApi` sends them. Most replies then pass `requireContent`,
 * so that an answer without its content fails instead of reaching a page or a cache as if it were
 * data. The lookups of one event and of its decks take the other way and turn a failure into null.
 */
import { Service } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import {
  ApiUtil,
  type DocResult,
  type PagedResult,
  requireContent,
  type RequestQuery,
  RestApi,
} from '#core';
import type { Deck } from '#decks/core';
import { type Nil, Numbers, Uuids } from '#util';
import { MetagameServiceAddress } from './metagame-module';
import type {
  MetagameAllowedValues,
  MetagameArchetype,
  MetagameTopCards,
  TournamentResult,
} from './metagame-records';

export interface ArchetypeOptions {
  /** Has the entries of the example deck filled with their card records. */
  populate?: boolean;
  /** How many decks an archetype lists at most; 0 asks for none. */
  deckLimit?: number;
}

export interface PreconSearchOptions {
  /**
   * Several formats are sent as repeated `format` parameters. Empty entries are left out, but case
   * is kept: `['modern', '', 'Modern']` gives `format=modern&format=Modern`.
   */
  format?: string | Nil | readonly (string | Nil)[];
  /** 20 unless given. */
  limit?: number | string;
  /** Oracle ids, each alone or with a number of copies, as in `${oracleId}>=2`. */
  oracleIds?: readonly string[];
  populate?: boolean;
}

export interface MetaDeckSearchOptions extends PreconSearchOptions {
  source?: string;
  sourceId?: string;
}

export interface ResultFilters {
  formats?: readonly (string | Nil)[];
  sizes?: readonly (string | Nil)[];
  name?: string | Nil;
}

/** The metagame area of the back end. Pages go through `MetagameService`, which caches. */
@Service()
export class MetagameClient {
  private readonly api = new RestApi(MetagameServiceAddress);

  getArchetype(id: string, options?: ArchetypeOptions): Observable<DocResult<MetagameArchetype>> {
    const query = archetypeQuery(options);
    return this.api
      .get<DocResult<MetagameArchetype>>(['metagame', 'archetypes', 'id', id], { query })
      .pipe(requireContent('doc'));
  }

  /**
   * An absent or empty format asks for `all`. The reply must have `docs`: null or `{}` makes the
   * observable fail, which callers have to handle.
   */
  getTopArchetypes(
    format?: string | Nil,
    options?: ArchetypeOptions,
  ): Observable<{ docs?: MetagameArchetype[] }> {
    const query = archetypeQuery(options);
    return this.api
      .get<{ docs?: MetagameArchetype[] }>(['metagame', 'archetypes', format || 'all'], { query })
      .pipe(requireContent('docs'));
  }

  getAllowedValues(): Observable<DocResult<MetagameAllowedValues>> {
    return this.api
      .get<DocResult<MetagameAllowedValues>>(['metagame', 'allowed_values'])
      .pipe(requireContent('doc'));
  }

  getTopCards(format?: string | Nil): Observable<MetagameTopCards> {
    return this.api
      .get<MetagameTopCards>(['metagame', 'cards', format || 'all'])
      .pipe(requireContent());
  }

  searchMetaDecks(
    page: number,
    options: MetaDeckSearchOptions = {},
  ): Observable<PagedResult<Deck>> {
    const { source, sourceId } = options;
    // Both extra conditions come after the shared ones. When undefined, they add nothing to the
    // request.
    const query = { ...deckQuery(page, options), source, sourceId };
    return this.api
      .get<PagedResult<Deck>>(['metagame', 'decks'], { query })
      .pipe(requireContent('docs'));
  }

  searchPreconDecks(
    page: number,
    options: PreconSearchOptions = {},
  ): Observable<PagedResult<Deck>> {
    return this.api
      .get<PagedResult<Deck>>(['metagame', 'decks', 'precons'], { query: deckQuery(page, options) })
      .pipe(requireContent('docs'));
  }

  /** The pages of results count from 0. */
  getResults(
    page = 0,
    { formats, sizes, name }: ResultFilters = {},
  ): Observable<PagedResult<TournamentResult>> {
    // The back end takes the singular names `format` and `size`, though each may hold a list.
    // Filters that aren't given stay undefined and are left out, so a bare call sends just
    // `page=0`.
    const query = { page, format: formats, size: sizes, name: name?.trim() };
    return this.api
      .get<PagedResult<TournamentResult>>(['metagame', 'results'], { query })
      .pipe(requireContent('docs'));
  }

  /** Gives null when the request fails. */
  getResult(id: string): Observable<TournamentResult | null> {
    return this.api
      .get<TournamentResult>(['metagame', 'results', id])
      .pipe(catchError(ApiUtil.handleError('getResult', null)));
  }

  /** Gives null when the request fails. */
  getResultDecks(id: string): Observable<{ docs?: Deck[] } | null> {
    return this.api
      .get<{ docs?: Deck[] }>(['metagame', 'results', id, 'decks'])
      .pipe(catchError(ApiUtil.handleError('getResultDecks', null)));
  }
}

function archetypeQuery({ populate, deckLimit }: ArchetypeOptions = {}): RequestQuery {
  // `populate` is sent even when false, while a missing or fractional limit becomes null and is
  // left out. The integer test, unlike a truthiness test, lets 0 through, which asks for no decks.
  return { populate: !!populate, deckLimit: Number.isInteger(deckLimit) ? deckLimit : null };
}

function deckQuery(page: number, options: PreconSearchOptions): RequestQuery {
  // Checks only what stands before the first comparison sign: `bolt>=1` is tested as `bolt`, which
  // is no UUID, so the whole entry is dropped. An entry that passes is sent with its condition
  // intact.
  const namesCard = (entry: unknown) =>
    typeof entry === 'string' && Uuids.isUUID(entry.split(/[<>=]/)[0]);
  return {
    page,
    limit: Numbers.ensureInteger(options.limit, 20),
    format: options.format,
    oracle_id: options.oracleIds?.filter(namesCard),
    populate: options.populate || null,
  };
}
