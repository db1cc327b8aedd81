/*
 * Escapes text for patterns, markup and script literals, and reverses the last two. Each
 * replacement is one pass over the text with a table lookup, so its own output is not escaped or
 * decoded again. The reverse functions throw on a sequence that their table lacks.
 */
import { type Edited, editText, type MaybeText } from './maybe-text';

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  "'": '&apos;',
  '"': '&quot;',
  '<': '&lt;',
  '>': '&gt;',
};

const ENTITY_MEANINGS: Record<string, string> = {
  '&#13;&#10;': '\n',
  '&#10;': '\n',
  '&#13;': '\n',
  '&#9;': '\t',
  '&gt;': '>',
  '&#62;': '>',
  '&lt;': '<',
  '&#60;': '<',
  '&quot;': '"',
  '&#34;': '"',
  '&apos;': "'",
  '&#39;': "'",
  '&amp;': '&',
};

const SCRIPT_ESCAPES: Record<string, string> = {
  '\\': '\\\\',
  '\t': '\\t',
  '\n': '\\n',
  '\u00A0': '\\u00A0',
  '&': '\\x26',
  "'": '\\x27',
  '"': '\\x22',
  '<': '\\x3C',
  '>': '\\x3E',
};

/**
 * The hyphen is escaped too, so the result also fits inside a character class. Outside one, `\-`
 * is a syntax error under the `u` flag.
 */
export function escapeRegExp<T extends MaybeText>(text: T): Edited<T> {
  return editText(text, (raw) => raw.replace(/[-[\]/{}()*+?.\\^$|]/g, '\\$&'));
}

/** Makes a value safe inside markup, between tags as well as in a quoted attribute. */
export function escapeAttribute(text: unknown, { preserveCR = false } = {}): string {
  // Line breaks come second, or the "&" of `&#13;` would itself be escaped. A "\r\n" pair counts
  // as one break.
  return String(text || '')
    .replace(/[&'"<>]/g, (character) => ENTITIES[character] ?? character)
    .replace(/\r\n?|\n/g, preserveCR ? '&#13;' : '\n');
}

export function unescapeAttribute<T extends MaybeText>(text: T): Edited<T> {
  // The pair `&#13;&#10;` is tried first and gives one line break, not two. A bare "&" matches as
  // well, and throws.
  return editText(text, (escaped) =>
    escaped.replace(/\r\n?/g, '\n').replace(/&#13;&#10;|&(?:#?\w+;)?/g, (entity) => {
      const meaning = ENTITY_MEANINGS[entity];
      if (!meaning) throw new Error('unsafe entity found in the attribute literal content');
      return meaning;
    }),
  );
}

export function escapeJavaScript(text: unknown): string {
  return String(text).replace(/[\\\t\n\u00A0&'"<>]/g, (found) => SCRIPT_ESCAPES[found] ?? found);
}

export function unescapeJavaScript<T extends MaybeText>(text: T): Edited<T> {
  return editText(text, (escaped) =>
    escaped.replace(/\\(?:x3[CE]|x2[267]|u00A0|[^])?/g, (sequence) => {
      // Searches the table backwards, from escape to character: `\x26` gives "&", while `\x41` is
      // matched only as `\x`, which no entry has, and throws.
      const meaning = Object.keys(SCRIPT_ESCAPES).find((key) => SCRIPT_ESCAPES[key] === sequence);
      if (meaning) return meaning;
      throw new Error(
        `Unsafe or unsupported escape found in the literal string content: [${sequence}]`,
      );
    }),
  );
}
