import { type CardLike, QueryParser, type SearchOptions } from '#cards/core';
import {
  type DeckLike,
  getCommanders,
  getCommandMinimum,
  getDeckColors,
  isCommanderDeck,
  zoneOf,
} from '#decks/core';

const IDENTITIES = ['W', 'U', 'B', 'R', 'G', 'C'];
/** Its colour is chosen before the game, so its deck may have any. */
const PRISMATIC_PIPER = {
  oracle_id: 'b2aeee90-7b8d-47a6-9167-cc21f7fbfd43',
  name: 'The Prismatic Piper',
};

/** The colours to which a populated deck's commanders limit it; none if they set no limit. */
export function getColorRestriction(deck: DeckLike | undefined): string[] {
  const isLed = isCommanderDeck(deck) && getCommanders(deck).length >= getCommandMinimum(deck);
  if (!isLed || zoneOf(deck, 'command').some(isPrismaticPiper)) return [];
  return getDeckColors(deck, { fallbackToColorless: true }).map(({ code }) => code);
}

/** The conditions that a deck adds to a search, where the user's own filters say nothing else. */
export function getDefaultFilters(
  filters: SearchOptions,
  { colors, format }: { colors: readonly string[]; format?: string },
): SearchOptions {
  const parser = new QueryParser();
  const limitsColors = colors.length > 0 && !parser.hasFilter(filters, 'color_identity');
  return parser.parseFilters(
    {
      color_identity: limitsColors
        ? { type: 'list', combinator: 'only', value: [...new Set([...colors, 'C'])] }
        : null,
      legalities: format ? { type: 'list', combinator: 'any', value: [format] } : null,
    },
    { color_identity: IDENTITIES },
  );
}

function isPrismaticPiper({ oracle_id, name }: CardLike): boolean {
  return oracle_id === PRISMATIC_PIPER.oracle_id || name === PRISMATIC_PIPER.name;
}
