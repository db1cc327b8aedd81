import type { Nil } from '#util';
import type { Card } from './card';
import type { Finish } from './vocabularies';

function update<T extends Partial<Card> | Nil>(cards: readonly T[]): T[];
function update<T extends Partial<Card> | readonly Partial<Card>[] | Nil>(card: T): T;
function update(cards: Partial<Card> | Nil | readonly (Partial<Card> | Nil)[]): unknown {
  return Array.isArray(cards) ? cards.map(upgrade) : upgrade(cards as Partial<Card> | Nil);
}

function upgrade(card: Partial<Card> | Nil): Partial<Card> | Nil {
  if (!card || card.finishes) return card;
  const finishes: Finish[] = [];
  if (card.foil) finishes.push('foil');
  if (card.nonfoil) finishes.push('nonfoil');
  // The flags know nothing of etched printings, so the record is marked to be fetched again.
  return { ...card, finishes, queried: null };
}

/** Upgrades records from before finishes were listed. Current records stay the same objects. */
export const CardUpdater = { update } as const;
