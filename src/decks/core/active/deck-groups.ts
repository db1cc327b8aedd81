import {
  type CardGroup,
  CardGrouping,
  type CardPriceSortOptions,
  getAverageCMC,
  type TagGroupOptions,
} from '#cards/core';
import type { PopulatedDeckCard } from '../records';
import type { Zoned } from '../rules';

export type ZonedDeckCard = Zoned<PopulatedDeckCard>;

export interface DeckCardGroup extends Omit<CardGroup<ZonedDeckCard>, 'description'> {
  /** Advice for the deck's builder; null for those who may only look. */
  description?: string | null;
  /** The mean mana value. */
  cmc: number;
}

export interface DeckGroupOptions {
  mode: string;
  hideCommanders: boolean;
  canEdit: boolean;
  tags: TagGroupOptions;
  prices: CardPriceSortOptions;
}

const GROUPED_ZONES = ['main', 'sb', 'maybe'] as const;

/** The groups of every zone but the command zone, the empty ones included. */
export function groupDeckCards(
  cards: readonly ZonedDeckCard[],
  { mode, hideCommanders, canEdit, tags, prices }: DeckGroupOptions,
): DeckCardGroup[] {
  const configs = GROUPED_ZONES.flatMap((zone) =>
    CardGrouping.getGroupsBy<ZonedDeckCard>(mode, { zone }, { tags, prices }),
  );
  const shown = hideCommanders ? withoutCommanders(cards) : cards;
  return CardGrouping.groupCards(shown, configs).map((group) => ({
    ...group,
    cmc: getAverageCMC(group.cards),
    description: canEdit ? group.description : null,
  }));
}

/** A companion stays, since its second copy is in the sideboard. */
function withoutCommanders(cards: readonly ZonedDeckCard[]): ZonedDeckCard[] {
  const commanding = new Set(
    cards.filter(({ zone }) => zone === 'command').map(({ oracle_id }) => oracle_id),
  );
  return cards.filter(
    ({ zone, oracle_id }) => (zone !== 'main' && zone !== 'command') || !commanding.has(oracle_id),
  );
}
