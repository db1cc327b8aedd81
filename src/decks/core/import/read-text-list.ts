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
  const companions: ImportLine[] = [];
  let section: ImportZone = 'main';
  let mainCount = 0;
  let hasCards = false;
  let heading: string | undefined;
  for (const raw of written) {
    const plain = comparable(raw);
    if (!hasCards && /^deck\P{L}*$/u.test(plain)) continue;
    const line: ImportLine = { number: list.lines.length, text: [raw], parsed: null };
    list.lines.push(line);

    const match = matcher.parseLine(raw);
    if (!match) heading = /^\P{L}*(commander|companion)s?\P{L}*$/u.exec(plain)?.[1];
    if (match) {
      hasCards = true;
      if (heading === 'commander') line.commander = true;
      if (heading === 'companion') companions.push(line);
      line.zone = readZone(match) ?? (heading === 'companion' ? 'sb' : section);
      line.parsed = toParsed(match, line.zone);
      if (line.zone === 'main') mainCount += line.parsed.quantity;
    } else if (!plain) {
      if (section === 'main' && mainCount >= FULL_MAIN_DECK && !namesSideboard) section = 'sb';
    } else if (/\b(?:sb|sideboard)\b/.test(plain)) section = 'sb';
    else if (/\b(?:ideas|maybe|maybeboard)\b/.test(plain)) section = 'maybe';
    else list.alternates.push(plain);
  }
  dropRepeated(companions, list.lines);
  return list;
}

/** Arena lists a companion twice: under its own heading, and in the sideboard, of which it is one. */
function dropRepeated(companions: ImportLine[], lines: readonly ImportLine[]): void {
  for (const line of companions) {
    const isRepeated = lines.some(
      ({ zone, parsed }) =>
        zone === 'sb' && parsed?.name === line.parsed?.name && parsed !== line.parsed,
    );
    if (!isRepeated) continue;
    line.parsed = null;
    delete line.zone;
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
