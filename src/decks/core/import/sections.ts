import { Strings } from '#util';
import type { ImportLine, ImportZone } from './import-result';
import { comparable } from './import-texts';

export interface Section {
  /** Absent where the text is a heading like "Creatures", which tells nothing of the zone. */
  zone?: ImportZone;
  role?: ImportLine['role'];
  /** Of cards to trade, whether one has them or looks for them. */
  trade?: 'have' | 'want';
}

/** "Basic Lands", "Instants and Sorceries", "Total Cards", "White" */
const CATEGORIES =
  /^(?:(?:white|blue|black|red|green|gold|(?:multi-?)?colou?r(?:ed|less)?|non-?|basic|other|and|total|lands?|non-?lands?|creatures?|spells?|planeswalkers?|instants?|sorc|sorcer(?:y|ies)|artifacts?|enchantments?|battles?|permanents?|tokens?|cards?)(?: |$))+$/;

/**
 * What a list's headings, the marks beside its cards and a table's zone column say, without accents
 * and in the languages of those who write card names in English.
 */
const SECTIONS: readonly (readonly [words: RegExp, section: Section])[] = [
  [
    /^((is )?commanders?|cmdr|command( zone)?|oathbreaker|signature spell|partner|generals?|[ck]ommand(ant|eur)(s|en?)?|comandant[ei]s?|командир)$/,
    { zone: 'main', role: 'commander' },
  ],
  [
    /^(companions?|gefahrt(e|in)|compagnon|compan[ei]r[oa]|compagno|companheiro|metgezel)$/,
    { zone: 'main', role: 'companion' },
  ],
  [
    /^((\w{1,3} ){0,2}side|sb|board|reserve(bank)?|reserva|riserva|banquillo|sidbrada|са[ий]д(борд)?)$|^(\w+ ){0,3}side ?bo?a?rd(ed)?\b/,
    { zone: 'sb' },
  ],
  [
    /^(considering|maybe(s|board)?|vielleicht|peut-etre|quizas?|tal ?vez|forse|misschien)\b|^(acquire(board)?|(\w+ )?ideas|ideen|idees?|ideias)$/,
    { zone: 'maybe' },
  ],
  [
    /^(wish ?list|wants?( list)?|wanted|looking for|needs?|needed|iso|((ich|je) )?(suche|cherche)|gesucht|busco|cerco|procuro)$/,
    { zone: 'maybe', trade: 'want' },
  ],
  [
    /^(h|(i )?haves?|ich habe|j'ai|tengo|tenho|(for|to) (trade|sale|sell)|trades|trade (list|binder)|(ich )?biete|ofrezco|offro|ofereco)$/,
    { zone: 'main', trade: 'have' },
  ],
  [
    /^(main|main ?board|((main|haupt) ?)?deck( ?list)?|(deck|mazo|mazzo|baralho) ?(principale?)?|hoofddeck|колода)$/,
    { zone: 'main' },
  ],
  [CATEGORIES, {}],
];

/** The section that a text names, as "// Sideboard (15)", "Commander{top}" or "24 Lands" do. */
export function readSection(text: string | undefined): Section | undefined {
  // "Commander 2021" is a set.
  if (/\b(19|20)\d\d\b/.test(text ?? '')) return undefined;
  const plain = Strings.sanitizeDiacritics(comparable(text), { form: 'NFD' });
  const words = /\p{L}(?:[\p{L}' -]*\p{L})?/u.exec(plain)?.[0].replace(/^(?:the|my) /, '');
  return words ? SECTIONS.find(([pattern]) => pattern.test(words))?.[1] : undefined;
}
