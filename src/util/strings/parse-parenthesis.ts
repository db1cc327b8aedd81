/*
 * Walks the text once, filling `list` while `enclosing` stacks the lists around it: "a (b c) d"
 * gives ["a", ["b", "c"], "d"].
 */
import type { MaybeText } from './maybe-text';
import { isEscaped } from './quoting';

export type NestedTokens = (string | NestedTokens)[];

/** Reads the words of a text into lists that nest as its parentheses do. */
export function parseParenthesis(text: MaybeText, { escapes = '\\' } = {}): NestedTokens {
  const root: NestedTokens = [];
  if (!text) return root;
  const enclosing: NestedTokens[] = [];
  let list = root;
  let start = 0;
  // Runs one step past the end, where the substitute space closes the last word.
  for (let index = 0; index <= text.length; index++) {
    const character = text[index] ?? ' ';
    const isParenthesis = '()'.includes(character) && !isEscaped(text, index, escapes);
    if (!isParenthesis && !/\s/.test(character)) continue;
    if (index > start) list.push(text.slice(start, index));
    start = index + 1;
    if (character === '(') {
      const nested: NestedTokens = [];
      list.push(nested);
      enclosing.push(list);
      list = nested;
    } else if (character === ')') {
      // A closing parenthesis without an opening one leaves the reading at the root.
      list = enclosing.pop() ?? root;
    }
  }
  return root;
}
