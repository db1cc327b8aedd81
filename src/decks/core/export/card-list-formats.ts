/*
 * Turns entries into CSV, a checklist or plain lines, without loading anything. The two priced
 * formats take finish and price from `finishAndPriceOf` and further columns from
 * `customColumnsOf`; each writer then hands its lines to `toLines`, which ends every line, the
 * last included, with a line break. The column order of the CSV is fixed by the header, the cells
 * of a row and `DETAIL_COLUMNS` together, so a change to one of them needs the others.
 */
import {
  type CardDetails,
  type CardLike,
  type Finish,
  getSupportedFinish,
  type PriceResult,
} from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import { maskFormula } from '../import/import-texts';

export interface ExportColumn {
  key: string;
  value?: string | number | boolean | Nil;
}

export interface ExportOptions<Entry extends CardLike = CardLike> {
  /** The finish to prefer for an entry that has none of its own. */
  defaultFinish?: Finish;
  getPriceFn?: (entry: Entry, options: { variation?: Finish }) => PriceResult;
  formatPriceFn?: (price: PriceResult) => string;
  /** Further columns: asked with null for their keys, and with each entry for its values. */
  getCustomColumnsFn?: (entry: Entry | null) => readonly ExportColumn[] | Nil;
}

export type PricedExportOptions<Entry extends CardLike> = ExportOptions<Entry> &
  Required<Pick<ExportOptions<Entry>, 'getPriceFn' | 'formatPriceFn'>>;

type Value = ExportColumn['value'] | Date;

const CSV_HEADER = 'QUANTITY,"NAME",SETCODE,"SETNAME","COLLECTOR NUMBER",FINISH,PRICE,RARITY,ID';
/**
 * Splitting at commas works because no label holds one.
 */
const CSV_LABELS = CSV_HEADER.replaceAll('"', '').split(',');

/** By headings that the import knows. */
const DETAIL_COLUMNS: Record<string, (details: CardDetails) => string> = {
  'ACQUIRED DATE': ({ added }) => cell(added),
  'ACQUIRED PRICE': ({ priceAcquired }) => dollars(priceAcquired),
  LANG: ({ language }) => freeText(language),
  'PRICE SALE': ({ priceSale }) => dollars(priceSale),
  SIGNING: ({ signing }) => freeText(signing),
  ALTERATION: ({ alteration }) => freeText(alteration),
  CONDITION: ({ condition }) => cell(condition),
  // The mask goes on before the quotes, so that it lands inside the cell: a note `=1+1` is written
  // as `"'=1+1"`.
  NOTES: ({ notes }) => (notes ? quoted(maskFormula(notes)) : ''),
  // The tags are masked once as a joined text, not one by one: `-a` and `+b` give `"'-a,+b"`.
  TAGS: ({ tags }) => (tags?.length ? quoted(maskFormula(tags.join(','))) : ''),
};

export function escapeQuotes(text: string | Nil): string {
  return text?.replaceAll('"', '""') ?? '';
}

/** Whether a table's header is ours. Our older files have no signs beside their dollars. */
export function isOwnHeader(cells: readonly string[]): boolean {
  // Only the first nine cells count, so a file with fewer or further columns behind them is still
  // known. Case and order must match.
  return CSV_LABELS.every((label, index) => cells[index] === label);
}

export function writeCardsAsCSV<Entry extends CardLike>(
  entries: readonly Entry[],
  options: PricedExportOptions<Entry>,
): string {
  const custom = customColumnsOf(options);
  const rows = entries.map((entry) => {
    const { finish, price } = finishAndPriceOf(entry, options);
    const cells = [
      cell(entry.quantity),
      quoted(entry.name),
      cell(entry.set_code),
      quoted(entry.set_name),
      ...[entry.collector_number, finish, price, entry.rarity, entry.id].map(cell),
      ...Object.values(DETAIL_COLUMNS).map((write) => write(entry.details ?? {})),
      ...custom.valuesOf(entry).map(cell),
    ];
    // Only the end of a row is cut, since an empty cell in the middle keeps its neighbours in
    // their columns. The loop stops at the set name at the latest, because `quoted` gives two
    // quote signs even for no text.
    while (cells.at(-1) === '') cells.pop();
    return cells.join(',');
  });
  const labels = [CSV_HEADER, ...Object.keys(DETAIL_COLUMNS), ...custom.labels];
  return toLines([labels.join(','), ...rows]);
}

export function writeCardsAsChecklist<Entry extends CardLike>(
  entries: readonly Entry[],
  options: PricedExportOptions<Entry>,
): string {
  const custom = customColumnsOf(options);
  const rows = entries.map((entry) => {
    const { finish, price } = finishAndPriceOf(entry, options);
    const set = `[${entry.set_code ?? ''}]`;
    const parts = [entry.quantity, quoted(entry.name), set, finish, '-', price];
    return [...parts, ...custom.valuesOf(entry)].join(' ');
  });
  return toLines([['Name [Set] Finish - Price', ...custom.labels].join(','), ...rows]);
}

/** Counts and names. Merged, there is one line for each card, whatever its printings. */
export function writeCardsAsText(entries: readonly CardLike[], mergeEntries = false): string {
  const listed = mergeEntries ? mergeByCard(entries) : entries;
  return toLines(listed.map(({ quantity, name }) => [quantity, name].join(' ')));
}

function mergeByCard(entries: readonly CardLike[]): CardLike[] {
  const merged = new Map<string | undefined, { name?: string; quantity: number }>();
  for (const { oracle_id, name, quantity } of entries) {
    // Starting at 0 lets the first entry be added like the others. A line keeps the name and the
    // place of the first entry with its `oracle_id`.
    const line = merged.get(oracle_id) ?? { name, quantity: 0 };
    line.quantity += Numbers.ensureFloat(quantity);
    merged.set(oracle_id, line);
  }
  return [...merged.values()];
}

function finishAndPriceOf<Entry extends CardLike>(
  entry: Entry,
  { defaultFinish, getPriceFn, formatPriceFn }: PricedExportOptions<Entry>,
) {
  // `||` also passes over an empty finish. A null from `getSupportedFinish` becomes undefined, as
  // `variation` allows no null.
  const finish =
    entry.details?.finish || (getSupportedFinish(entry, { default: defaultFinish }) ?? undefined);
  return { finish, price: formatPriceFn(getPriceFn(entry, { variation: finish })) };
}

function customColumnsOf<Entry extends CardLike>({ getCustomColumnsFn }: ExportOptions<Entry>) {
  const labels = (getCustomColumnsFn?.(null) ?? []).map(({ key }) => quoted(key.toUpperCase()));
  // Values are matched to labels by position, not by key, so the function must give the same
  // columns in the same order for null and for every entry. Without labels it isn't asked for
  // values.
  const valuesOf = (entry: Entry) =>
    labels.length ? (getCustomColumnsFn?.(entry) ?? []).map(({ value }) => value) : [];
  return { labels, valuesOf };
}

function quoted(text: string | Nil): string {
  return `"${escapeQuotes(text)}"`;
}

/** Bare, unless it would run into the next cell or row. The import takes curly quotes for quotes. */
function cell(value: Value): string {
  const text = (value instanceof Date ? value.toJSON() : value?.toString()) ?? '';
  // Double quotes inside are doubled by `quoted`, so `5" tall` becomes `"5"" tall"`.
  return /[,"“”\r\n]/.test(text) ? quoted(text) : text;
}

/** With all digits, so that the import gives back the very amount. */
function dollars(amount: number | Nil): string {
  // Only null and undefined leave the cell empty; 0 is an amount and gives `$0`.
  return amount == null ? '' : `$${amount}`;
}

function freeText(text: string | Nil): string {
  // The mask comes first, so that `cell` decides about quotes on the text as it will be written.
  return cell(text && maskFormula(text));
}

function toLines(lines: string[]): string {
  return lines.map((line) => `${line}\n`).join('');
}
