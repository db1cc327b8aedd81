import { type Finish, LANGUAGE_NAMES } from '#cards/core/pure';
import { Booleans, type Nil } from '#util';
import { VALUES_DETAILS } from './import-vocabulary';

/** What a text must contain, the surest first: "Double Rainbow Foil", "f-etch", but not "no foil". */
const FINISHES: readonly (readonly [words: RegExp, finish?: Finish])[] = [
  [/\b(?:no|non|not)\b/],
  [/\betch|^e$/, 'etched'],
  [
    /(?<![\p{L}\d])f(?:oil\p{L}{0,2})?(?![\p{L}\d])|^(?:foli|premium$|holo|brillante?s?$|фойл|фольг|フォイル|포일|闪|閃)/u,
    'foil',
  ],
  [/^n(?:onfoil)?$/, 'nonfoil'],
];
/** What else the copies without a finish are called. */
const NO_FINISH = /^(?:no[nt]?\b|normal|regul|standard)/;

/**
 * Our conditions by their letters, since files write "Near Mint", "near_mint" or "NearMint", and
 * by the trade's short forms. "Good" lies between "Excellent" and "Light Played".
 */
const CONDITIONS = new Map([
  ...VALUES_DETAILS.VALUES_DETAILS_CONDITION.map((name): [string, string] => [
    lettersOf(name),
    comparable(name),
  ]),
  ['m', 'mint'],
  ['nm', 'near mint'],
  ['nm/m', 'near mint'],
  ['ex', 'slightly played'],
  ['excellent', 'slightly played'],
  ['sp', 'slightly played'],
  ['lp', 'slightly played'],
  ['lightplayed', 'slightly played'],
  ['lightlyplayed', 'slightly played'],
  ['good', 'slightly played'],
  ['gd', 'slightly played'],
  ['mp', 'moderately played'],
  ['played', 'moderately played'],
  ['pl', 'moderately played'],
  ['hp', 'heavily played'],
  ['d', 'damaged'],
  ['poor', 'damaged'],
  ['po', 'damaged'],
  ['dmg', 'damaged'],
]);

/** What looks like a code, and the code that is meant. */
const SET_CODES = new Map([
  ['list', 'plst'],
  ['alpha', 'lea'],
  ['beta', 'leb'],
]);
/** How old core sets are called, and how the catalogue may write a set's name. */
const ORDINALS = new Map([
  ['4th', 'fourth'],
  ['5th', 'fifth'],
  ['6th', 'sixth'],
  ['7th', 'seventh'],
  ['8th', 'eighth'],
  ['9th', 'ninth'],
  ['10th', 'tenth'],
]);
const SET_NAMES = ['*', '* edition', 'limited edition *', 'classic * edition', 'core set *'];

/** Our language codes, by code, by name and by what other programs write. */
const LANGUAGE_CODES = new Map([
  ...Object.entries(LANGUAGE_NAMES).flatMap(([code, name]): [string, string][] => [
    [code, code],
    [wordsOf(name), code],
  ]),
  ['ja', 'jp'],
  ['kr', 'ko'],
  ['cs', 'zhs'],
  ['ct', 'zht'],
  ['zh cn', 'zhs'],
  ['zh tw', 'zht'],
  ['simplified chinese', 'zhs'],
  ['traditional chinese', 'zht'],
  ['eng', 'en'],
  ['ger', 'de'],
  ['deu', 'de'],
  ['fra', 'fr'],
  ['ita', 'it'],
  ['esp', 'es'],
  // As shops in Brazil write it
  ['br', 'pt'],
  // "Version française", and the original
  ['vf', 'fr'],
  ['vo', 'en'],
]);

/** The signs and short names of currencies, as traders write them. */
const CURRENCIES =
  'eur euro euros usd gbp chf cad aud brl pln czk huf sek nok dkk try tl kr kč zł zl ft lei лв руб грн 円 元 원 tix';
export const MONEY = String.raw`(?:R\$|\p{Sc}|${CURRENCIES.split(' ')
  .flatMap((name) => [name, name.toUpperCase(), name[0]!.toUpperCase() + name.slice(1)])
  .join('|')})`;
export const AMOUNT = String.raw`(?<![\dx×])\d+(?:[.,']\d{2,3})*(?:,-)?`;

/** The form in which names, codes and labels are compared. */
export function comparable(text: string | Nil): string {
  return text?.trim().toLowerCase() ?? '';
}

/** "zh_CN" gives "zh cn", and "Chinese (Simplified)" gives "chinese simplified". */
export function wordsOf(text: string | Nil): string {
  return comparable(text?.replace(/[\s_()-]+/g, ' '));
}

function lettersOf(text: string | Nil): string {
  return wordsOf(text).replaceAll(' ', '');
}

export function readFinish(text: string | Nil): Finish | undefined {
  const written = wordsOf(text);
  return FINISHES.find(([words]) => words.test(written))?.[1];
}

/** Whether the text says that copies have a finish, or that they have none. */
export function saysFinish(text: string | Nil): boolean {
  return !!readFinish(text) || NO_FINISH.test(wordsOf(text));
}

/** One of our conditions. Others write "Near Mint Foil", "Near Mint (NM)" or "Good (Lightly Played)". */
export function readCondition(text: string | Nil): string | undefined {
  return CONDITIONS.get(lettersOf(text?.replace(/(?<=\w) *\(.*/, '')).replace(/foil$/, ''));
}

export function readLanguage(text: string | Nil): string | undefined {
  const name = wordsOf(text);
  if (!name) return undefined;
  return LANGUAGE_CODES.get(name) ?? foreignLanguageNames().get(name) ?? languageOfFlag(name);
}

const FIRST_FLAG_LETTER = 0x1f1e6;

/** "🇩🇪" stands for German. */
function languageOfFlag(flag: string): string | undefined {
  if (!/^\p{RI}{2}$/u.test(flag)) return undefined;
  const region = flag.replace(/\p{RI}/gu, (letter) =>
    String.fromCharCode((letter.codePointAt(0) ?? 0) - FIRST_FLAG_LETTER + 'A'.charCodeAt(0)),
  );
  return LANGUAGE_CODES.get(new Intl.Locale(`und-${region}`).maximize().language);
}

let foreignNames: Map<string, string> | undefined;
/** Further languages in which owners may name those of their cards. */
const OTHER_LOCALES = [
  ...['nl', 'sv', 'da', 'nb', 'fi', 'pl', 'cs', 'sk', 'hu', 'ro', 'hr', 'sl', 'bg', 'uk', 'el'],
  ...['tr', 'lt', 'lv', 'et', 'ca', 'id', 'ms', 'vi', 'th', 'he', 'zh-TW'],
];

/** "deutsch", "inglés", "engels" and the like. */
function foreignLanguageNames(): Map<string, string> {
  const codes = ['en', 'es', 'fr', 'de', 'it', 'pt', 'ja', 'ko', 'ru', 'zh'];
  return (foreignNames ??= new Map(
    [...codes, ...OTHER_LOCALES].flatMap((locale) => {
      const names = new Intl.DisplayNames(locale, { type: 'language' });
      return codes.map((code) => [comparable(names.of(code)), LANGUAGE_CODES.get(code) ?? 'zhs']);
    }),
  ));
}

/** Marks, words, and what spreadsheets show for a ticked box. */
const YES = new Set([
  ...['1', 'x', '✓', '✔', '✅', '☑', '*', 'ja', 'oui', 'si', 'sí', 'sì', 'sim', 'tak', 'ano'],
  ...['kyllä', 'igen', 'да', 'так', 'evet', 'はい', '是'],
  ...['wahr', 'vrai', 'verdadero', 'verdadeiro', 'vero', 'waar', 'prawda', 'pravda', 'sant'],
  ...['sand', 'sann', 'tosi', 'igaz', 'истина', 'істина', 'doğru', 'adevărat'],
]);
const NO = new Set([
  ...['0', '-', '✗', '✘', '❌', '☐', 'nein', 'non', 'não', 'nee', 'nej', 'nie', 'ne'],
  ...['ei', 'nem', 'нет', 'ні', 'hayır', 'いいえ', '否'],
  ...['falsch', 'faux', 'falso', 'onwaar', 'fałsz', 'nepravda', 'falskt'],
  // In small letters "YANLIŞ" has a dot that the word lacks.
  ...['falsk', 'usann', 'epätosi', 'hamis', 'ложь', 'хибність', 'yanlış', 'yanliş', 'fals'],
]);

/** Whether a cell in a column like "Foil" marks its row. */
export function saysYes(cell: string | Nil): boolean {
  const text = markOf(cell);
  return !!text && (Booleans.isTrueProperty(text) || YES.has(text));
}

/** Whether a filled cell in such a column says that its row bears no mark. */
export function saysNo(cell: string | Nil): boolean {
  const text = markOf(cell);
  return !!text && (Booleans.isFalseProperty(text) || NO.has(text));
}

/** Whether the mark may be short for a yes or a no: in Finnish, "k" and "e" are. */
export function mayMean(mark: string | undefined, answer: 'yes' | 'no'): boolean {
  return !!mark && [...(answer === 'yes' ? YES : NO)].some((word) => word.startsWith(mark));
}

/** Without what asks for a sign to be drawn as a picture. */
function markOf(cell: string | Nil): string {
  return comparable(cell).replace('\ufe0f', '');
}

/** A set code by which the catalogue knows the set. */
export function readSetCode(text: string | Nil): string {
  const code = comparable(text);
  return SET_CODES.get(code) ?? code;
}

/** The names by which the catalogue may know a set: "6th Edition" is "Classic Sixth Edition". */
export function setNamesOf(text: string | Nil): string[] {
  const name = comparable(text);
  const short = name
    .replace(/^\d+th\b/, (number) => ORDINALS.get(number) ?? number)
    .replace(/^core (?=\d)| edition$/g, '');
  return short ? [name, ...SET_NAMES.map((form) => form.replace('*', () => short))] : [];
}

/** A text that a spreadsheet would take for a formula, or one that only looks marked as such. */
const FORMULA = /^['‘’]*[=+\-@\t\r]/;

/** Marks a text with an apostrophe where a spreadsheet would run it as a formula. */
export function maskFormula(text: string): string {
  return FORMULA.test(text) ? `'${text}` : text;
}

export function unmaskFormula(text: string): string {
  return text.startsWith("'") && FORMULA.test(text) ? text.slice(1) : text;
}

/** "#0146/249" gives "146", as the catalogue writes it. */
export function readCollectorNumber(text: string | Nil): string {
  return comparable(text).replace(/^#?0*(?=\d)|\/\d+$/g, '');
}

/**
 * Editors turn the quotes around cells and attributes into curly ones. Those that stand between
 * plain quotes are content, and would end it early if they were straightened too.
 */
export function straightenEnclosingQuotes(text: string): string {
  return text.replace(/"[^"]*"|[“”]/g, (found) => (found.length > 1 ? found : '"'));
}
