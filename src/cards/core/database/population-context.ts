import { EMPTY, map, type Observable } from 'rxjs';
import type { Nil } from '#util';
import type { Card } from '../records';
import type { CardPopulateOptions } from './card-populate-options';
import type { CardPopulater } from './card-populater';

/** Gathers the cards of a list that grows, asking for each only once. */
export class PopulationContext {
  private readonly delivered = new Map<string, Card>();

  constructor(private readonly populater: Pick<CardPopulater, 'populate'>) {}

  get population(): Card[] {
    return [...this.delivered.values()];
  }

  /** Emits all cards so far; ends without a value when no identifier is new. */
  populate(
    identifiers: readonly (string | Nil)[] | Nil,
    options?: CardPopulateOptions,
  ): Observable<Card[]> {
    const wanted = identifiers?.filter((id) => id && !this.delivered.has(id));
    if (!wanted?.length) return EMPTY;
    return this.populater.populate(wanted, options).pipe(
      map((cards) => {
        // By id, so that a refreshed card takes the place of its stale copy.
        for (const card of cards) this.delivered.set(card.id, card);
        return this.population;
      }),
    );
  }
}
