// Lists may hold a card under an oracle id that the catalogue has replaced since, as all of those
// that were made with the sample do. Each card record names the former ids of its card.
import type { Card } from './card';
import type { CardLike } from './card-list-card';

/** By each of a card's oracle ids, all of them, the present one first. */
const KNOWN = new Map<string | undefined, readonly string[]>();

export function noteOracleIds({ all_oracle_ids }: Card): void {
  for (const id of all_oracle_ids ?? []) KNOWN.set(id, all_oracle_ids!);
}

export function presentOracleId(id: string | undefined): string | undefined {
  return KNOWN.get(id)?.[0] ?? id;
}

/** All that is found under a card's oracle ids. */
export function underOracleIds<T>(id: string | undefined, find: (id?: string) => T[]): T[] {
  // Nearly every card has one, and thousands of tiles ask.
  return KNOWN.get(id)?.flatMap(find) ?? find(id);
}

/** The id that a printing has in the catalogue now. */
export function presentIdOf({ id, quivane_id }: CardLike): string | undefined {
  return quivane_id === undefined ? id : String(quivane_id);
}
