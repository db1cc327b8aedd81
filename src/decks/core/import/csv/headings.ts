import { QueryParser } from '#cards/core/pure';
import { type Nil, Strings, Uuids } from '#util';
import type { CsvField } from '../import-result';
import { readFinish, readLanguage } from '../import-texts';
import { readSection, type Section } from '../sections';
import { areSmallCounts, isNumber } from './count-cells';
import type { CsvRow } from './csv-reader';

const { sanitizeValue } = new QueryParser();

/** "setcode", "kaufpreis", "kartentyp" */
const COMPOUND =
  /(?<=\p{L}{2})(?=(?:name|code|kurzel|number|nummer|preis|price|datum|date)\b)|(?<=\b(?:karten|kaart|kort))(?=\p{L}{3})/gu;

/**
 * The words that headings are made of, by what they say. Those of four letters and more are
 * beginnings: "quant" is also "quantity" and "quantidade". A word can say several things.
 */
const WORDS = {
  copies: vocabulary(
    'quant qty qte qta qtd qtde copie copy copia count amount amt many pcs piece exempl ejempl esempl x',
    'anzahl anz menge stk stck stuck nb nbre nombre cantid cant unidad uds aantal antal maara kpl',
    'ilosc liczba sztuk szt pocet ks darab menny kolic adet количество кол кількість 数量 枚数 所持数 數量 수량',
  ),
  total: vocabulary('total'),
  own: vocabulary(
    'owned own have got collected stock hand collection vorhanden bestand besitz bezit poss',
    'habe hab tengo tenho ho ai heb har mam',
  ),
  regular: vocabulary('reg regular normal nonfoil nf'),
  foil: vocabulary(
    'foil f foli premium holo shiny brillan brilh фойл фольг フォイル 포일 闪卡 閃卡',
  ),
  etched: vocabulary('etch'),
  number: vocabulary('number num no nr n nº cn nummer numer'),
  card: vocabulary('card cart kart kaart kort'),
  name: vocabulary(
    'name nom nome nombre naam namn navn nazwa nazev nimi nev название カード名 title titel titre titul titol',
    'product item article artik simple english englis ingles anglais inglese engels',
  ),
  set: vocabulary(
    'set edit edic ediz expan extens exp version ausgabe erweiter espans',
    'colec collection collez uitgave serie sett kiadas сет издан',
  ),
  code: vocabulary('code codigo codice abbrev abbr sigl symbol kurzel abk short'),
  printing: vocabulary('printing'),
  collector: vocabulary('collect coll col sammler'),
  id: vocabulary('id scryf quivane'),
  mtgo: vocabulary('mtgo'),
  arena: vocabulary('arena'),
  multiverse: vocabulary('multiv mvid'),
  product: vocabulary('product'),
  zone: vocabulary('zone main maindeck sb side sideb board section categ'),
  finish: vocabulary('finish treat printing'),
  buy: vocabulary(
    'bought buy buying purch acqui paid spent got receiv kauf einkauf gekauft ek bezahlt gezahlt erworben',
    'achat achet paye compra compr pagad pagat pago acquist gekocht aankoop betaald zakup kopt købt inkop',
  ),
  cost: vocabulary('cost cout'),
  sell: vocabulary('sale sell sold asking verkauf vk vente venta vendit venda'),
  date: vocabulary('date datum data fecha added when'),
  price: vocabulary(
    'price amount value preis prei wert prix valeur preci valor prezz prec prijs pris cena',
  ),
  currency: vocabulary('currenc wahrung devise moneda valuta moeda'),
  language: vocabulary(
    'lang sprach idiom lingua taal jezyk jazyk sprak язык мова 语言 語言 言語 언어',
  ),
  alteration: vocabulary('alter'),
  condition: vocabulary('cond quali grad zustand etat estad stato staat erhalt conserv skick'),
  notes: vocabulary(
    'note nota notiz comment komment coment remar bemerk anmerk opmerk descri memo observa',
  ),
  signing: vocabulary('sign firmad firmat'),
  tags: vocabulary('tag label'),
  type: vocabulary('type typ kind art'),
  order: vocabulary('order'),
  want: vocabulary('want wish need missing fehl gesucht manqu recherch falta busco manca cerco'),
  trade: vocabulary('trad tausch echang scambi'),
  other: vocabulary(
    'proxy proxie cert certif add sell sale color colour rarit year cmc mana mv',
    'market markt trend avg average low high current aktuell',
    'power pow tough tou loyal rank rating score tier level page slot box folder binder ordner row pick deck release last modif oracle text',
  ),
};
export type Word = keyof typeof WORDS;

/**
 * What the heading of each field says, the surest first. It says nothing else of the known, and may
 * leave out what has a question mark: "Owned" counts only where no column is headed "Quantity".
 */
const HEADINGS: Record<CsvField, readonly string[]> = {
  quantity: [
    'regular copies',
    'copies card? own? total? order? number?',
    'own number? card? total?',
    'total',
    'regular',
    'number',
    'want copies? card?',
  ],
  name: ['name card?', 'card'],
  set_code: ['set code name?', 'set id', 'code', 'printing'],
  set_name: ['set name? card?'],
  collector_number: ['number card? set? collector?'],
  id: ['id'],
  mtgo_id: ['mtgo id? number?', 'id number'],
  arena_id: ['arena id? number?'],
  multiverse_ids: ['multiverse id?'],
  tcgplayer_ids: ['product id'],
  zone: ['zone'],
  finish: ['finish type?', 'foil type'],
  foil: ['foil regular?'],
  etched: ['etched'],
  added: ['buy date', 'date order?', 'buy'],
  priceAcquired: ['buy price date?', 'buy', 'cost buy? card? copies?', 'buy copies'],
  priceSale: ['sell price'],
  currency: ['currency buy? price?'],
  language: ['language card?'],
  alteration: ['alteration card?'],
  condition: ['condition card?'],
  notes: ['notes card?'],
  signing: ['signing card?'],
  tags: ['tags card?'],
};

/** Titles may stand above a table's header. */
const HEADER_ROWS = 10;
export const PRICE = /[$€£]|\d[.,](?!00)\d\d$/;
/** Also "Jan 5, 2023" */
export const DATE = /\d[-/.]\d+[-/.]\d|\p{L}{3}.*\b(?:19|20)\d\d\b/u;

/** What the filled cells under a heading must be like, where it might head something else. */
const SUITS: Partial<Record<CsvField, (cells: string[], column: Column) => boolean>> = {
  quantity: (cells, column) =>
    cells.some((cell) => /\d/.test(cell)) &&
    !cells.some((cell) => PRICE.test(cell) || DATE.test(cell)) &&
    (!fits(column, 'number') || areSmallCounts(cells)) &&
    // It may also mark the cards one lacks.
    (!fits(column, 'want card?') || cells.some((cell) => Number(cell) > 1)),
  set_code: (cells) =>
    cells.every((cell) => /^\w{2,6}$/.test(cell) && !/^\d+$/.test(cell) && !readFinish(cell)),
  set_name: (cells) => !cells.some((cell) => /^foil$/i.test(cell)),
  id: (cells) => cells.some((cell) => Uuids.isUUID(cell)),
  added: (cells) => cells.some((cell) => DATE.test(cell)),
  priceAcquired: (cells, column) =>
    // It may also be a mana cost, or count what was bought.
    cells.some((cell) => (fits(column, 'buy price? date?') ? /\d/ : PRICE).test(cell)) &&
    !cells.some((cell) => DATE.test(cell)),
};

/** A column of a table. */
export interface Column {
  index: number;
  /** What each known word of its heading says, and the number of the others. */
  words: Word[][];
  unknown: number;
  /** The section that it stands for, such as one headed "Sideboard" that says yes or no. */
  section?: Section;
  /** Those that are filled. */
  cells: string[];
}

function vocabulary(...lists: string[]): RegExp {
  const stems = lists.flatMap(plainWords);
  const words = stems.map((stem) => (stem.length < 4 ? `${stem}s?` : `${stem}\\p{L}{0,6}`));
  return new RegExp(`^(?:${words.join('|')})$`, 'u');
}

/** "Kaufpreis", "Collector #" and "isFoil" give "kauf preis", "collector number" and "is foil". */
function plainWords(text: string): string[] {
  const plain = Strings.sanitizeDiacritics(sanitizeValue(text), { form: 'NFD' })
    // "Foil (Y/N)"
    .replace(/\([^()/]*\/[^()]*\)/g, '')
    .replace(/(?<=[a-z])(?=[A-Z])/g, ' ')
    .toLowerCase()
    .replace(/^#(?= ?\p{L})/u, 'count ')
    .replace(/[#№]|\bn°/g, ' number ')
    .replace(/[✓✔☑]/g, ' owned ')
    .replace(/\b(?:number|no|nr)[. ]+of\b/, 'count')
    .replace(/\bnon[ -]foil/, 'nonfoil')
    .replace(/\bq\.(?=\p{L})/u, 'q')
    .replace(COMPOUND, ' ');
  return plain.match(/[\p{L}\d]+/gu) ?? [];
}

/** The columns of the rows, with what the header says of them. */
export function readColumns(header: readonly string[], rows: readonly CsvRow[]): Column[] {
  const length = rows.reduce((most, row) => Math.max(most, row.length), header.length);
  return Array.from({ length }, (_, index) => ({
    index,
    ...readHeading(header[index] ?? ''),
    cells: rows.flatMap((row) => row[index] || []),
  }));
}

function readHeading(text: string): Pick<Column, 'words' | 'unknown' | 'section'> {
  const written = plainWords(text);
  const meanings = written.map((word) =>
    (Object.keys(WORDS) as Word[]).filter((key) => WORDS[key].test(word)),
  );
  const words = meanings.filter(({ length }) => length);
  const uncounted = written.filter((word) => !WORDS.copies.test(word));
  const section = readSection(uncounted.join(' '));
  const unknown = written.length - words.length;
  return { words, unknown, ...(!section?.trade && { section }) };
}

function fits({ words }: Pick<Column, 'words'>, pattern: string): boolean {
  const parts = pattern.split(' ');
  const allowed = parts.map((part) => part.replace('?', ''));
  return (
    words.length > 0 &&
    words.every((word) => word.some((meaning) => allowed.includes(meaning))) &&
    parts.every((part) => part.endsWith('?') || words.some((word) => word.includes(part as Word)))
  );
}

export function headedAs(columns: readonly Column[], ...patterns: string[]): Column[] {
  return patterns.flatMap((pattern) => columns.filter((column) => fits(column, pattern)));
}

/** The columns whose headings say this field, the surest first, if their cells don't contradict. */
export function headedBy(columns: readonly Column[], field: CsvField): Column[] {
  return HEADINGS[field].flatMap((pattern) =>
    headedAs(columns, pattern)
      .filter((column) => !column.cells.length || (SUITS[field]?.(column.cells, column) ?? true))
      .sort((one, other) => one.unknown - other.unknown),
  );
}

/** Whether the cells head columns: one of them says that names stand below it, and none is a value. */
export function isHeaderRow(cells: readonly string[] | Nil): boolean {
  const texts = cells?.filter((cell) => !readLanguage(cell)) ?? [];
  const headings = readColumns(texts, []).filter(({ unknown }) => !unknown);
  return !texts.some(isNumber) && headedBy(headings, 'name').length > 0;
}

/** The index of the row that heads the columns; negative if none does. */
export function findHeader(rows: readonly CsvRow[]): number {
  return rows.slice(0, HEADER_ROWS).findIndex(isHeaderRow);
}

/** Whether a line like "Name [Set] Price" says what those below it hold. */
export function headsLines(text: string): boolean {
  const { words, unknown } = readHeading(text);
  return !unknown && words.some((word) => word.includes('name'));
}
