/** The parts of one line of a text list, as they were written. */
export interface LineMatch {
  zone?: string;
  quantity?: string;
  name?: string;
  set_code?: string;
  collector_number?: string;
  finish?: string;
  multiverseId?: string;
}

// Any file may be pasted, so no two neighbouring parts of a pattern may take the same characters.
const WORD = String.raw`[^\d\s()[\]{}#]+`;
const NAME = `${WORD}(?: +${WORD})*`;
const COUNT = String.raw`(?<zone>\D*)(?<quantity>\d+)(?:\s*[^\d\s](?=\s))?`;
// "146", "EMA-195" or "235s", but not the "f" of "146foil".
const NUMBER = String.raw`(?=[A-Z]{0,5}(?:-[A-Z]{0,5})?\d)[A-Z\d]{1,6}(?:-[A-Z\d]{1,6})?(?:[a-z](?![A-Za-z]))?`;
const PRINTING = String.raw`\s*[([]\s*(?<set_code>[A-Z\d]{3,})[)\]](?:\s+(?<collector_number>${NUMBER}|[A-Z\d]{1,4}))?`;
const FINISH = String.raw`(?<finish>\s+[EF]|etched|foil)`;

const DECKLIST_LINE = new RegExp(
  String.raw`^${COUNT}\s+(?<name>${NAME})(?:${PRINTING})?${FINISH}?`,
);
const LEADING_NAME = new RegExp(`^${NAME}`);
const KEYED_NAME = new RegExp(String.raw`^${WORD}(?:\s+${WORD})*`);

/** One grammar of text lists. */
export abstract class LineMatcher {
  abstract parseLine(line: string): LineMatch | undefined;

  /** The number of lines that fit. */
  handles(lines: readonly string[]): number {
    return lines.filter((line) => this.parseLine(line)).length;
  }
}

/** "///mvid:191089 qty:4 name:Lightning Bolt loc:Deck" */
export class KeyedLineMatcher extends LineMatcher {
  parseLine(line: string): LineMatch | undefined {
    const multiverseId = /\bmvid:(\d+)\b/i.exec(line)?.[1];
    if (!multiverseId) return undefined;
    const quantity = /\bqty:(\d+)\b/i.exec(line)?.[1];
    const zone = /loc:(\w+)/i.exec(line)?.[1];
    const [untilNextKey = ''] = /\bname:(.*)/i.exec(line)?.[1]?.split(/\b\w+:/, 1) ?? [];
    const name = KEYED_NAME.exec(untilNextKey)?.[0];
    return quantity && zone && name ? { multiverseId, quantity, zone, name } : undefined;
  }
}

/** "SB: 4x Lightning Bolt (M10) 146 F" */
export class DecklistLineMatcher extends LineMatcher {
  parseLine(line: string): LineMatch | undefined {
    const parts: LineMatch | undefined = DECKLIST_LINE.exec(line.trimStart())?.groups;
    if (!parts?.name) return undefined;
    return { ...parts, name: withFaceSeparators(parts.name), finish: parts.finish?.trim() };
  }
}

/** "sb: Lightning Bolt" */
export class NameListLineMatcher extends LineMatcher {
  parseLine(line: string): LineMatch | undefined {
    const text = line.trimStart();
    const zone = /^(?:sb|side):/.exec(text)?.[0];
    const name = LEADING_NAME.exec(text.slice(zone?.length).trimStart())?.[0];
    return name ? { zone, quantity: '1', name: withFaceSeparators(name) } : undefined;
  }
}

/** The grammar that reads the most lines, and among equals the strictest. */
export function findMatcher(lines: readonly string[]): LineMatcher | undefined {
  const matchers = [new KeyedLineMatcher(), new DecklistLineMatcher(), new NameListLineMatcher()];
  const counts = matchers.map((matcher) => matcher.handles(lines));
  const most = Math.max(...counts);
  return most ? matchers[counts.indexOf(most)] : undefined;
}

function withFaceSeparators(name: string): string {
  return name
    .split(/\/+/)
    .map((face) => face.trim())
    .join(' // ');
}
