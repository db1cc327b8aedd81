import type { Modifiers, Term } from './parse-condition';

export type ValueTest = (value: string) => boolean;

const GAP = /^[^\p{L}\p{N}]+/u;

/** Whether the words follow each other from `start` on, with only punctuation between them. */
function standTogether(value: string, words: string[], start: number): boolean {
  let at = start;
  return words.every((word, index) => {
    const gapEnd = index ? at + (GAP.exec(value.slice(at))?.[0].length ?? 0) : at;
    const found = value.indexOf(word, index ? at + 1 : at);
    at = found + word.length;
    return found >= 0 && found <= gapEnd;
  });
}

function together(words: string[], anchored: boolean): ValueTest {
  const [first = ''] = words;
  return (value) => {
    for (let at = value.indexOf(first); at >= 0; at = value.indexOf(first, at + 1)) {
      if (anchored && at > 0) return false;
      if (standTogether(value, words, at)) return true;
    }
    return false;
  };
}

/** Whether the words occur in this order, with anything between them. */
export function inOrder(words: string[]): ValueTest {
  return (value) => {
    let at = 0;
    return words.every((word) => (at = value.indexOf(word, at) + 1) > 0);
  };
}

/** Whether each word begins a word of the value: "foil" is not found in "nonfoil". */
export function wordBeginnings(words: string[]): ValueTest {
  return (value) => words.every((word) => value.startsWith(word) || value.includes(` ${word}`));
}

/** Whether a value starts with any of the texts, at the cost of one look-up for each length. */
export function startsWithAny(beginnings: readonly string[]): ValueTest {
  const known = new Set(beginnings);
  const lengths = [...new Set(beginnings.map(({ length }) => length))].sort((a, b) => a - b);
  // Most values already fail on the letters that even the shortest text has.
  const stemOf = (text: string) => text.slice(0, lengths[0]);
  const stems = new Set(beginnings.map(stemOf));
  return (value) =>
    stems.has(stemOf(value)) && lengths.some((length) => known.has(value.slice(0, length)));
}

/** Matches a part of a text: a phrase as it stands, else the words together or in any order. */
export function matchText({ text, quoted }: Term, modifiers: Modifiers): ValueTest {
  const { fuzzy, only, phrase, anchored } = modifiers;
  const words = text.split(' ').filter(Boolean);
  if (quoted || phrase || words.length < 2) {
    return anchored ? (value) => value.startsWith(text) : (value) => value.includes(text);
  }
  // The application turns punctuation into blanks, so that "urza's" arrives as "urza s".
  if (only || !fuzzy) return together(words, anchored);
  return (value) =>
    (!anchored || value.startsWith(words[0] ?? '')) && words.every((word) => value.includes(word));
}
