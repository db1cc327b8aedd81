import type { Finish } from '#cards/core/pure';
import { createEmptyDeck, type Deck, type DeckCard, isCommanderFormat } from '#decks/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import { SAMPLE_DECK_LISTS } from './sample-deck-lists';

export const SAMPLE_DECKS_DATE = '2026-01-01T12:00:00.000Z';

/** Those of the sample decks whose cards the catalogue has, which in the sample is all of them. */
export function sampleDecks(catalogue: Catalogue, lists = SAMPLE_DECK_LISTS): Deck[] {
  return lists.flatMap(({ face, companion, ...list }) => {
    const [main, sb, faces] = [list.main, list.sb, face].map((text) => readZone(text, catalogue));
    const [featured] = faces ?? [];
    if (!main || !sb || !featured) return [];
    const companions = readZone(companion, catalogue) ?? [];
    return createEmptyDeck({
      ...list,
      main,
      sb,
      maybe: readZone(list.maybe, catalogue) ?? [],
      command: isCommanderFormat(list.format) ? [featured] : companions,
      featuredCard: { id: featured.id, oracle_id: featured.oracle_id, name: face },
      private: false,
      created: SAMPLE_DECKS_DATE,
    });
  });
}

/** Builds a zone from a sample list. Returns nothing if the catalogue lacks one of its cards. */
function readZone(text: string | undefined, catalogue: Catalogue): DeckCard[] | undefined {
  const entries: DeckCard[] = [];
  for (const item of text?.split(/[|\n]/) ?? []) {
    const [, count = 1, name = ''] = /^\s*(?:(\d+) )?([^*#]*)/.exec(item) ?? [];
    const finish = /\*(\w+)/.exec(item)?.[1] as Finish | undefined;
    const tags = item.match(/(?<=#)\w+/g);
    const card = finish ? foilPrinting(name.trim(), catalogue) : catalogue.byName(name.trim());
    if (!card) return undefined;
    const { id, oracle_id } = card;
    const refId = finish === 'foil' ? `${id}-foil` : id;
    const details = (finish || tags) && { ...(finish && { finish }), ...(tags && { tags }) };
    entries.push({ id, oracle_id, refId, quantity: Number(count), ...(details && { details }) });
  }
  return entries;
}

/** A printing that comes both foil and nonfoil. */
function foilPrinting(name: string, catalogue: Catalogue) {
  return catalogue
    .cardsAt(catalogue.index.rowsWith('name', name))
    .find(({ finishes }) => finishes?.includes('foil') && finishes.includes('nonfoil'));
}
