import {
  BASIC_COLOR_DEFINITIONS,
  CardGrouping,
  cardIsType,
  type CardLike,
  COLOR_DEFINITION_LIST,
  COLOR_DEFINITIONS,
  type ColorDefinition,
  getCastingColorIdentity,
  getColorsProduced,
  getDefaultColorsProducedOpts,
  hasManaAbility,
  hasManaTriggeredAbility,
  toColorIdentity,
} from '#cards/core/pure';
import { Numbers } from '#util';

/** The bars of the mana curve, and for each colour its share of every bar. */
export interface ManaCurve {
  labels: string[];
  series: { color: ColorDefinition; counts: number[] }[];
}

const copiesOf = ({ quantity }: CardLike) => Numbers.ensureInteger(quantity);
const isLand = (card: CardLike) => cardIsType(card, 'Land');

/** What the spells cost in W, U, B, R, G and C. Mode "pips" counts symbols, any other mode cards. */
export function getColorDistData(cards: readonly CardLike[], { mode }: { mode?: string } = {}) {
  const counts = new Map<string, number>();
  for (const card of cards) {
    if (isLand(card) || Numbers.ensureInteger(card.cmc) <= 0) continue;
    const colors = getCastingColorIdentity(card);
    for (const { code, occurrences } of colors.length ? colors : [{ code: 'C', occurrences: 1 }]) {
      const amount = copiesOf(card) * (mode === 'pips' ? occurrences : 1);
      counts.set(code, (counts.get(code) ?? 0) + amount);
    }
  }
  return inColorOrder(counts);
}

/** How many copies can make W, U, B, R, G and C. */
export function getManaSourceDistData(cards: readonly CardLike[]): number[] {
  const defaults = getDefaultColorsProducedOpts(cards);
  const options = { ...defaults, restrictRainbowTo: [...defaults.restrictRainbowTo, 'C'] };
  const addsMana = (card: CardLike) =>
    hasManaAbility(card, { face: 0 }) || hasManaTriggeredAbility(card, { face: 0 });
  const context = samplesOf(cards);
  const counts = new Map<string, number>();
  for (const card of cards.filter((card) => isLand(card) || addsMana(card))) {
    for (const code of getColorsProduced(card, context, options)) {
      counts.set(code, (counts.get(code) ?? 0) + copiesOf(card));
    }
  }
  return inColorOrder(counts);
}

/** A spell has the colour of its cost, and a land that of its mana. Empty bars are left out. */
export function getManaCurve(cards: readonly CardLike[]): ManaCurve {
  const options = getDefaultColorsProducedOpts(cards);
  const context = samplesOf(cards);
  const colorOf = (card: CardLike): string => {
    const [first = COLOR_DEFINITIONS.colorless, second] = isLand(card)
      ? toColorIdentity(getColorsProduced(card, context, options))
      : getCastingColorIdentity(card);
    return (second ? COLOR_DEFINITIONS.multi : first).title;
  };
  const bars = CardGrouping.getGroupsByCMC<CardLike>({}, { label: '' })
    .map(({ title = '', includes }) => {
      const counts = new Map<string, number>();
      for (const card of cards.filter((card) => copiesOf(card) > 0 && includes?.(card, cards))) {
        const color = colorOf(card);
        counts.set(color, (counts.get(color) ?? 0) + copiesOf(card));
      }
      return { title, counts };
    })
    .filter(({ counts }) => counts.size > 0);
  return {
    labels: bars.map(({ title }) => title),
    series: COLOR_DEFINITION_LIST.map((color) => ({
      color,
      counts: bars.map(({ counts }) => counts.get(color.title) ?? 0),
    })),
  };
}

/**
 * `getColorsProduced` scans the whole list for each source, but asks only which colour identities
 * and which fetchable lands there are. One card of each kind tells it the same.
 */
function samplesOf(cards: readonly CardLike[]): CardLike[] {
  const kindOf = (card: CardLike) =>
    isLand(card) && card.card_faces?.some(({ subtypes }) => subtypes?.length)
      ? card.oracle_id
      : `${card.color_identity?.join('')} ${card.mana_cost?.includes('C')}`;
  return [...new Map(cards.map((card) => [kindOf(card), card])).values()];
}

function inColorOrder(counts: ReadonlyMap<string, number>): number[] {
  return BASIC_COLOR_DEFINITIONS.map(({ code }) => counts.get(code) ?? 0);
}
