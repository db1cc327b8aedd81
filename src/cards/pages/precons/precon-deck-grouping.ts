import { COLOR_COMBINATION_CODES } from '#cards/core/pure';
import type { Deck } from '#decks/core/pure';
import { CachedDateTransform, type DateLike, Dates, md5, Objects, Threads } from '#util';

type DeckTest = (deck: Deck) => boolean;

/** Which decks belong to a group, and what it is called. */
export interface DeckGroupConfig {
  title?: string;
  description?: string;
  includes?: DeckTest;
  excludes?: DeckTest;
  sort?: (decks: Deck[]) => Deck[];
}

export interface DeckGroup {
  /** The same for the same title and members. */
  id: string;
  length: number;
  title: string;
  description?: string;
  decks: Deck[];
  quantity: number;
}

export interface DayOptions {
  /** The path of the deck's date; "created" by default. */
  prop?: string;
  titleFn?: (date: Date) => string;
  /** The days, in the order of their groups. */
  dates?: readonly Date[];
  /** Maps a date to the day that it counts as. */
  transform?: (date: Date | undefined) => Date | undefined;
  catchAllTitle?: string;
}

export interface ValueOptions {
  getFormatFn?: (deck: Deck) => string | undefined;
  /** The values, in the order of their groups. */
  formats?: readonly (string | undefined)[];
  catchAllTitle?: string;
}

export interface ColorOptions {
  /** The deck's tag that names a colour combination. */
  getTribeFn?: (deck: Deck) => string | undefined;
}

export function isColorTag(tag: string): boolean {
  return Object.hasOwn(COLOR_COMBINATION_CODES, tag);
}

function getGroup(decks: readonly Deck[], config: DeckGroupConfig): DeckGroup {
  const { includes, excludes, sort, description } = config;
  const found = decks.filter((deck) => (!includes || includes(deck)) && !excludes?.(deck));
  const members = sort ? sort(found) : found;
  const title = config.title || 'Unknown';
  const id = `${title}_${md5(members.map((deck) => deck.id).join(','))}`;
  return {
    id,
    length: members.length,
    title,
    description,
    decks: members,
    quantity: members.length,
  };
}

function groupDecks(decks: readonly Deck[], configs: DeckGroupConfig | DeckGroupConfig[]) {
  return [configs].flat().map((config) => getGroup(decks, config));
}

/** Gives way to the page after every `yeildEvery` groups. */
async function groupDecksAsync(
  decks: readonly Deck[],
  configs: readonly DeckGroupConfig[],
  { yeildEvery = 0 } = {},
): Promise<DeckGroup[]> {
  const groups: DeckGroup[] = [];
  for (const config of configs) {
    const count = groups.push(getGroup(decks, config));
    if (yeildEvery > 0 && count % yeildEvery === 0) await Threads.yield();
  }
  return groups;
}

function createConfig({ title, sort, includes, excludes }: DeckGroupConfig = {}) {
  return { title, sort, includes: includes ?? (() => true), excludes: excludes ?? (() => false) };
}

function getGroupsBy(
  mode: string,
  base: DeckGroupConfig,
  options: { format?: ValueOptions; colors?: ColorOptions; date?: DayOptions },
): DeckGroupConfig[] {
  if (mode === 'name') return getGroupsByName(base);
  if (mode === 'colors') return getGroupsByColors(base, options.colors);
  if (mode === 'date' && options.date) return getGroupsByDate(base, options.date);
  return getGroupsByFormat(base, options.format ?? {});
}

function getGroupsByName(base: DeckGroupConfig): DeckGroupConfig[] {
  return [{ title: 'A - Z', ...base, includes: () => true, excludes: undefined }];
}

function getGroupsByDate(base: DeckGroupConfig, options: DayOptions): DeckGroupConfig[] {
  const { prop = 'created', titleFn = dayTitle, transform, catchAllTitle = 'Unknown' } = options;
  const dates = options.dates?.filter(Dates.isValidDate) ?? [];
  const days = new CachedDateTransform({
    transform: (date) => Dates.getDateString(transform ? transform(date) : date),
  });
  // Every deck is tested against every day, so each side is reduced to a text once.
  const dayOf = oncePerDeck((deck) => {
    const value = Objects.get<DateLike>(deck, prop);
    return value ? days.transform(value) : '';
  });
  const listed = new Set(dates.map((date) => Dates.getDateString(date)));
  return [
    ...dates.map((date) => {
      const day = days.transform(date);
      return { ...base, title: titleFn(date), includes: (deck: Deck) => dayOf(deck) === day };
    }),
    catchAll(base, catchAllTitle, (deck) => !listed.has(dayOf(deck))),
  ];
}

function getGroupsByFormat(base: DeckGroupConfig, options: ValueOptions): DeckGroupConfig[] {
  const { formats = [], catchAllTitle = 'Other' } = options;
  const valueOf = oncePerDeck(options.getFormatFn ?? ((deck) => deck.format));
  const listed = new Set(formats);
  return [
    ...formats.map((format) => ({
      ...base,
      title: format?.trim().toLowerCase() || 'Other',
      includes: (deck: Deck) => valueOf(deck) === format,
    })),
    catchAll(base, catchAllTitle, (deck) => !listed.has(valueOf(deck))),
  ];
}

/** Several names share their colours, so one deck can stand in several of these groups. */
function getGroupsByColors(base: DeckGroupConfig, options: ColorOptions = {}): DeckGroupConfig[] {
  const sorted = (letters: Iterable<string>) => [...letters].sort().join('');
  const tribeOf = oncePerDeck((deck) => options.getTribeFn?.(deck));
  const colorsOf = oncePerDeck((deck) => sorted(deck.details?.colors ?? []) || 'C');
  const groups = Object.entries(COLOR_COMBINATION_CODES).map(([title, code]) => {
    const colors = sorted(code.toUpperCase());
    return createConfig({
      title,
      includes: (deck) => tribeOf(deck) === title || colorsOf(deck) === colors,
    });
  });
  const other = createConfig({ title: 'Other', excludes: (deck) => !!deck.tags?.some(isColorTag) });
  return [...groups, other].map((group) => ({
    ...base,
    title: base.title ? `${base.title} ${group.title}` : group.title,
    includes: (deck) => group.includes(deck) || !!base.includes?.(deck),
    excludes: (deck) => group.excludes(deck) || !!base.excludes?.(deck),
  }));
}

function catchAll(base: DeckGroupConfig, title: string, includes: DeckTest): DeckGroupConfig {
  return { ...base, title, includes, excludes: undefined };
}

/** The universal-time day, as in "Tue Mar 05 2024". */
function dayTitle(date: Date): string {
  const [weekday, day, month, year] = date.toUTCString().split(/,? /);
  return Dates.isValidDate(date) ? `${weekday} ${month} ${day} ${year}` : 'Unknown Date';
}

function oncePerDeck<T>(read: (deck: Deck) => T): (deck: Deck) => T {
  const known = new Map<Deck, { value: T }>();
  return (deck) => {
    let found = known.get(deck);
    if (!found) known.set(deck, (found = { value: read(deck) }));
    return found.value;
  };
}

/** Splits decks into titled groups: all in one, or by a value, by colours or by day. */
export const PreconDeckGrouping = {
  getGroup,
  groupDecks,
  groupDecksAsync,
  createConfig,
  getGroupsBy,
  getGroupsByName,
  getGroupsByDate,
  getGroupsByFormat,
  getGroupsByColors,
} as const;
