/*
 * Arranges the cards of a deck or an archetype into the lists that the page shows. `deckGroups`
 * and `topCardGroups` share the grouping in `byType` and drop groups without copies, while
 * `teaserCards` looks up the archetype's cards among the entries of the deck.
 */
import { type CardGroup, CardGrouping, type CardLike, isBasicLand } from '#cards/core';
import {
  getCommanderTitle,
  isCurrentCommander,
  type PopulatedDeck,
  type PopulatedDeckCard,
} from '#decks/core';
import type { WinningCard } from '#metagame/components';
import type { MetagameCard } from '#metagame/core';
import { Arrays, Sort } from '#util';

export type Group<T extends CardLike> = Pick<CardGroup<T>, 'name' | 'quantity' | 'cards'>;

const TEASER_CARDS = 6;

function byType<T extends CardLike>(cards: readonly T[]): Group<T>[] {
  return CardGrouping.groupCards(cards, CardGrouping.getGroupsByType());
}

/** The main deck: its commanders, and then the rest by type. */
export function deckGroups(deck: PopulatedDeck): Group<PopulatedDeckCard>[] {
  const main = (deck.main ?? []).filter(({ quantity }) => quantity > 0);
  const commanders = main.filter((entry) => isCurrentCommander(deck, entry));
  const rest = main.filter((entry) => !commanders.includes(entry));
  const command = {
    name: getCommanderTitle(deck),
    cards: Sort.asc(commanders, ({ name }) => name),
    quantity: Arrays.sum(commanders, 'quantity'),
  };
  // Without a commander the quantity of `command` is 0, so that group falls away here.
  return [command, ...byType(rest)].filter(({ quantity }) => quantity > 0);
}

/** All cards that the archetype plays by type, the most played first. */
export function topCardGroups(cards: readonly WinningCard[]): Group<WinningCard>[] {
  // Share decides first, then copies, then the name, so that equal cards keep a fixed order.
  const byShare = (a: WinningCard, b: WinningCard) =>
    b.percent - a.percent || b.quantity - a.quantity || (a.name < b.name ? -1 : 1);
  return byType(cards)
    .filter(({ quantity }) => quantity > 0)
    .map((group) => ({ ...group, cards: group.cards.toSorted(byShare) }));
}

/** The main deck's entries for the archetype's cards with the most copies, without basic lands. */
export function teaserCards(
  cards: readonly MetagameCard[],
  main: readonly PopulatedDeckCard[],
): PopulatedDeckCard[] {
  // `filter` makes the copy that `sort` reorders. The cut to six comes last, so a card that the
  // deck lacks takes up no place.
  return cards
    .filter((card) => !isBasicLand(card))
    .sort((a, b) => b.quantity - a.quantity || b.percent - a.percent)
    .flatMap((card) => main.find(({ oracle_id }) => oracle_id === card.oracle_id) ?? [])
    .slice(0, TEASER_CARDS);
}
