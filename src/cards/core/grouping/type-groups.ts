/*
 * Groups cards by the words in their type text. A table of rules gives each title the words it
 * needs and the words it refuses; `titleFinder` turns the table into a lookup that remembers its
 * answers, and each config asks whether its title is among them. Backsides are sorted out before
 * the rules, and "Other" receives what no rule takes.
 */
import { cardIsBackside } from '../analyzer/card-rules';
import type { CardLike, CardListCard } from '../records';
import type { CardGroupConfig } from './card-group';
import { CardGroupSorter } from './card-group-sorter';
import { getShownFace } from './shown-face';

export interface TypeGroupOptions {
  /** Puts instants and sorceries into one group. */
  combineSpellTypes?: boolean;
}

/** A group takes type lines that contain one of its words and none of the excluded ones. */
type TypeRule = [title: string, words: RegExp, excluded: RegExp];

const SPELLS: TypeRule[] = [['Spells', /instant|sorcery/i, /card|creature/i]];

const INSTANTS_AND_SORCERIES: TypeRule[] = [
  ['Instants', /instant/i, /card|creature/i],
  ['Sorceries', /sorcery/i, /card|creature/i],
];

/**
 * The order is that of the groups on display. Precedence lies in the refused words instead:
 * "Artifact Creature" matches both words, but Artifacts refuses "creature", so only Creatures
 * takes it.
 */
function typeRules(spells: TypeRule[]): TypeRule[] {
  return [
    ['Creatures', /creature/i, /card|land|token/i],
    ['Planeswalkers', /planeswalker/i, /card|creature|land|token/i],
    ...spells,
    [
      'Artifacts',
      /artifact/i,
      /attraction|battle|card|contraption|creature|enchantment|land|planeswalker|token/i,
    ],
    ['Enchantments', /enchantment/i, /card|battle|creature|land|token/i],
    ['Battles', /battle/i, /card|creature|land|token/i],
    ['Lands', /land/i, /card|token/i],
    ['Attractions', /attraction/i, /card/i],
    ['Contraptions', /contraption/i, /card/i],
    ['Stickers', /stickers/i, /card/i],
    ['Tokens', /token/i, /card/i],
  ];
}

const BACKSIDES = 'Backsides';
const NO_BACKSIDE = /card|token/i;
/** Takes whatever no other group does, so that no entry of a list is out of sight. */
const OTHER = 'Other';

export function getGroupsByType<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
  typeOptions?: TypeGroupOptions,
): CardGroupConfig<T>[] {
  const rules = typeRules(typeOptions?.combineSpellTypes ? SPELLS : INSTANTS_AND_SORCERIES);
  const titlesOf = titleFinder(rules);
  // The refused words travel with the titles because the second test below needs them. "Other" has
  // none, which keeps it out of that test.
  const groups: [string, RegExp?][] = [
    ...rules.map(([title, , excluded]): [string, RegExp] => [title, excluded]),
    [BACKSIDES, NO_BACKSIDE],
    [OTHER],
  ];
  return groups.map(([title, excluded]) => ({
    ...options,
    title: options.title ? `${options.title} ${title}` : title,
    sort: options.sort ?? CardGroupSorter.sortCMCAlpha,
    // An `includes` from the options adds cards instead of narrowing the group: a card that it
    // accepts also enters if it is no backside and its text has none of the refused words. An
    // `excludes` from the options still applies.
    includes: (card, cards) =>
      titlesOf(card).includes(title) ||
      (excluded &&
        options.includes?.(card, cards) &&
        !cardIsBackside(card) &&
        !excluded.test(typeTextOf(card))),
  }));
}

/** Gives the titles of the groups that take a card. A long list has few distinct type lines. */
function titleFinder(rules: readonly TypeRule[]): (card: CardLike) => readonly string[] {
  // Lives as long as the configs that share it, and is keyed by text because the rules look at
  // nothing else.
  const known = new Map<string, string[]>();
  return (card) => {
    const text = typeTextOf(card);
    // Comes before the lookup, since two cards with the same text can differ in being a backside.
    if (cardIsBackside(card)) return [NO_BACKSIDE.test(text) ? OTHER : BACKSIDES];
    let titles = known.get(text);
    if (!titles) {
      titles = rules
        .filter(([, words, excluded]) => words.test(text) && !excluded.test(text))
        .map(([title]) => title);
      // Keeps the list from being empty, so every card has a title.
      if (!titles.length) titles.push(OTHER);
      known.set(text, titles);
    }
    return titles;
  };
}

function typeTextOf(card: CardLike): string {
  // An empty text in the details counts as none and gives way to the type line of the shown face.
  // A card with neither matches no rule and ends in "Other", unless it is a backside.
  return card.details?.types || getShownFace(card)?.type_line || '';
}
