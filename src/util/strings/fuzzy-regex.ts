import { escapeRegExp } from './escaping';
import type { MaybeText } from './maybe-text';
import { splitQuoted } from './quoting';
import { MOD_ANCHOR, MOD_GROUPS, MOD_ONLY } from './search-modifiers';

const LINE_BREAK = /[\n\r\u2028\u2029]/g;

/** What may stand between two typed characters: apostrophes, and accents that are stored apart. */
const UNTYPED = "[\u0300-\u036f‘’']*";

/** The letters that people also type without their accents. */
const ACCENTED: Partial<Record<string, string>> = {
  a: 'àáâãäåāăą',
  c: 'çćč',
  d: 'ďđ',
  e: 'èéêëēėęě',
  g: 'ğ',
  i: 'ìíîïīįİı',
  l: 'ł',
  n: 'ñńň',
  o: 'òóôõöøōő',
  r: 'ř',
  s: 'śşš',
  t: 'ť',
  u: 'ùúûüūůű',
  y: 'ýÿ',
  z: 'źżž',
  е: 'ё',
};

/**
 * A pattern that finds all words and quoted phrases of a term in one line, whatever their case, and
 * accents and apostrophes that the term leaves out: "nazgul" finds "Nazgûl". It runs in linear time,
 * and its `test` keeps no position, so it can filter a list as it is.
 */
export function generateFuzzyRegex(term: MaybeText, ...modifiers: MaybeText[]): RegExp {
  const ordered = modifiers.includes(MOD_ONLY);
  const anchor = modifiers.includes(MOD_ANCHOR) ? '^' : '';
  const group = (part: string) => (modifiers.includes(MOD_GROUPS) ? `(${part})` : part);

  // The lower case of "İ" is an "i" with a dot of its own.
  const typed = term?.normalize().replaceAll('i\u0307', 'i');
  const phrases = splitQuoted(escapeRegExp(typed), { escapes: '' });
  const parts = ordered ? phrases.join(' ').trim().split(/\s+/) : phrases.length ? phrases : [''];
  const body = ordered
    ? parts.map(group).join('.*?')
    : parts.map((part) => `(?=.*${group(part)})`).join('');
  const [first = '', ...later] = ordered ? parts : [];
  return new LinearRegex(anchor + body, anchor ? 'im' : 'gi', anchor + first, later);
}

/**
 * Left to itself, the engine tries every placing of every word before it gives a line up, which
 * takes minutes on a long text. But when the earliest placing fails all later ones fail too, so
 * each line gets one attempt, and the whole pattern runs only where it can't backtrack.
 */
class LinearRegex extends RegExp {
  /** Copies that the language makes (`split`, `matchAll`) are ordinary patterns. */
  static override get [Symbol.species](): RegExpConstructor {
    return RegExp;
  }

  readonly #opening: RegExp;
  readonly #laterWords: RegExp[];
  readonly #whole: RegExp;

  constructor(source: string, flags: string, opening = '', laterWords: string[] = []) {
    super(source, flags);
    this.#opening = new RegExp(withUntyped(opening), 'gim');
    this.#laterWords = laterWords.map((word) => new RegExp(`.*?${withUntyped(word)}`, 'iy'));
    this.#whole = new RegExp(withUntyped(source), 'imy');
  }

  override test(text: string): boolean {
    return this.#find(String(text), 0) !== null;
  }

  override exec(text: string): RegExpExecArray | null {
    if (!this.global) return this.#find(String(text), 0);
    const match = this.#find(String(text), this.lastIndex);
    this.lastIndex = match ? match.index + match[0].length : 0;
    return match;
  }

  #find(text: string, from: number): RegExpExecArray | null {
    for (;;) {
      this.#opening.lastIndex = from;
      const opening = this.#opening.exec(text);
      if (!opening) return null;
      if (this.#wordsFollow(text, this.#opening.lastIndex)) {
        this.#whole.lastIndex = opening.index;
        const match = this.#whole.exec(text);
        if (match) return match;
      }
      LINE_BREAK.lastIndex = opening.index;
      if (!LINE_BREAK.test(text)) return null;
      from = LINE_BREAK.lastIndex;
    }
  }

  #wordsFollow(text: string, position: number): boolean {
    for (const word of this.#laterWords) {
      word.lastIndex = position;
      if (!word.test(text)) return false;
      position = word.lastIndex;
    }
    return true;
  }
}

/** Lets a pattern match what people don't type. */
function withUntyped(source: string): string {
  return source.replace(/['‘’]|(\p{L})(?=(\p{L}|\\-)?)/gu, (_, typed?: string, next?: string) => {
    if (!typed) return "['‘’]";
    // Capitals of "i" and "ı" in Turkish are "İ" and "I".
    const letter = typed.replace(/[İı]/, 'i');
    const accented = ACCENTED[letter.toLowerCase()];
    return (accented ? `[${letter}${accented}]` : letter) + (next ? UNTYPED : '');
  });
}
