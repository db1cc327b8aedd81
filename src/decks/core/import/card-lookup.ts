import { defer, firstValueFrom, type Observable, retry, throwError, timer } from 'rxjs';
import { type Card, QueryParser, type SearchOptions } from '#cards/core/pure';
import { Arrays, type Nil } from '#util';
import { ImportLookupError } from './import-lookup-error';
import { comparable } from './import-texts';
import { IMPORT_LOOKUP_CHUNK } from './import-vocabulary';
import { faceNamesOf, letterKey, nameKey } from './name-index';
import { searchSideBySide } from './search-side-by-side';

export const NO_TOKENS_OR_ART = { '!layout': 'art_series,token' } as const;

/** Shorter texts are found in too many names to be worth a search. */
const MIN_NAME_LENGTH = 3;
/** The longest name worth looking up. No card's name comes near it. */
const MAX_NAME_LENGTH = 200;
const GROUP_LIMIT = 25 * IMPORT_LOOKUP_CHUNK;
const RETRIES = 2;
const RETRY_DELAY_MS = 300;

export interface CardSearch {
  /** Fails when a request does. */
  find(options: SearchOptions): Observable<Card[]>;
  /** Whether the back end has refused the search itself, so that repeating it is of no use. */
  isRefusal(error: unknown): boolean;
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

/**
 * The searches of an import. Nothing that a file holds can add a condition. A request that keeps
 * failing rejects with `ImportLookupError`: it must not pass for a card that doesn't exist.
 */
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
    const single = async (key: string) =>
      (await this.findTexts(key, [text], { ...conditions, limit: 1 }))[0];
    const doc = (await this.findSpelled(text, conditions))[0] ?? (await single('~:^name'));
    return { doc: doc ?? (await single('~name')) ?? null };
  }

  /** The cards whose names have the same letters: "Blue Suns Zenith" is "Blue Sun's Zenith". */
  async findSpelled(text: string, options = this.getOpts()): Promise<Card[]> {
    const words = nameKey(text).split(/[^\p{L}\d]+/u);
    const stems = words.map((word) => word.replace(/s$/, '')).filter(({ length }) => length > 2);
    if (!stems.length) return [];
    const found = await this.findAny('~name', [stems.join(' ')], ([all = '']) => all, {
      ...options,
      limit: IMPORT_LOOKUP_CHUNK,
    });
    return found.filter(({ name }) =>
      [name, ...name.split(' // ')].some((face) => letterKey(face) === letterKey(text)),
    );
  }

  /** Texts as the terms of one condition. */
  quote(texts: readonly (string | number | Nil)[]): string {
    return this.parser.joinTerms([...new Set(texts.filter((text) => !/"/.test(String(text))))]);
  }

  /** Every printing that has one of the values under the key, asked for in groups. */
  async getPopulation(
    values: readonly (string | number | Nil)[],
    key: string,
    { type = 'number', options }: PopulationOptions = {},
    limit = GROUP_LIMIT,
  ): Promise<Card[]> {
    const conditions = { ...options, unique: false, limit, force: true };
    return searchSideBySide(Arrays.chunk(values, IMPORT_LOOKUP_CHUNK), (group) => {
      const texts = group.map((value) => String(value ?? ''));
      return type === 'string'
        ? this.findTexts(key, texts, conditions)
        : this.findAny(key, texts, joinCodes, conditions);
    });
  }

  /** The cards that match any of the texts under the key. Without texts nothing is asked. */
  async findTexts(key: string, texts: readonly string[], options: SearchOptions): Promise<Card[]> {
    const usable = texts.filter((text) => text.trim() && text.length <= MAX_NAME_LENGTH);
    const isName = key.replace(/^\W+/, '') === 'name';
    const plain = usable.filter((text) => !text.includes('"'));
    const join = (some: string[]) =>
      this.parser.joinTerms(isName ? some.flatMap(spellingsOf) : some);
    const found = await this.findAny(key, plain, join, { limit: GROUP_LIMIT, ...options });
    if (!isName) return found;
    const quoted = usable.filter((text) => text.includes('"'));
    return [...found, ...(await this.findNamesWithQuotes(quoted, options))];
  }

  /** A term cannot hold a double quote, so a part of each name is searched, and the rest is checked here. */
  private async findNamesWithQuotes(names: string[], options: SearchOptions): Promise<Card[]> {
    const stretches = names.map(longestStretch).filter(({ length }) => length >= MIN_NAME_LENGTH);
    if (!stretches.length) return [];
    const whole = (name: string) => comparable(this.parser.sanitizeValue(name));
    const wanted = new Set(names.map(whole));
    const found = await this.findAny('~:name', stretches, (some) => this.parser.joinTerms(some), {
      ...options,
      // Other cards share the stretch, and must not use up a small limit.
      limit: Math.max(options.limit ?? 0, GROUP_LIMIT),
    });
    return found.filter(({ name }) =>
      [name, ...name.split(' // ')].some((face) => wanted.has(whole(face))),
    );
  }

  /** A group that is refused is asked again in halves, and a single refused value is no match. */
  private async findAny(
    key: string,
    values: string[],
    join: (values: string[]) => string,
    options: SearchOptions,
  ): Promise<Card[]> {
    const joined = join(values);
    if (!joined) return [];
    try {
      return await this.request({ ...options, [key]: joined });
    } catch (error) {
      if (!this.search.isRefusal(error)) throw new ImportLookupError(error);
    }
    if (values.length < 2) return [];
    const middle = Math.ceil(values.length / 2);
    return [
      ...(await this.findAny(key, values.slice(0, middle), join, options)),
      ...(await this.findAny(key, values.slice(middle), join, options)),
    ];
  }

  /** A long list takes hundreds of requests, and should not be lost to a single bad one. */
  private request(options: SearchOptions): Promise<Card[]> {
    const delay = (error: unknown, attempt: number) =>
      this.search.isRefusal(error) ? throwError(() => error) : timer(attempt * RETRY_DELAY_MS);
    return firstValueFrom(
      defer(() => this.search.find(options)).pipe(retry({ count: RETRIES, delay })),
    );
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

/** How the catalogue may write a name with slashes: "Dusk // Dawn", "Choco/Mog", "SP//dr". */
function spellingsOf(name: string): string[] {
  const faces = faceNamesOf(name).filter(Boolean);
  const spellings = [' // ', '/', '//'].map((separator) => faces.join(separator));
  return [...new Set([name, ...spellings])].filter(Boolean);
}
