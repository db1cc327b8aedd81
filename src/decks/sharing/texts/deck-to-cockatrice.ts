import { type DeckLike, getNonTokenCards, type PopulatedDeckCard } from '#decks/core/pure';
import { JsonConverter } from '#util';

/** XML 1.0 can't hold these characters, not even escaped. */
const FORBIDDEN = /[^\t\n\r -\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu;

/** Their two halves are one face, and the program knows them by both names. */
const NAMED_BY_HALVES = ['split', 'adventure'];

/** A ".cod" file. This module brings the XML library along, so it is loaded on demand. */
export function deckToCockatrice({ name, main, sb }: DeckLike<PopulatedDeckCard>): string {
  const zone = ($name: string, entries?: PopulatedDeckCard[]) => ({
    $name,
    card: getNonTokenCards(entries).map((card) => ({
      $number: card.quantity,
      $name: nameOf(card),
    })),
  });
  const xml = JsonConverter.fromJson({
    cockatrice_deck: {
      $version: '1',
      deckname: name ?? '',
      zone: [zone('main', main), zone('side', sb)],
    },
  });
  return `<?xml version="1.0" encoding="UTF-8"?>\n${xml.replace(FORBIDDEN, '')}`;
}

function nameOf({ name, layout = '', card_faces }: PopulatedDeckCard): string {
  return NAMED_BY_HALVES.includes(layout) ? name : (card_faces?.[0]?.name ?? name);
}
