import { Arrays, Numbers, Strings } from '#util';
import { type CopyDetails, readCopyDetails } from './copy-details';
import { headsLines } from './csv/headings';
import {
  type ImportLine,
  type ImportLineParsed,
  type ImportZone,
  isParsedLine,
  type ParsedLine,
} from './import-result';
import {
  comparable,
  readCollectorNumber,
  readCondition,
  readFinish,
  readLanguage,
  readSetCode,
} from './import-texts';
import {
  COPIES_LABEL,
  findMatcher,
  type LineMatch,
  type LineMatcher,
  NameListLineMatcher,
} from './line-matchers';
import {
  BASIC_LAND,
  COMMANDER_DECK,
  FULL_MAIN_DECK,
  FULL_SIDEBOARD,
  placeLeaders,
} from './leaders';
import { nameKey } from './name-index';
import { readSection, type Section } from './sections';

const PLAYSET = 4;

/** "[b]Sideboard[/b]", "<i>4 Opt</i>" */
const TAG = /[[<](\w+)(?:[= ][^\]>\n]{0,200})?[\]>](?=.{0,300}[[<]\/\1[\]>])|[[<]\/\w+[\]>]/gi;

/** "Ramp:" */
const HEADING = /^[^\p{L}\d]*\p{L}.*:[^\p{L}\d]*$/u;

/** "サイドボード 15枚", "Sidlek: 15 karet" */
const COUNTING_HEADING = /^\W*\p{L}[^\d]*\d{2} ?\p{L}+\W*$/u;

/** "Qty: 2", as a shop's cart writes it below a card */
export const COPIES_BELOW = new RegExp(String.raw`^\W*(?:${COPIES_LABEL})\W*(\d+)\W*$`, 'i');
/** "[ ] Opt" in a list where "[x]" marks what one has */
const UNTICKED = /^\W*(?:\[ ?\]|[☐✗✘❌])/u;

/** The number with which a line begins, and what stands around it: "Lot 2: ", "[x] 033 " */
const RISING =
  /^((?:\[[^\]]?\]|[^\p{L}\d[])*(?:\p{Lu}\p{Ll}+ #?)?)(\d{1,3})([.):]? )(?=.*\p{L}{2})(.*)$/u;
/** So many counts hardly rise by chance. */
const MOST_BY_CHANCE = 5;

/** With more cards that lack it, a sign before the others tells something of these. */
const MOST_UNMARKED = 0.2;

/** "Opt |||" and "Opt +++", with a stroke for each copy */
const STROKES = /^([^\d\n|+]*\p{L}[^\d\n|+]*) (\|+|\++) *$/gmu;
const FLAG = /\p{RI}{2}/u;

const NAMES = new NameListLineMatcher();

export interface TextList {
  lines: ImportLine[];
  /** The lines without a count in a list of counted cards: names, headings or remarks. */
  alternates: ParsedLine[];
}

/** A line before its zone is known: a card, a heading, or neither. */
interface WrittenLine {
  raw: string;
  match?: LineMatch;
  section?: Section;
  /** What a heading says of the copies below. */
  details?: CopyDetails;
  isAlternate?: boolean;
}

/** Where the cards of a line belong, by the headings above it. */
interface Place {
  zone: ImportZone;
  role?: ImportLine['role'];
  details?: CopyDetails;
  isWish: boolean;
}

/** Reads the lines of a text list and their zones, without looking any card up. */
export function readTextList(text: string): TextList {
  const plain = plainTextOf(text).split('\n');
  const isCounted = plain.filter((raw) => /^\W*\d/.test(raw)).length > plain.length / 2;
  const matcher = findMatcher(plain);
  const classified = matcher
    ? plain.map((raw, at) => readHeading(plain, at, isCounted) ?? classify(raw, matcher))
    : [];
  const written = withoutTitle(withoutPriceColumn(classified));
  const places = placesOf(written);
  const lines = written.map((line, number) =>
    toImportLine(line, number, places[number], written[number - 1]),
  );
  for (const line of placeLeaders(lines.filter(isParsedLine))) {
    Object.assign(line, { parsed: null, role: undefined, zone: undefined });
  }
  const alternates = lines
    .filter(isParsedLine)
    .filter(({ number }) => written[number]?.isAlternate);
  return { lines, alternates };
}

/** The text without tags and numbering, and with each count beside its card. */
function plainTextOf(text: string): string {
  const untagged = Strings.sanitizeQuotes(text)
    .replace(/[\u200b\u2060]/g, ' ')
    // Asian keyboards also write latin signs and blanks that are as wide as their own.
    .replace(/[\uff01-\uff5e\u3000]/g, (wide) => wide.normalize('NFKC'))
    .replace(TAG, '');
  return (
    withoutPlans(withoutNumbers(withDetailsBeside(withoutBullets(withoutColumns(untagged)))))
      .replace(STROKES, (_, card: string, strokes: string) => `${card} x${strokes.length}`)
      // Traders write "H:" and "W:". Alone, the latter may be a heading of white cards.
      .replace(
        /^([^\w\n]*)w(?=[^\w\n]*$)/im,
        /^[^\w\n]*h[^\w\n]*$/im.test(untagged) ? '$1wants' : '$&',
      )
      // Copied from a web page, a count may stand above its card.
      .replace(/^ *(\d{1,2})x? *\n(?= *\p{L})/gmu, '$1 ')
  );
}

/** Puts the main deck above the sideboard where they stand side by side: "4 Opt | 2 Duress". */
function withoutColumns(text: string): string {
  const rows = text.split('\n').map((line) => line.split(/\t+| \| /));
  const isPair = (cells: string[]) =>
    cells.length === 2 && cells.every((cell) => /^ *\d{1,3}x? +\p{L}/u.test(cell));
  if (rows.filter(isPair).length < 2) return text;
  return [0, 1].map((at) => rows.map((cells) => cells[at] ?? '').join('\n')).join('\n\n');
}

/** Leaves out "Deck" and "Name [Set] Price" above the first card. */
function withoutTitle(written: readonly WrittenLine[]): readonly WrittenLine[] {
  const firstCard = written.findIndex(({ match, isAlternate }) => match && !isAlternate);
  const isTitle = (raw: string) => /^deck\P{L}*$/u.test(comparable(raw)) || headsLines(raw);
  return written.filter(
    ({ raw, details }, at) => (firstCard >= 0 && at >= firstCard) || details || !isTitle(raw),
  );
}

function placesOf(written: readonly WrittenLine[]): Place[] {
  const namesSideboard = written.some(({ section }) => section?.zone === 'sb');
  const fullMainDeck = isCommanderDeck(written) ? COMMANDER_DECK : FULL_MAIN_DECK;
  // A deck with a commander has no sideboard.
  const zoneBehind = fullMainDeck === COMMANDER_DECK ? 'maybe' : 'sb';
  let place: Place = { zone: 'main', isWish: false };
  let mainCount = 0;
  return written.map(({ raw, match, section, details, isAlternate }, at) => {
    const above = written[at - 1];
    // A role ends with its cards, which all have a count or none: what follows may be a heading.
    if (above?.match && (!match || above.isAlternate !== isAlternate)) {
      place = { ...place, role: undefined };
    }
    if (section) {
      const { zone = place.zone, role } = section;
      place = {
        zone,
        role,
        details,
        isWish: section.zone ? section.trade === 'want' : place.isWish,
      };
    } else if (match && !isTwin(match, above?.match)) {
      const isMain = (readSection(match.zone)?.zone ?? place.zone) === 'main';
      if (isMain && !isAlternate) mainCount += Numbers.ensureInteger(match.quantity, 1);
    } else if (!/[\p{L}\d]/u.test(raw) && place.zone === 'main' && mainCount >= fullMainDeck) {
      if (!namesSideboard && isSideboard(written, at)) place = { ...place, zone: zoneBehind };
    }
    return place;
  });
}

function toImportLine(
  { raw, match, section }: WrittenLine,
  number: number,
  place: Place = { zone: 'main', isWish: false },
  above?: WrittenLine,
): ImportLine {
  const line: ImportLine = { number, text: [raw], parsed: null };
  if (!match || section) return line;
  if (isTwin(match, above?.match)) return { ...line, ignore: true };
  const named = readSection(match.zone);
  const role = named?.role ?? place.role;
  const zone = named?.zone ?? place.zone;
  const parsed = toParsed(
    {
      ...match,
      finish: match.finish ?? place.details?.finish,
      condition: match.condition ?? place.details?.condition,
      language: match.language ?? place.details?.language ?? FLAG.exec(raw)?.[0],
    },
    zone,
  );
  return {
    ...line,
    parsed,
    zone,
    detailed: Object.keys(parsed.details).length > 1,
    ...(role && { role }),
    ...((place.isWish || UNTICKED.test(raw)) && { isWish: true }),
  };
}

/**
 * Numbers that rise from line to line count no copies: "1. Sol Ring", "Lot 2: 4x Opt". If they do so
 * in leaps, as in a checklist, they are the cards' own.
 */
function withoutNumbers(text: string): string {
  const lines = text.split('\n');
  const numbered = lines.map((line) => RISING.exec(line)).filter((found) => found !== null);
  const numbers = numbered.map((found) => Number(found[2]));
  const fall = numbers.findIndex((number, at) => number <= (numbers[at - 1] ?? -1));
  // Below a numbered list may stand its lands.
  const rising = numbered.slice(0, fall < 0 ? undefined : fall);
  const isPlace = rising.every((_, at) => numbers[at] === (numbers[0] ?? 0) + at);
  const isMarked =
    isPlace &&
    rising.every(([, before = '', , behind = '']) => /[\p{L}#.):]/u.test(before + behind));
  if (rising.length < (isMarked ? 2 : MOST_BY_CHANCE)) return text;
  if (!isPlace && fall >= 0) return text;
  const places = new Set(rising.map(({ input }) => input));
  const plain = lines.map((line) =>
    places.has(line) ? line.replace(RISING, isPlace ? '$4' : '$11 $4 <$2>') : line,
  );
  return plain.join('\n');
}

/** A star before nearly every count or name is a bullet, while one before some may mark foils. */
function withoutBullets(text: string): string {
  const bullet = /^ *[*★☆](?: +|(?=\d))/gm;
  const starred = text.match(bullet) ?? [];
  const isCounted = /^ *[*★☆] *\d/m.test(text);
  const others = text.match(isCounted ? /^ *\d/gm : /^ *[\p{L}\d]/gmu) ?? [];
  return starred.length * MOST_UNMARKED > others.length ? text.replace(bullet, '') : text;
}

/** Scanners write a card's set and number below its name. */
function withDetailsBeside(text: string): string {
  const lines = text.split('\n');
  const isName = (line = '') => /\p{L}/u.test(line) && !/[\d#]/.test(line);
  const isBelow = (line: string, at: number) =>
    /^[^\d#]/.test(line) && /#\d/.test(line) && isName(lines[at - 1]);
  const below = lines.filter(isBelow);
  if (below.length < 2 || below.length < lines.length / 3) return text;
  return lines
    .map((line, at) => (isBelow(line, at) ? ` · ${line}` : `\n${line}`))
    .join('')
    .slice(1);
}

/** "+2 Duress" and "-2 Opt" say what to change against a deck, and bring no copies. */
function withoutPlans(text: string): string {
  const hasPlans = /^ *\+\d/m.test(text) && /^ *[-–−]\d/m.test(text);
  return hasPlans ? text.replace(/^ *(?=[-–−+]\d)/gm, '// ') : text;
}

/** "Opt 12", "Fog 45": such numbers behind the names are prices, if most are larger than a playset. */
function withoutPriceColumn(written: readonly WrittenLine[]): readonly WrittenLine[] {
  const isNumbered = ({ raw, match }: WrittenLine) =>
    /[\s:]\d+\s*$/.test(raw) &&
    raw.trimEnd().endsWith(match?.quantity ?? '-') &&
    !BASIC_LAND.test(comparable(match?.name));
  const numbered = written.filter(isNumbered);
  const large = numbered.filter(({ match }) => Number(match?.quantity) > PLAYSET);
  if (large.length <= numbered.length / 2) return written;
  return written.map((line) =>
    isNumbered(line)
      ? {
          ...line,
          raw: line.raw.replace(/[\s:–-]+\d+\s*$/, ''),
          match: { ...line.match, quantity: '1' },
        }
      : line,
  );
}

/** What begins a block of cards with counts: "Foils:", "NM, German" or "Sidlek: 15 karet". */
function readHeading(
  lines: readonly string[],
  at: number,
  isCounted: boolean,
): WrittenLine | undefined {
  const { [at]: raw = '', [at - 1]: above = '', [at + 1]: below = '' } = lines;
  if (above.trim() || !/^\W*\d/.test(below)) return undefined;
  if (isCounted && COUNTING_HEADING.test(raw)) return { raw, section: readSection(raw) };
  const { details, isWhole } = readCopyDetails(raw);
  return isWhole && !/\d/.test(raw) ? { raw, section: {}, details } : undefined;
}

function classify(raw: string, matcher: LineMatcher): WrittenLine {
  if (COPIES_BELOW.test(raw)) return { raw };
  if (HEADING.test(raw)) return { raw, section: readSection(raw) ?? {} };
  const match = matcher.parseLine(raw);
  const named = match && readSection(match.name);
  // "Mountain x20 - have" has a name before its count.
  const isNamed = /\p{L}{2}/u.test(match?.zone ?? '') && !readSection(match?.zone);
  const counted = named?.trade && isNamed ? undefined : named;
  if (match)
    return counted ? { raw, section: { ...counted, ...readSection(match.zone) } } : { raw, match };
  const name = NAMES.parseLine(raw);
  const section = readSection(raw);
  const isCard = name && (!section || readSection(name.zone)?.role);
  return isCard ? { raw, match: name, isAlternate: true } : { raw, section };
}

/** Some programs write each card twice, by its keys and as a plain line for others to read. */
function isTwin(match: LineMatch, above: LineMatch | undefined): boolean {
  const isPlain = !!above?.multiverseId && !match.multiverseId;
  return isPlain && nameKey(above.name ?? '') === nameKey(match.name ?? '');
}

function isCommanderDeck(written: readonly WrittenLine[]): boolean {
  const cards = written.filter(({ isAlternate }) => !isAlternate);
  const copies = Arrays.sum(cards.map(({ match }) => Numbers.ensureInteger(match?.quantity)));
  const leads = ({ section, match }: WrittenLine) =>
    (section ?? readSection(match?.zone))?.role === 'commander';
  return copies === COMMANDER_DECK || written.some(leads);
}

/** Whether the cards below a line, up to the next heading, are few enough for a sideboard. */
function isSideboard(written: readonly WrittenLine[], from: number): boolean {
  let copies = 0;
  for (let at = from; at < written.length && copies <= FULL_SIDEBOARD; at++) {
    const { match, section, isAlternate } = written[at] ?? {};
    if (section?.zone) break;
    if (!isAlternate) copies += Numbers.ensureInteger(match?.quantity);
  }
  return copies <= FULL_SIDEBOARD;
}

function toParsed(match: LineMatch, zone: ImportZone): ImportLineParsed {
  const multiverseId = Numbers.ensureInteger(match.multiverseId);
  return {
    quantity: Numbers.ensureInteger(match.quantity, 1),
    name: comparable(match.name),
    set_code: readSetCode(match.set_code),
    set_name: match.set_code ? '' : comparable(match.set_name),
    collector_number: readCollectorNumber(match.collector_number),
    multiverse_ids: multiverseId ? [multiverseId] : [],
    details: {
      finish: readFinish(match.finish) ?? 'nonfoil',
      ...(match.condition && { condition: readCondition(match.condition) }),
      ...(match.language && { language: readLanguage(match.language) }),
    },
    zone,
  };
}
