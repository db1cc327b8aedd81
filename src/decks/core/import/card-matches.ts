import { type Card, type Finish, getSupportedFinish, QueryParser } from '#cards/core/pure';
import { getOwn, type Nil, Numbers } from '#util';
import type { ImportLine } from './import-result';
import { letterKey, NameIndex } from './name-index';

/** Fetched cards: by key, and as a list that is searched where the key finds none. */
export interface MatchSource {
  dictionary?: Readonly<Record<string, Card[]>>;
  population?: readonly Card[];
}

const { sanitizeValue } = new QueryParser();

export function getMtgoIDMatches(
  id: number | string | Nil,
  { dictionary, population = [] }: MatchSource,
): Card[] {
  const number = Numbers.ensureInteger(id);
  const listed = getOwn(dictionary, String(number));
  if (listed?.length) return listed;
  return population.filter((card) => card.mtgo_id === number || card.mtgo_foil_id === number);
}

/** The cards of this name, else those that have a face of this name. */
export function getNameMatches(
  name: string | Nil,
  { dictionary, population = [] }: MatchSource,
): Card[] {
  const text = sanitizeValue(name ?? '');
  if (!name || !text) return [];
  // Some names begin or end with a quote of their own.
  const listed = getOwn(dictionary, text) ?? getOwn(dictionary, name.trim());
  return listed?.length ? listed : new NameIndex(population).best(name);
}

/** Adds a sentence to the line's warning. */
export function addWarning(line: ImportLine, warning: string): void {
  line.warning = line.warning ? `${line.warning.replace(/\.?$/, '.')} ${warning}` : warning;
}

/** Warns of a line that got another printing than it asked for, if it asked for any. */
export function warnOfSubstitute(line: ImportLine, using: string, asksPrinting = true): void {
  line.isSubstitute = asksPrinting;
  line.warning = `Exact match not found. Using ${using}.`;
}

/** The first card that has the finish, else the first. */
export function preferFinish(cards: readonly Card[], finish: Finish): Card | undefined {
  return cards.find((card) => getSupportedFinish(card, { finish }) === finish) ?? cards[0];
}

const TREATMENTS = ['showcase', 'borderless', 'extendedart', 'fullart'];

export function isTreatment(text: string): boolean {
  return TREATMENTS.includes(letterKey(text));
}

/** Those of the looks that people name, such as "Extended Art", that the printing has. */
export function treatmentsOf({ border_color, full_art, frame_effects = [] }: Card): string[] {
  const looks = [border_color, full_art && 'fullart', ...frame_effects];
  return TREATMENTS.filter((treatment) => looks.includes(treatment));
}

/** The printings whose looks the texts name, else all. */
export function preferTreatment(cards: Card[], texts: readonly string[]): Card[] {
  const isNamed = (text: string) => /show|border|extended|full/i.test(text);
  if (cards.length < 2 || !texts.some(isNamed)) return cards;
  const letters = letterKey(texts.join(' '));
  const named = cards.filter((card) =>
    treatmentsOf(card).some((treatment) => letters.includes(treatment)),
  );
  return named.length ? named : cards;
}

/** Gives the line its card, and a finish that this printing has. */
export function setResult(line: ImportLine, card: Card): void {
  const { parsed } = line;
  const requested = parsed?.details.finish;
  const finish = getSupportedFinish(card, { finish: requested, default: 'nonfoil' });
  if (parsed && finish !== requested) {
    addWarning(
      line,
      `Printing does not exist for the requested finish: '${requested}'. Changed to '${finish}'`,
    );
    // Without a word about it, any finish will do.
    if (requested !== 'nonfoil')
      Object.assign(line, { isSubstitute: true, lacksFinish: requested });
    parsed.details.finish = finish;
  }
  line.card = { ...card, quantity: Numbers.ensureInteger(parsed?.quantity) };
}
