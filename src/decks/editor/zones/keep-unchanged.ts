import type { DeckCardGroup, ZonedDeckCard } from '#decks/core';

/** A group keeps this key while its cards change. */
export function groupKey({ zone, name }: DeckCardGroup): string {
  return `${zone} ${name}`;
}

/**
 * The groups that have cards. Grouping copies every card anew, so this hands back the earlier
 * objects for whatever is the same: an edit then redraws one row of one group.
 */
export function keepUnchanged(
  earlier: readonly DeckCardGroup[],
  groups: readonly DeckCardGroup[],
): DeckCardGroup[] {
  const byKey = new Map(earlier.map((group) => [groupKey(group), group]));
  return groups
    .filter(({ length }) => length > 0)
    .map((group) => {
      const last = byKey.get(groupKey(group));
      if (!last) return group;
      const lastCards = new Map(last.cards.map((card) => [card.refId, card]));
      const cards = group.cards.map((card) => {
        const lastCard = lastCards.get(card.refId);
        return lastCard && isSameRow(lastCard, card) ? lastCard : card;
      });
      const isSame =
        last.description === group.description &&
        last.cards.length === cards.length &&
        cards.every((card, index) => card === last.cards[index]);
      return isSame ? last : { ...group, cards };
    });
}

function isSameRow(a: ZonedDeckCard, b: ZonedDeckCard): boolean {
  return (
    a.id === b.id &&
    a.quantity === b.quantity &&
    a.details === b.details &&
    a.card_faces === b.card_faces &&
    a.prices === b.prices
  );
}
