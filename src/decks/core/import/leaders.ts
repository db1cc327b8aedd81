import { type Card, cardIsType } from '#cards/core/pure';
import { Arrays } from '#util';
import { isBackground } from '../rules/command-zone';
import { type ImportLine, type ImportZone, isParsedLine, type ParsedLine } from './import-result';
import { readSection } from './sections';

/** Oathbreaker has the largest command zone. */
const MOST_LEADERS = 5;
const MOST_COMMANDERS = 2;
export const COMMANDER_DECK = 100;
/**
 * After this many cards a blank line begins the sideboard, in a list that has no heading for it. A
 * commander deck has none.
 */
export const FULL_MAIN_DECK = 60;
export const FULL_SIDEBOARD = 15;
const WHOLE_DECKS = [FULL_MAIN_DECK, COMMANDER_DECK];
export const BASIC_LAND = /^(snow-covered )?(plains|island|swamp|mountain|forest|wastes)$/;

/** Beside such a number stands a card, while "15" behind a text may count those below. */
const COPIES = /^[^\p{L}\d]*\d|(?<!\d)[1-4](?!\d)/u;
const TYPES = ['creature', 'land', 'instant or sorcery', 'artifact', 'enchantment', 'planeswalker'];

/** Cards with nothing between them. */
interface Block {
  cards: ImportLine[];
  /** Whether a text stands directly above. */
  isTitled: boolean;
  /** Whether we don't know what that text says. */
  isUnknown: boolean;
  /** Whether a blank line stands above the text. */
  isApart: boolean;
  isSideboard: boolean;
}

/**
 * A list may name a commander or a companion twice: as such, and where its copy counts. That line
 * then bears the role, and those that only repeat it are given back.
 */
export function placeLeaders(lines: readonly ParsedLine[]): ParsedLine[] {
  const nameOf = ({ card, parsed }: ParsedLine) => card?.oracle_id ?? parsed.name;
  const leaders = lines.filter(({ role }) => role);
  const companions = leaders.filter(({ role }) => role === 'companion');
  const repeated: ParsedLine[] = [];
  // With many lines under it, "Commander" is the title of the whole list.
  if (leaders.length > MOST_LEADERS) return repeated;
  for (const line of leaders) {
    // "Companions" is a heading like "Creatures".
    const isHeaded = line.role === 'companion' && companions.length > 1;
    if (repeated.includes(line) || isHeaded) continue;
    const others = lines.filter(
      (other) => other !== line && !repeated.includes(other) && nameOf(other) === nameOf(line),
    );
    const copyIn = (zone: ImportZone) => others.find(({ parsed }) => parsed.zone === zone);
    // The command zone of our own tables holds the companion too.
    if (line.text.includes('command') && copyIn('sb')) line.role = 'companion';
    const isCompanion = line.role === 'companion';
    const counted = copyIn(isCompanion ? 'sb' : 'main');
    if (counted) {
      counted.role = line.role;
      repeated.push(line);
    } else if (isCompanion) line.zone = line.parsed.zone = 'sb';
    // Some programs list the commander in the sideboard too.
    else repeated.push(...others.filter(({ parsed }) => parsed.zone === 'sb'));
  }
  return repeated;
}

/** Takes the cards that stand apart for the commanders of a list that names none. */
export function markCommanders(all: readonly ImportLine[]): void {
  // "Commander: Animated Army" names the deck.
  const lines = all.map((line) => (line.role && !line.card ? { ...line, parsed: null } : line));
  // Some formats take commanders that aren't legendary.
  const canLead = (card?: Card) =>
    cardIsType(card, ['creature', 'planeswalker']) || isBackground(card);
  const leaders = cardsApart(lines).find((some) => some.every(({ card }) => canLead(card)));
  for (const line of leaders ?? []) line.role = 'commander';
}

/**
 * Below a text that we don't know, takes the cards that follow a whole deck for its sideboard, or for
 * ideas if they are too many or the deck has none. Else the last cards are the sideboard if they are
 * few and no lands, below a deck with playsets. Where they may as well be one more category of the
 * deck, they are to be checked.
 */
export function markSideboard(all: readonly ImportLine[]): void {
  const isTitle = ({ card, text }: ImportLine) =>
    !card && !COPIES.test(text.join('').replace(/\(.*/, ''));
  const lines = all.map((line) => (isTitle(line) ? { ...line, parsed: null } : line));
  const isNamed = lines.some(
    ({ role, parsed }) => role === 'companion' || (parsed?.zone ?? 'main') !== 'main',
  );
  if (isNamed) return;
  const blocks = blocksOf(lines).filter((block) => block.cards.some(({ card }) => card));
  const cardsOf = (some: readonly Block[]) => some.flatMap((block) => block.cards);
  const isBehindDeck = ({ isUnknown }: Block, at: number) =>
    isUnknown && WHOLE_DECKS.includes(copiesOf(cardsOf(blocks.slice(0, at))));
  const behind = blocks.findIndex(isBehindDeck);
  const at = behind < 0 ? blocks.findLastIndex(({ isTitled }) => isTitled) : behind;
  const below = cardsOf(blocks.slice(at));
  const others = blocks.slice(0, at);
  const above = cardsOf(others);
  const isFew = copiesOf(below) <= FULL_SIDEBOARD;
  const place = (zone: ImportZone) => {
    for (const line of below) if (line.parsed) line.zone = line.parsed.zone = zone;
  };
  if (behind >= 0) return place(isFew && copiesOf(above) < COMMANDER_DECK ? 'sb' : 'maybe');
  const isSmall = isFew && copiesOf(below) < copiesOf(above);
  if (!blocks[at]?.isUnknown || !isSmall || below.some(({ parsed }) => isBasicLand(parsed))) return;
  const isPlayset = ({ parsed }: ImportLine) => (parsed?.quantity ?? 0) > 1 && !isBasicLand(parsed);
  // A shortened list may lack its lands.
  const hasLands = above.some(isLand) || (!below.some(isLand) && below.some(isPlayset));
  const isDeck = above.filter(isPlayset).length > 1 && hasLands;
  const titled = others.filter(({ isTitled }) => isTitled);
  const types = titled.map((block) => typeOf(block.cards));
  const type = typeOf(below);
  // The only blank line parts the deck from its sideboard.
  const isPart = blocks.filter(({ isApart }) => isApart).length === 1 && !!blocks[at]?.isApart;
  const isCategory = !!type && !types.includes(type) && !isPart;
  const isWhole =
    copiesOf(above) >= FULL_MAIN_DECK ||
    titled.length < 2 ||
    isPart ||
    (!isCategory && types.every(Boolean));
  // The lands end a deck.
  const followsLands = isBasicLand(above.at(-1)?.parsed);
  if (isDeck && isWhole) return place('sb');
  if (!isCategory && (isDeck || followsLands)) for (const line of below) line.isUnsure = true;
}

/** The type that all the cards share, as under its name. */
function typeOf(lines: readonly ImportLine[]): string | undefined {
  return TYPES.find((type) =>
    lines.every(({ card }) => !card || cardIsType(card, type.split(' or '))),
  );
}

const isLand = ({ card, parsed }: ImportLine) => isBasicLand(parsed) || cardIsType(card, 'land');

const isBasicLand = (parsed: ImportLine['parsed']) => BASIC_LAND.test(parsed?.name ?? '');

const copiesOf = (lines: readonly ImportLine[]) =>
  Arrays.sum(
    lines.flatMap(({ parsed }) => parsed ?? []),
    'quantity',
  );

/**
 * The cards that stand apart where a list of single copies has its commanders: its first and its last
 * block, if they hold only one card or two.
 */
function cardsApart(lines: readonly ImportLine[]): ImportLine[][] {
  const blocks = blocksOf(lines);
  const cards = lines.filter(isParsedLine);
  const playsets = cards.filter(
    ({ parsed }) => parsed.quantity > 1 && !BASIC_LAND.test(parsed.name),
  );
  // Some cards may be played in any number, even there.
  if (playsets.length > 1 || cards.some(({ role }) => role === 'commander')) return [];
  // A deck of 100 has no sideboard.
  const isWhole =
    Arrays.sum(
      cards.map(({ parsed }) => parsed),
      'quantity',
    ) === COMMANDER_DECK;
  const last = blocks.findLast((block) => block.cards[0]?.zone !== 'maybe');
  return [blocks[0], last].flatMap((block) => {
    const isTitled = block?.isTitled && !(block.isSideboard && isWhole);
    // Under a text that we don't know, only a legend is taken for the commander.
    const isLed =
      block?.isUnknown &&
      block.cards.every(({ card }) => cardIsType(card, 'legendary', { prop: 'supertypes' }));
    const isApart = block && (!isTitled || isLed) && block.cards.length <= MOST_COMMANDERS;
    return isApart && cards.length > 2 * block.cards.length ? [block.cards] : [];
  });
}

function blocksOf(lines: readonly ImportLine[]): Block[] {
  const blocks: Block[] = [];
  for (const [at, line] of lines.entries()) {
    if (!line.parsed) continue;
    const above = lines[at - 1];
    if (!above?.parsed && !above?.ignore) {
      const title = above?.text.join('');
      const section = readSection(title);
      const zone = section?.zone;
      // A row of dashes is no title.
      const isTitled = /[\p{L}\d]/u.test(title ?? '') && zone !== 'main';
      const isUnknown = isTitled && !section;
      const isApart = isTitled && at > 1 && !lines[at - 2]?.text.join('').trim();
      blocks.push({ cards: [], isTitled, isUnknown, isApart, isSideboard: zone === 'sb' });
    }
    blocks.at(-1)?.cards.push(line);
  }
  return blocks;
}
