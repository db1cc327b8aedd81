import { type Card, getSupportedFinish, QueryParser } from '#cards/core/pure';
import { Arrays, getOwn, type Nil, Numbers } from '#util';
import type { ImportLine } from './import-result';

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
  if (listed?.length) return listed;
  // Whole faces only: "Startle" is another card than "Startled Awake // Persistent Nightmare".
  const faces = (names: string) => ` // ${names} // `;
  return population.filter((card) => hasFaces(card) && faces(card.name).includes(faces(text)));
}

/** For `getNameMatches`, with no more to search through than it can find. */
export function indexByName(cards: readonly Card[]): MatchSource {
  return {
    dictionary: Arrays.toDictionaryTable(cards, 'name'),
    population: cards.filter(hasFaces),
  };
}

/** Gives the line its card, and a finish that this printing has. */
export function setResult(line: ImportLine, card: Card): void {
  const { parsed } = line;
  const requested = parsed?.details.finish;
  const finish = getSupportedFinish(card, { finish: requested, default: 'nonfoil' });
  if (parsed && finish !== requested) {
    line.warning = `Printing does not exist for the requested finish: '${requested}'. Changed to '${finish}'`;
    parsed.details.finish = finish;
  }
  line.card = { ...card, quantity: Numbers.ensureInteger(parsed?.quantity) };
}

function hasFaces({ name }: Card): boolean {
  return name.includes('//');
}
