import type { DeckBracketCriterion } from '#decks/core/pure';
import { type Nil, Sort } from '#util';

/** Those that pass first, then by key. A missing value sorts last. */
export function sortCriteria(
  criteria: readonly DeckBracketCriterion[] | Nil,
): DeckBracketCriterion[] {
  return Sort.by(criteria ?? [], [{ desc: 'pass' }, { asc: 'key' }]);
}
