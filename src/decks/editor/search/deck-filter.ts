/*
 * Finds which cards of a locked deck match a query and reports them as a set of oracle ids. A
 * search by name is answered at once from the cards at hand. Other queries go to the search
 * client, limited to the deck's cards, and yield a loading state before the answer or a failure.
 */
import { inject } from '@angular/core';
import { catchError, map, type Observable, of, startWith } from 'rxjs';
import { type Card, CardPopulater, CardSearchClient, type SearchOptions } from '#cards/core';
import { Arrays, Strings } from '#util';

/** The cards of the deck that a search lets through. */
export interface DeckMatches {
  state: 'loading' | 'ready' | 'failed';
  /** Null lets all through. */
  oracleIds: ReadonlySet<string> | null;
}

export const ALL_MATCH: DeckMatches = { state: 'ready', oracleIds: null };

/** Searches within a locked deck: by name on the device, and by anything else at the back end. */
export class DeckFilter {
  private readonly client = inject(CardSearchClient);
  private readonly parser = this.client.getQueryParser();

  isNameSearch(query: SearchOptions): boolean {
    return this.parser.isDefaultNameSearch(query, { ignore: 'unique' });
  }

  /**
   * An empty deck is answered here too, with an empty set, so no request goes out with an empty
   * list of ids.
   */
  matches$(query: SearchOptions, cards: readonly Card[]): Observable<DeckMatches> {
    if (!cards.length || this.isNameSearch(query)) return of(matchesOf(this.byName(query, cards)));
    const ids = cards.map(({ id }) => id);
    const select = CardPopulater.SELECTED_FIELDS;
    // The limit equals the number of ids sent. While loading, null keeps the whole deck visible,
    // whereas a failure lets no card through.
    return this.client
      .requireAllCards({ ...query, id: ids.join(','), limit: ids.length, select })
      .pipe(
        map(matchesOf),
        catchError(() => of<DeckMatches>({ state: 'failed', oracleIds: new Set() })),
        startWith<DeckMatches>({ state: 'loading', oracleIds: null }),
      );
  }

  private byName(query: SearchOptions, cards: readonly Card[]): Card[] {
    const patterns = Object.keys(this.parser.defaultOptions)
      .flatMap((key) => Arrays.arrayify(query[key]))
      .map((term) => Strings.generateFuzzyRegex(String(term)));
    // Each term must be found in the name and flavor name joined together, in any order. Without
    // terms `every` is true and all cards pass.
    return cards.filter(({ name, flavor_name = '' }) =>
      patterns.every((pattern) => pattern.test(`${name} ${flavor_name}`)),
    );
  }
}

function matchesOf(cards: readonly Card[]): DeckMatches {
  return { state: 'ready', oracleIds: new Set(cards.map(({ oracle_id }) => oracle_id)) };
}
