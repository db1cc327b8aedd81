import { QueryParser } from '#cards/core/pure';
import { Strings } from '#util';
import { CSV_FIELDS, type CsvColumns, type CsvField } from '../import-result';
import { readFinish } from '../import-texts';
import { readSection } from '../sections';
import {
  LABELS_DETAILS,
  LABELS_OPTIONAL,
  LABELS_REQUIRED,
  LABELS_ZONE,
} from '../import-vocabulary';
import type { CsvRow } from './csv-reader';

const { sanitizeValue } = new QueryParser();

/** "Conditions", "Collector #" and "isFoil" give "condition", "collector number" and "is foil". */
function labelOf(text: string): string {
  return Strings.sanitizeDiacritics(sanitizeValue(text), { form: 'NFD' })
    .replace(/(?<=[a-z])(?=[A-Z])/g, ' ')
    .toLowerCase()
    .replace(/ ?#/, ' number')
    .replace(/'/g, '')
    .replace(/[^\p{L}\d]+/gu, ' ')
    .replace(/(?<=[a-z]{3})s\b/g, '')
    .trim();
}

/**
 * The headings of each field, the surest first: "Owned" counts only where no column is headed
 * "Quantity". Where two fields share one, the column's cells decide.
 */
const HEADINGS: Record<CsvField, readonly string[]> = {
  quantity: headings(
    'reg qty, regular quantity, nonfoil quantity',
    LABELS_REQUIRED.LABELS_QUANTITY,
    'how many, have, own, got, in collection, stock, regular, normal, nonfoil, anzahl, menge, stück, stückzahl, quantité, qté, nb, nombre, exemplaires',
    'cantidad, quantità, quantidade, qtd, aantal, antal, antall, määrä, ilość, počet, darab, adet',
    'количество, кол во, кількість, 数量, 枚数, 數量, 수량',
    // "#", where it doesn't head collector numbers
    'number',
  ),
  name: headings(
    'simple name, english name',
    LABELS_REQUIRED.LABELS_NAME,
    'title, card title, product name, product title, product, item, item name, karte, kartenname, nom, carte, nom de la carte, nombre, carta, nome, naam',
  ),
  set_code: headings(
    'set code',
    LABELS_REQUIRED.LABELS_SET_CODE,
    'edition id, set abbreviation, exp, printing',
  ),
  set_name: headings(
    'set name, edition name, expansion name, exp name',
    LABELS_REQUIRED.LABELS_SET_NAME,
    'ausgabe, erweiterung, édition, edición, edição, edizione, espansione, extension',
  ),
  collector_number: headings(
    LABELS_OPTIONAL.LABELS_OPTIONAL_COLLECTOR_NO,
    'collector no, card no, nummer, numéro, número, numero',
  ),
  id: headings('scryfall id', LABELS_OPTIONAL.LABELS_OPTIONAL_ID),
  mtgo_id: headings(LABELS_OPTIONAL.LABELS_OPTIONAL_MTGO_ID),
  arena_id: headings(LABELS_OPTIONAL.LABELS_OPTIONAL_ARENA_ID),
  multiverse_ids: headings(LABELS_OPTIONAL.LABELS_OPTIONAL_MULTIVERSE_ID),
  tcgplayer_ids: headings(LABELS_OPTIONAL.LABELS_OPTIONAL_TCGPLAYER_ID),
  zone: headings(LABELS_ZONE, 'board, section, deck section, deck card type, category'),
  finish: headings(LABELS_DETAILS.LABELS_DETAILS_FINISH, 'printing'),
  foil: headings(LABELS_DETAILS.LABELS_DETAILS_FOIL, 'premium'),
  etched: headings(LABELS_DETAILS.LABELS_DETAILS_ETCHED),
  added: headings(
    LABELS_DETAILS.LABELS_DETAILS_ACQUIRED_DATE,
    'date acquired, date bought, date purchased, date added, added, added on, added at, acquired, date, datum',
    "kaufdatum, gekauft am, date d'achat, fecha de compra, data d'acquisto, data de compra",
  ),
  priceAcquired: headings(
    LABELS_DETAILS.LABELS_DETAILS_ACQUIRED_PRICE,
    'price bought, price paid, buy price, paid, acquired',
    "kaufpreis, einkaufspreis, prix d'achat, precio de compra, prezzo d'acquisto, preço de compra",
  ),
  priceSale: headings(LABELS_DETAILS.LABELS_DETAILS_SALE_PRICE),
  currency: headings('purchase price currency, purchase currency, price currency, currency'),
  language: headings(
    LABELS_DETAILS.LABELS_DETAILS_LANGUAGE,
    'sprache, langue, idioma, lingua, taal',
  ),
  alteration: headings(LABELS_DETAILS.LABELS_DETAILS_ALTERATION),
  condition: headings(
    LABELS_DETAILS.LABELS_DETAILS_CONDITION,
    'card condition, cond, variant, zustand, état, estado, condizione, staat',
  ),
  notes: headings(LABELS_DETAILS.LABELS_DETAILS_NOTES, 'comment, remark'),
  signing: headings(LABELS_DETAILS.LABELS_DETAILS_SIGNING),
  tags: headings(LABELS_DETAILS.LABELS_DETAILS_TAGS),
};

/** "Qty Owned", "Total Quantity" or "Foil Count", but not "Tradelist Count" */
const COUNTS =
  /^(?!.*\b(want|wish|trade|need|sell|sale|add|color|deck))(?=.*\b(qty|quantity|copie|count|owned)\b)/;

/** "Foil", "Etched Foil", "Foil Qty", "Owned (foil)" */
const FINISH_COUNTS =
  /^(?!non)(?=.*\b(foil|etched)\b)(foil|etched|qty|quantity|count|copie|owned|special| )+$/;

const REGULAR = /^(reg|regular|normal|nonfoil|non foil)\b/;

const MOST_USUAL_COPIES = 4;
/** Headings of small numbers that count no copies, or not those that one has. */
const OTHER_NUMBERS =
  /\b(cmc|mana|mv|cost|power|toughness|pow|tou|loyalty|rank|rating|score|tier|level|year|page|slot|box|row|pick|color|price|want|wanted|wish|wishlist|need|needed|trade|sell|sale|deck)\b/;

const PRICE = /[$€£]|\d[.,](?!00)\d\d$/;
const AMOUNT = /^\D?\d{1,6}([.,]\d+)?\D?$/;
const DATE = /\d[-/.]\d+[-/.]\d/;

/** What the cells under a heading must be like, where it might head something else. */
const SUITS: Partial<Record<CsvField, (cells: string[], label?: string) => boolean>> = {
  quantity: (cells, label) =>
    cells.some((cell) => /\d/.test(cell)) &&
    !cells.some((cell) => PRICE.test(cell)) &&
    (label !== 'number' || areSmallCounts(cells)),
  name: (cells) => !cells.length || cells.some(Boolean),
  set_code: (cells) => !cells.some((cell) => /^(normal|regular)$/i.test(cell) || readFinish(cell)),
  added: (cells) => !cells.some((cell) => AMOUNT.test(cell)),
  priceAcquired: (cells) => !cells.some((cell) => DATE.test(cell)),
};

/** Whether the numbers can be copies: collector numbers are larger, and rows are numbered from 1. */
export function areSmallCounts(cells: readonly string[]): boolean {
  const counts = cells.filter(Boolean).map(Number);
  const isUsual = counts.filter((count) => count <= MOST_USUAL_COPIES).length > counts.length / 2;
  const areRowNumbers = counts.length > 1 && counts.every((count, index) => count === index + 1);
  return (
    isUsual && !areRowNumbers && counts.every((count) => Number.isInteger(count) && count < 100)
  );
}

function headings(...lists: (string | readonly string[])[]): string[] {
  return lists.flatMap((list) => (typeof list === 'string' ? list.split(', ') : list)).map(labelOf);
}

/** The columns whose headings say what they hold. */
export function readHeadings(header: CsvRow, rows: readonly CsvRow[]): CsvColumns {
  const columns = Object.fromEntries(CSV_FIELDS.map((field) => [field, -1])) as CsvColumns;
  const labels = header.map(labelOf);
  for (const field of CSV_FIELDS) {
    const suits = (index: number) =>
      !Object.values(columns).includes(index) &&
      (SUITS[field]?.(
        rows.map((row) => row[index] ?? ''),
        labels[index],
      ) ??
        true);
    const headed = (test: (label: string) => boolean) =>
      labels.flatMap((label, index) => (test(label) ? index : []));
    const candidates = HEADINGS[field].flatMap((heading) => headed((label) => label === heading));
    if (field === 'quantity')
      candidates.push(...headed((label) => COUNTS.test(label) && !FINISH_COUNTS.test(label)));
    columns[field] = candidates.find(suits) ?? -1;
  }
  return columns;
}

/**
 * The columns that count copies: of all, of each finish or of each zone. One that is headed "Foil"
 * or "Sideboard" may also only say yes or no.
 */
export function findCounts(
  header: CsvRow,
  rows: readonly CsvRow[],
  { quantity }: CsvColumns,
): number[] {
  const labels = header.map(labelOf);
  const headed = (test: (label: string) => boolean) =>
    labels.flatMap((label, index) => (test(label) ? index : []));
  const areCounts = (columns: number[]) =>
    columns.some((index) => rows.some((row) => Number(row[index]) > 1));
  // Beside them, the quantity is their total.
  const zones = headed((label) => !!readSection(label)?.zone);
  if ((zones.length > 1 || quantity < 0) && areCounts(zones)) return zones;
  const finishes = headed((label) => FINISH_COUNTS.test(label));
  const counted = REGULAR.test(labels[quantity] ?? '') || areCounts(finishes) ? finishes : [];
  return [quantity, ...counted].filter((index) => index >= 0);
}

/**
 * A column that may count copies under a heading that we don't know, in a table that has no other
 * column for them.
 */
export function findDoubtfulCounts(
  header: CsvRow,
  rows: readonly CsvRow[],
  columns: CsvColumns,
): number {
  if (columns.quantity >= 0) return -1;
  return header.findIndex((text, index) => {
    const cells = rows.map((row) => row[index] ?? '');
    const isKnown = Object.values(columns).includes(index) || OTHER_NUMBERS.test(labelOf(text));
    return !isKnown && cells.some((cell) => Number(cell) > 1) && areSmallCounts(cells);
  });
}

/** Whether one of the cells is a heading of names, as only a header has. */
export function labelsName(row: CsvRow): boolean {
  return row.some((cell) => HEADINGS.name.includes(labelOf(cell)));
}
