import { type Deck, type FeaturedCard, FORMATS, isFormat } from '#decks/core';
import type { CardPickerService } from '#search/picker';
import type { CardLike } from '#cards/core';

export const MAX_DESCRIPTION_LENGTH = 1024;

/** What the forms for a new deck and for a deck's details edit. */
export interface DeckForm extends Pick<
  Deck,
  'name' | 'description' | 'format' | 'featuredCard' | 'private' | 'inventoryEnabled' | 'tags'
> {
  /** The commander bracket; a deck keeps it in its `details`. */
  tier?: number;
}

export function hasBracket(deck: Pick<Deck, 'format'>): boolean {
  return isFormat(deck, [FORMATS.COMMANDER.value, FORMATS.OTHER_COMMANDER.value]);
}

/** Asks for any printing as a deck's icon, offering the given cards first. */
export async function chooseDeckIcon(
  picker: CardPickerService,
  population?: readonly CardLike[],
): Promise<FeaturedCard | undefined> {
  const options = { opts: { unique: false }, showFinishSelect: false, population };
  const card = (await picker.chooseCard(options))?.selected;
  return card?.id ? { id: card.id, oracle_id: card.oracle_id } : undefined;
}
