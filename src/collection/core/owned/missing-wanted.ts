/*
 * Works out how far the binders fall short of a list of cards, and splits the shortage into copies
 * already on a want list and copies that are not. The list is first merged to one entry per card,
 * then each entry is compared with the copies counted in the inventory binders. It is plain
 * calculation on its arguments, without shared state.
 */
import { type CardLike, presentOracleId, underOracleIds } from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import type { Binder } from '../records';
import { indexFindStored, isInventoryBinder } from '../rules/pure';
import type { NeedsResult } from './collection-index-result';
import type { MatchOptions } from './result-lookups';

/** The binders against which needs are measured. */
export interface BinderInventory {
  haves?: readonly Binder[];
  wants?: readonly Binder[];
  /**
   * `calculateMissingWanted` does not read this one. To measure against Arena, a caller passes
   * this binder as `haves`.
   */
  arena?: Binder | null;
}

export type MissingWanted<Card extends CardLike> = Omit<NeedsResult<Card>, 'arena'>;

/** One entry per key: the first that has it, with the quantity of them all. */
export function getMergedRefs<Card extends CardLike>(
  cards: readonly Card[] | Nil,
  { idProp = 'oracle_id' }: { idProp?: keyof Card } = {},
): (Card & { quantity: number })[] {
  const merged = new Map<unknown, Card & { quantity: number }>();
  for (const card of cards ?? []) {
    const key = idProp === 'oracle_id' ? presentOracleId(card.oracle_id) : card[idProp];
    // The copy starts at zero because the next line adds the first card's own quantity too.
    // Copying also keeps the caller's card unchanged when later quantities are added.
    const entry = merged.get(key) ?? { ...card, quantity: 0 };
    entry.quantity += Numbers.ensureInteger(card.quantity);
    merged.set(key, entry);
  }
  return [...merged.values()];
}

export function calculateMissingWanted<Card extends CardLike>(
  inventory: BinderInventory | Nil,
  cards: readonly Card[] | Nil,
  { exact }: MatchOptions = {},
): MissingWanted<Card> {
  const haves = inventory?.haves?.filter(isInventoryBinder) ?? [];
  const wants = inventory?.wants?.filter(isInventoryBinder) ?? [];
  const needs: MissingWanted<Card> = { missing: [], wanted: [] };
  for (const card of getMergedRefs(cards, { idProp: exact ? 'id' : 'oracle_id' })) {
    // With 4 asked, 1 owned and 2 on want lists, `short` is 3, `wanted` is 2 and the remaining 1
    // is missing. A card can thus stand in both lists.
    const short = card.quantity - copiesIn(haves, card, exact);
    if (short <= 0) continue;
    const wanted = Math.min(short, copiesIn(wants, card, exact));
    if (short > wanted) needs.missing.push({ ...card, quantity: short - wanted });
    if (wanted > 0) needs.wanted.push({ ...card, quantity: wanted });
  }
  return needs;
}

function copiesIn(binders: readonly Binder[], card: CardLike, exact?: boolean): number {
  let copies = 0;
  for (const { cards } of binders) {
    const held = underOracleIds(card.oracle_id, (oracle_id) =>
      indexFindStored(cards, { id: card.id, oracle_id }, { exact }),
    );
    for (const { quantity } of held) {
      // A negative quantity counts as zero, so it cannot cancel copies held elsewhere: -2 and 3
      // give 3.
      copies += Math.max(0, Numbers.ensureInteger(quantity));
    }
  }
  return copies;
}
