import { catchError, firstValueFrom, type Observable, of } from 'rxjs';
import { type Card, QueryParser, type SearchOptions } from '#cards/core/pure';
import { Arrays, type Nil } from '#util';
import { comparable } from './import-texts';
import { IMPORT_LOOKUP_CHUNK } from './import-vocabulary';

export const NO_TOKENS_OR_ART = { '!layout': 'art_series,token' } as const;

/** Shorter texts are found in too many names to be worth a search. */
const MIN_NAME_LENGTH = 3;
/** The longest name worth looking up. No card's name comes near it. */
const MAX_NAME_LENGTH = 200;
const GROUP_LIMIT = 25 * IMPORT_LOOKUP_CHUNK;

export interface CardSearch {
  getAllCards(options: SearchOptions): Observable<Card[]>;
  getCardSingle(options: SearchOptions): Observable<{ doc?: Card | null }>;
}

export interface CardCache {
  /** The fields without which the cache would not take a card. */
  fields: readonly string[];
  put(cards: readonly Card[]): void;
}

export interface PopulationOptions {
  /** Texts are sent in quotes. */
  type?: 'number' | 'string';
  options?: SearchOptions;
}

/** The searches of an import. None fails, and nothing that a file holds can add a condition. */
export class CardLookup {
  private readonly parser = new QueryParser();

  constructor(
    private readonly search: CardSearch,
    readonly cache: CardCache,
  ) {}

  getOpts(options?: SearchOptions): SearchOptions {
    return { ...options, unique: true, ...NO_TOKENS_OR_ART, select: this.cache.fields };
  }

  /** The card whose name begins with the text, else one whose name contains it. */
  async getCard(name: string, options?: SearchOptions): Promise<{ doc: Card | null }> {
    const text = this.parser.sanitizeValue(name);
    if (text.length < MIN_NAME_LENGTH) return { doc: null };
    const conditions = this.getOpts(options);
    if (text.includes('"')) {
      const [doc = null] = await this.findTexts('name', [text], conditions);
      return { doc };
    }
    const single = async (key: string) => {
      const request = this.search.getCardSingle({ ...conditions, [key]: `"${text}"` });
      return (await firstOr(request, { doc: null })).doc;
    };
    return { doc: (await single('~:^name')) ?? (await single('~name')) ?? null };
  }

  /** Every printing that has one of the values under the key, asked for in groups. */
  async getPopulation(
    values: readonly (string | number | Nil)[],
    key: string,
    { type = 'number', options }: PopulationOptions = {},
    limit = GROUP_LIMIT,
  ): Promise<Card[]> {
    const conditions = { ...options, unique: false, limit, force: true };
    const found: Card[][] = [];
    for (const group of Arrays.chunk(values, IMPORT_LOOKUP_CHUNK)) {
      const texts = group.map((value) => String(value ?? ''));
      const codes = joinCodes(texts);
      if (type === 'string') found.push(await this.findTexts(key, texts, conditions));
      else if (codes) found.push(await this.find({ ...conditions, [key]: codes }));
    }
    return found.flat();
  }

  /** The cards that match any of the texts under the key. Without texts nothing is asked. */
  async findTexts(key: string, texts: readonly string[], options: SearchOptions): Promise<Card[]> {
    const usable = texts.filter((text) => text.trim() && text.length <= MAX_NAME_LENGTH);
    const plain = this.parser.joinTerms(usable.filter((text) => !text.includes('"')));
    const found = plain ? await this.find({ limit: GROUP_LIMIT, ...options, [key]: plain }) : [];
    if (key.replace(/^\W+/, '') !== 'name') return found;
    const quoted = usable.filter((text) => text.includes('"'));
    return [...found, ...(await this.findNamesWithQuotes(quoted, options))];
  }

  /** A term cannot hold a double quote, so a part of each name is searched, and the rest is checked here. */
  private async findNamesWithQuotes(names: string[], options: SearchOptions): Promise<Card[]> {
    const stretches = names.map(longestStretch).filter(({ length }) => length >= MIN_NAME_LENGTH);
    if (!stretches.length) return [];
    const whole = (name: string) => comparable(this.parser.sanitizeValue(name));
    const wanted = new Set(names.map(whole));
    const found = await this.find({
      ...options,
      '~:name': this.parser.joinTerms(stretches),
      // Other cards share the stretch, and must not use up a small limit.
      limit: Math.max(options.limit ?? 0, GROUP_LIMIT),
    });
    return found.filter(({ name }) =>
      [name, ...name.split(' // ')].some((face) => wanted.has(whole(face))),
    );
  }

  private find(options: SearchOptions): Promise<Card[]> {
    return firstOr(this.search.getAllCards(options), []);
  }
}

/** Distinct ids, codes or numbers as one value. What is none of these cannot match, and is left out. */
export function joinCodes(codes: readonly (string | number | Nil)[]): string {
  return [...new Set(codes)].filter((code) => /^\w[\w-]*$/.test(String(code ?? ''))).join(',');
}

function longestStretch(name: string): string {
  return name
    .split('"')
    .map((stretch) => stretch.trim())
    .reduce((longest, stretch) => (stretch.length > longest.length ? stretch : longest));
}

function firstOr<T>(request: Observable<T>, fallback: T): Promise<T> {
  return firstValueFrom(request.pipe(catchError(() => of(fallback))), { defaultValue: fallback });
}
