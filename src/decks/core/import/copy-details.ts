import { readCondition, readFinish, readLanguage } from './import-texts';

/** What a line says of copies, as it was written. */
export interface CopyDetails {
  finish?: string;
  condition?: string;
  language?: string;
}

const WORDS = /near mint|\p{L}+ played|non-?foil|\p{L}+/giu;
const FILLERS = /^(?:and|cards?|copies)$/i;
/** A short word is an abbreviation only in capitals, and may not be one even then. */
const CONDITION = /^(?:[A-Z]{2}|\p{L}+ \p{L}+)$/u;

/** What a text without cards says of copies: "Foils", "German cards" or "Everything NM, English". */
export function readCopyDetails(text: string): { details: CopyDetails; isWhole: boolean } {
  const words = (text.match(WORDS) ?? []).filter((word) => !FILLERS.test(word));
  const condition = words.find((word) => CONDITION.test(word) && readCondition(word));
  const language = words.find((word) => word.length > 3 && readLanguage(word));
  const finish = words.find((word) => word.length > 3 && readFinish(word));
  const known = Object.entries({ finish, condition, language }).filter(([, word]) => word);
  return {
    details: Object.fromEntries(known),
    isWhole: known.length > 0 && known.length === words.length,
  };
}
