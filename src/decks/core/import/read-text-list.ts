import { Numbers, Strings } from '#util';
import type { ImportLine, ImportLineParsed, ImportZone } from './import-result';
import { comparable, readFinish } from './import-texts';
import { findMatcher, type LineMatch } from './line-matchers';

/** After this many cards a blank line begins the sideboard, in a list that has no heading for it. */
const FULL_MAIN_DECK = 60;

export interface TextList {
  lines: ImportLine[];
  /** The lines that are neither cards nor headings. They may be names without a count. */
  alternates: string[];
}

/** Reads the lines of a text list and their zones, without looking any card up. */
export function readTextList(text: string): TextList {
  const written = Strings.sanitizeQuotes(text).split('\n');
  const matcher = findMatcher(written);
  const list: TextList = { lines: [], alternates: [] };
  if (!matcher) return list;

  const namesSideboard = /sideboard/i.test(text);
  let section: ImportZone = 'main';
  let mainCount = 0;
  let hasCards = false;
  let role: string | undefined;
  for (const raw of written) {
    const plain = comparable(raw);
    if (!hasCards && /^deck\P{L}*$/u.test(plain)) continue;
    const line: ImportLine = { number: list.lines.length, text: [raw], parsed: null };
    list.lines.push(line);

    const match = matcher.parseLine(raw);
    if (!match) role = /^\P{L}*(commander|companion)s?\P{L}*$/u.exec(plain)?.[1];
    if (match) {
      hasCards = true;
      if (role) line.role = role as ImportLine['role'];
      line.zone = readZone(match) ?? section;
      line.parsed = toParsed(match, line.zone);
      if (line.zone === 'main') mainCount += line.parsed.quantity;
    } else if (!plain) {
      if (section === 'main' && mainCount >= FULL_MAIN_DECK && !namesSideboard) section = 'sb';
    } else if (/\b(?:sb|sideboard)\b/.test(plain)) section = 'sb';
    else if (/\b(?:ideas|maybe|maybeboard)\b/.test(plain)) section = 'maybe';
    else list.alternates.push(plain);
  }
  placeCompanion(list.lines);
  return list;
}

/**
 * A companion is one of the sideboard's cards. Arena lists it there as well, and another copy would
 * be one too many. With more lines under it, "Companions" is a heading like "Creatures".
 */
function placeCompanion(lines: readonly ImportLine[]): void {
  const [companion, ...others] = lines.filter(({ role }) => role === 'companion');
  if (!companion?.parsed || others.length) return;
  const { name } = companion.parsed;
  const repeated = lines.find(({ zone, parsed }) => zone === 'sb' && parsed?.name === name);
  if (repeated && repeated !== companion) {
    repeated.role = 'companion';
    companion.parsed = null;
    delete companion.role;
    delete companion.zone;
  } else {
    companion.zone = companion.parsed.zone = 'sb';
  }
}

function readZone(match: LineMatch): ImportZone | undefined {
  const zone = comparable(match.zone);
  if (/ideas|maybe/.test(zone)) return 'maybe';
  return zone.includes('sb') || zone === 'side:' ? 'sb' : undefined;
}

function toParsed(match: LineMatch, zone: ImportZone): ImportLineParsed {
  const multiverseId = Numbers.ensureInteger(match.multiverseId);
  return {
    quantity: Numbers.ensureInteger(match.quantity, 1),
    name: comparable(match.name),
    set_code: comparable(match.set_code),
    collector_number: comparable(match.collector_number),
    multiverse_ids: multiverseId ? [multiverseId] : [],
    details: { finish: readFinish(match.finish) ?? 'nonfoil' },
    zone,
  };
}
