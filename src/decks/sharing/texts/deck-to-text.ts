import { CardGrouping, cardIsToken } from '#cards/core/pure';
import {
  countZone,
  type DeckLike,
  type DeckZone,
  getMerged,
  getZoneName,
  isCountedEntry,
  PLAYED_ZONES,
  type PopulatedDeckCard,
  zoneOf,
} from '#decks/core/pure';
import { type Nil, Numbers, Sort } from '#util';

export interface DeckTextOptions {
  /** Defaults to main deck and sideboard. */
  zones?: DeckZone | Nil | readonly (DeckZone | Nil)[];
  /** Writes each entry's printing and finish, as in "4 Shock (M10) 146 F", and merges nothing. */
  includeVersions?: boolean;
  /** Writes "Fire" for "Fire // Ice". */
  omitBackSides?: boolean;
  omitHeaders?: boolean;
  /** Follows each zone but the command zone with its token cards. */
  includeTokens?: boolean;
}

type Entries = readonly PopulatedDeckCard[];

/** Two blanks make a line break where the text is pasted as Markdown. */
const LINE_END = '  \n';
const SECTION_ORDER = ['command', 'main', 'sb', 'maybe'] as const;

/** The zones that the deck text holds, in their order. */
export function zonesOfText({ zones }: DeckTextOptions = {}): readonly DeckZone[] {
  const asked = [zones].flat().filter(Boolean);
  return asked.length ? SECTION_ORDER.filter((zone) => asked.includes(zone)) : PLAYED_ZONES;
}

/** The deck as a list to read, by zone and card type. */
export function deckToText(
  deck: DeckLike<PopulatedDeckCard>,
  options: DeckTextOptions = {},
): string {
  const zones = zonesOfText(options);
  const merged = options.includeVersions ? deck : getMerged(deck, { zones });
  return zones.map((zone) => sectionOf(zone, zoneOf(merged, zone), options)).join('');
}

function sectionOf(zone: DeckZone, entries: Entries, options: DeckTextOptions): string {
  const cards = entries.filter((entry) => !cardIsToken(entry));
  if (!cards.length) return '';
  const hasGap = options.omitHeaders ? zone === 'sb' : zone !== 'main';
  const section = (hasGap ? '\n' : '') + listOf(getZoneName(zone), cards, options);

  const showsTokens = options.includeTokens && zone !== 'command';
  const tokens = showsTokens ? entries.filter(cardIsToken).filter(isCountedEntry) : [];
  if (!tokens.length) return section;
  return section + (options.omitHeaders ? '' : '\n') + listOf('Tokens & Other', tokens, options);
}

function listOf(title: string, entries: Entries, options: DeckTextOptions): string {
  const lines = sortByType(entries).map((entry) => lineOf(entry, options));
  const header = options.omitHeaders ? '' : `${title} (${countZone(entries)})${LINE_END}`;
  return header + lines.join('');
}

/** An entry counts for its first type group: a type line that the user wrote can fit two. */
function sortByType(entries: Entries): PopulatedDeckCard[] {
  const groups = CardGrouping.getGroupsByType();
  return Sort.by(entries, [
    { asc: (entry) => groups.findIndex(({ includes }) => includes?.(entry, entries)) },
    { asc: ({ details, cmc }) => Numbers.ensureInteger(details?.cmc, cmc ?? 0) },
    { asc: 'name' },
    { asc: 'id' },
  ]);
}

function lineOf(entry: PopulatedDeckCard, options: DeckTextOptions): string {
  const name = (options.omitBackSides && entry.card_faces?.[0]?.name) || entry.name;
  return `${entry.quantity} ${name}${options.includeVersions ? versionOf(entry) : ''}${LINE_END}`;
}

function versionOf({ set_code = '', collector_number = '', details }: PopulatedDeckCard): string {
  const finish = details?.finish === 'nonfoil' ? '' : (details?.finish?.[0] ?? '');
  return ` (${set_code}) ${collector_number} ${finish}`.toUpperCase();
}
