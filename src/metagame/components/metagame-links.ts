/*
 * Builds the router paths and addresses of the metagame pages in one place.
 */
import type { MetagameArchetype } from '#metagame/core';
import { Urls } from '#util';

export const RESULTS_LIST_ROUTE = ['metagame', 'results-list'];
export const TOP_CARDS_ROUTE = ['metagame', 'top-cards'];

export function resultRoute({ id }: { id: string }): string[] {
  return ['metagame', 'results-detail', id];
}

/** For example "/metagame/duel-commander/decks/boros-aggro/a1". */
export function archetypeUrl({ format, name, id }: MetagameArchetype, shown = format): string {
  // The id is encoded and not urlified, so that it can be read back unchanged.
  return `/metagame/${Urls.urlify(shown)}/decks/${Urls.urlify(name)}/${encodeURIComponent(id)}`;
}
