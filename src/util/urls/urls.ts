import { type Edited, editText, type MaybeText } from '../strings/maybe-text';

const SEPARATORS = /[^a-z0-9]+/gi;

export const Urls = {
  REGEX: SEPARATORS,

  /** A name as it stands in URLs and file names: "jace-the-mind-sculptor". */
  urlify<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, (name) => name.trim().toLowerCase().replace(SEPARATORS, '-'));
  },

  /** Joins with exactly one slash. It encodes nothing. */
  appendURI(base: MaybeText, path?: MaybeText): string {
    const start = base?.trim() ?? '';
    return path ? `${start.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}` : start;
  },
};
