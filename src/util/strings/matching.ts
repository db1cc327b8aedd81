/*
 * Runs patterns over texts that may be missing and collects the matches. `getRegexExerpts` builds
 * on `execRegex`, cutting the surrounding text for each match and ending the scan through `stop`
 * once it has enough.
 */
import { Numbers } from '../numbers';
import type { MaybeText } from './maybe-text';
import type { ExerptOptions, RegexExerpt } from './regex-exerpt';

export function ensureRegexFlags(pattern: RegExp, ...flags: string[]): RegExp {
  // The `RegExp` constructor throws on a repeated flag, so the set reduces "gi" plus "g" to "gi".
  return new RegExp(pattern.source, [...new Set(pattern.flags + flags.join(''))].join(''));
}

export function replaceAll(
  text: MaybeText,
  pattern: RegExp,
  replacement: string,
): string | undefined {
  return text ? text.replace(ensureRegexFlags(pattern, 'g'), replacement) : undefined;
}

/** Every match of a global pattern, or the first of any other; the callback may end the scan. */
export function execRegex(
  pattern: RegExp | null | undefined,
  text: MaybeText,
  callback?: (match: RegExpExecArray, stop: () => void) => void,
): RegExpExecArray[] {
  const matches: RegExpExecArray[] = [];
  if (!pattern || !text) return matches;
  let goOn = pattern.global;
  let position = 0;
  do {
    // Set anew each time, since the callback may use the same pattern.
    pattern.lastIndex = position;
    const match = pattern.exec(text);
    // An empty match doesn't move `lastIndex`, so the next round finds the same index again;
    // without this check the loop would never end.
    if (!match || match.index === matches.at(-1)?.index) break;
    position = pattern.lastIndex;
    matches.push(match);
    // Stopping takes effect after the current match, which is already in the list.
    callback?.(match, () => (goOn = false));
  } while (goOn);
  // A global pattern would otherwise start its next `test` or `exec` in the middle of a text.
  pattern.lastIndex = 0;
  return matches;
}

export function getRegexExerpts<Location = string | undefined>(
  pattern: RegExp | null | undefined,
  text: MaybeText,
  { window, limit, location }: ExerptOptions<Location> = {},
): RegexExerpt<Location>[] {
  const exerpts: RegexExerpt<Location>[] = [];
  if (!(pattern instanceof RegExp) || !text) return exerpts;
  execRegex(pattern, text, ({ 0: exerpt, index }, stop) => {
    // Empty matches give no exerpt and don't count towards the limit.
    if (!exerpt) return;
    const reach = Numbers.ensureInteger(window, 8);
    const end = index + exerpt.length;
    // With a reach of 8, a match of 3 characters at index 10 gets characters 2 to 9 as prefix and
    // 13 to 20 as suffix.
    const prefix = text.slice(Math.max(0, index - reach), index);
    const suffix = text.slice(end, end + reach);
    exerpts.push({
      location: location as Location,
      exerpt,
      index,
      length: exerpt.length,
      prefix,
      prefixFull: text.slice(0, index),
      prefixTruncated: prefix !== '' && index > reach,
      suffix,
      suffixFull: text.slice(end),
      suffixTruncated: suffix !== '' && end + reach < text.length,
      value: text,
    });
    if (limit && exerpts.length >= limit) stop();
  });
  return exerpts;
}
