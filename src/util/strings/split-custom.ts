/*
 * Reads a text character by character and collects its pieces in the `stash` of the current block.
 * An opening bracket starts a child block, and its closing one folds the child's text back into
 * the parent, so the root's stash ends up as the result. One mutable state object carries the
 * position and the block through the helpers, `keep` and the callback.
 */
import { QUOTES } from './quoting';

export interface SplitBlock {
  type: 'root' | 'bracket';
  nodes: SplitBlock[];
  /** The pieces read so far. */
  stash: string[];
  parent?: SplitBlock;
}

/** Where the reading stands, as `keep` and the callback see it. */
export interface SplitState {
  block: SplitBlock;
  index: number;
  input: string;
  separator: string;
  stack: SplitBlock[];
  value: string;
  bos(): boolean;
  eos(): boolean;
  prev(): string | undefined;
  next(): string | undefined;
}

export interface SplitOptions {
  /**
   * Compared with one character at a time, so a longer separator never splits.
   */
  separator?: string;
  quotes?: readonly string[] | boolean;
  /** Closing characters by opening character. */
  brackets?: Record<string, string> | boolean;
  /** Returning false leaves a piece of text out. */
  keep?: (value: string, state: SplitState) => unknown;
  /** Fails on a bracket that is never closed. */
  strict?: boolean;
}

/** Returning false keeps a separator as ordinary text. */
export type SplitCallback = (state: SplitState) => unknown;

const BRACKETS = { '[': ']', '(': ')', '{': '}', '<': '>' };

/** Splits a text at each separator that stands outside quotes and brackets. */
export function splitCustom(
  text: string,
  options: SplitOptions | SplitCallback = {},
  callback?: SplitCallback,
): string[] {
  if (typeof text !== 'string') throw new TypeError('expected a string');
  if (typeof options === 'function') return splitCustom(text, {}, options);

  const { separator = '.', keep = (value) => value !== '\\', strict } = options;
  const quotes = options.quotes === true ? [...QUOTES] : options.quotes || [];
  const brackets = options.brackets === true ? BRACKETS : options.brackets || {};
  const closers: string[] = Object.values(brackets);
  const state = initialState(text, separator);

  // `keep` sees the piece as `state.value`. A rejected piece becomes an empty text, so it vanishes
  // without starting a new piece.
  const kept = (value: string) => {
    state.value = value;
    return value && keep(value, state) !== false ? value : '';
  };
  const add = (value: string) => append(state.block, kept(value));

  for (; state.index < text.length; state.index++) {
    const character = (state.value = text.charAt(state.index));
    const quoteEnd = quotes.includes(character) ? findQuoteEnd(text, state.index) : -1;
    if (character === '\\') {
      const doubled = state.next() === '\\';
      // The default `keep` drops a single backslash but lets a doubled one through whole, so
      // "a\.b" gives the one piece "a.b".
      add(doubled ? '\\\\' : '\\');
      // Skips the escaped character, which therefore can't act as a separator, quote or bracket.
      state.index++;
      if (!doubled) add(text.charAt(state.index));
    } else if (quoteEnd >= 0) {
      add(character);
      add(text.slice(state.index + 1, quoteEnd));
      // Jumps to the closing quote, so nothing between the quotes is examined. A quote that is
      // never closed has no end and is read as ordinary text.
      state.index = quoteEnd;
      add(character);
    } else if (Object.hasOwn(brackets, character)) {
      openBlock(state, kept(character));
    } else if (closers.includes(character) && state.block.parent) {
      add(character);
      // `closeBlock` runs before `add` and makes the parent current, so the bracketed text lands
      // in the parent's last piece.
      add(closeBlock(state).join(''));
    } else if (character === separator && !state.block.parent && callback?.(state) !== false) {
      // The separator itself is dropped, and the new empty piece takes the text that follows:
      // "a..b" gives "a", "" and "b".
      state.block.stash.push('');
    } else {
      add(character);
    }
  }

  while (state.block.parent) {
    if (strict) {
      throw new SyntaxError(`Unmatched: "${state.block.stash[0]}", at column ${text.length - 1}`);
    }
    // Unclosed blocks are undone from the innermost outwards, and their periods split after all:
    // "a.(b.c" gives "a", "(b" and "c".
    const unclosed = closeBlock(state).join('.');
    const { stash } = state.block;
    stash.push(...`${stash.pop()}${unclosed}`.split('.'));
  }
  return state.block.stash;
}

function initialState(input: string, separator: string): SplitState {
  // The stash starts with an empty piece because `append` needs a last one to extend; an empty
  // text thus gives one empty piece.
  const block: SplitBlock = { type: 'root', nodes: [], stash: [''] };
  const state: SplitState = {
    block,
    index: 0,
    input,
    separator,
    stack: [block],
    value: '',
    // These read `state.index` at the time of the call, so they follow the loop.
    bos: () => state.index === 0,
    eos: () => state.index >= input.length,
    prev: () => input[state.index - 1],
    next: () => input[state.index + 1],
  };
  return state;
}

function append({ stash }: SplitBlock, text: string): void {
  stash[stash.length - 1] += text;
}

function openBlock(state: SplitState, first: string): void {
  const block: SplitBlock = { type: 'bracket', nodes: [], stash: [first], parent: state.block };
  state.block.nodes.push(block);
  state.stack.push(block);
  state.block = block;
}

function closeBlock(state: SplitState): string[] {
  const { stash, parent } = state.block;
  state.stack.pop();
  // The root has no parent and stays current.
  state.block = parent ?? state.block;
  return stash;
}

function findQuoteEnd(text: string, opening: number): number {
  let at = opening;
  // Passes over quotes that stand directly behind a backslash, and ends at -1 if no other is
  // found.
  do at = text.indexOf(text.charAt(opening), at + 1);
  while (at >= 0 && text[at - 1] === '\\');
  return at;
}
