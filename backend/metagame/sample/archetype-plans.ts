/*
 * Plans the field of archetypes for one format from its card pool. Each theme, a commander or a
 * colour combination, is tried in turn: `planOf` rejects it if the pool cannot supply it, else
 * picks a style and has `drawSpells` choose distinct cards. These are cut into core, flex and side
 * in the order drawn. All choices come from the random source passed in, so the order of the draws
 * is part of the result.
 */
import { COLOR_COMBINATION_CODES } from '#cards/core/pure';
import { Strings } from '#util';
import type { FullCard } from '../../catalogue/full-card';
import type { SeededRandom } from '../../random/seeded-random';
import type { CardPool, PoolCard } from './card-pool';

/** What the decks of a made-up archetype choose from. */
export interface ArchetypePlan {
  name: string;
  commander?: FullCard;
  featured: FullCard;
  /** Every deck plays these. */
  core: FullCard[];
  /** Each deck fills its last slots with some of these. */
  flex: FullCard[];
  /**
   * Empty for a commander deck.
   */
  side: FullCard[];
  duals: FullCard[];
  basics: FullCard[];
  landCount: number;
}

/**
 * Each word must be a key of `COLOR_COMBINATION_CODES`; one that is not has no colours and yields
 * no plan.
 */
const THEMES = `white blue black red green azorius dimir rakdos gruul selesnya orzhov izzet golgari
  boros simic esper grixis jund naya bant abzan jeskai sultai mardu temur`.split(/\s+/);

/** `curve` holds the mana values that are looked for in turn. */
const STYLES = [
  { name: 'Aggro', curve: [1, 2, 1, 2, 3, 2, 3, 4], creatures: 0.7, lands: 21 },
  { name: 'Tempo', curve: [1, 2, 2, 3, 1, 2, 3, 4], creatures: 0.45, lands: 22 },
  { name: 'Midrange', curve: [2, 3, 1, 2, 4, 3, 5, 4], creatures: 0.55, lands: 24 },
  { name: 'Control', curve: [2, 1, 3, 4, 2, 5, 3, 6], creatures: 0.25, lands: 26 },
];

/**
 * Numbers of different cards, not of copies. The flex cards must be able to fill the largest gap:
 * 60 cards less 21 lands and 7 core cards at 3 copies leaves 18, and 6 flex cards at 4 copies give
 * up to 24.
 */
const SIXTY = { core: 7, flex: 6, side: 7, duals: 2 };
/**
 * Commander, 38 lands and 50 core cards leave 11 slots, for which each deck chooses among 20
 * cards.
 */
const HUNDRED = { core: 50, flex: 20, side: 0, duals: 6 };
const COMMANDER_LANDS = 38;
const MIN_ARCHETYPES = 8;
const MAX_ARCHETYPES = 12;

/** The archetypes of one format; none if the pool is too small for a field of them. */
export function archetypePlans(
  pool: CardPool,
  hasCommanders: boolean,
  random: SeededRandom,
): ArchetypePlan[] {
  const wanted = random.whole(MIN_ARCHETYPES, MAX_ARCHETYPES);
  const plans: ArchetypePlan[] = [];
  for (const theme of hasCommanders ? pool.legends : random.shuffled(THEMES)) {
    const plan = planOf(theme, pool, random);
    // `push` returns the new length, so the loop stops at the wanted number. Rejected themes do
    // not count.
    if (plan && plans.push(plan) === wanted) break;
  }
  // Falling short of `wanted` is fine down to the minimum: 9 plans of 11 are kept, 7 are given up.
  return plans.length < MIN_ARCHETYPES ? [] : plans;
}

/** @param theme A commander, or the name of a colour combination. */
function planOf(
  theme: FullCard | string,
  pool: CardPool,
  random: SeededRandom,
): ArchetypePlan | undefined {
  const isNamed = typeof theme === 'string';
  const commander = isNamed ? undefined : theme;
  const colors: string[] = [
    ...(isNamed ? (COLOR_COMBINATION_CODES[theme] ?? []) : theme.color_identity),
  ];
  // A colourless card fits every theme, as `every` holds for an empty list. The commander must not
  // appear a second time among its own spells.
  const fits = (card: FullCard) =>
    card.oracle_id !== commander?.oracle_id &&
    card.color_identity.every((color) => colors.includes(color));
  const sizes = commander ? HUNDRED : SIXTY;
  const count = sizes.core + sizes.flex + sizes.side;
  const basics = colors.flatMap((color) => pool.basics.get(color) ?? []);
  const fitting = pool.spells.filter(({ card }) => fits(card));
  // A colour without a basic land makes `basics` shorter than `colors`. The last test ensures that
  // `drawSpells` does not run out: it needs 20 fitting cards, or 70 with a commander.
  if (!colors.length || basics.length < colors.length || fitting.length < count) return undefined;

  const style = random.pick(STYLES);
  const spells = drawSpells(fitting, count, colors, style, random);
  // `splice` removes what it returns, so the flex cards are cut from what the core leaves, and
  // `side` is the rest of the same array.
  const core = spells.splice(0, sizes.core);
  const prefix = colors.length === 1 ? 'Mono ' : '';
  return {
    name: isNamed ? `${prefix}${Strings.capitalizeFirst(theme)} ${style.name}` : theme.name,
    commander,
    featured: commander ?? core.reduce((a, b) => (b.cmc > a.cmc ? b : a)),
    core,
    flex: spells.splice(0, sizes.flex),
    side: spells,
    duals: pool.duals.filter(fits).slice(0, sizes.duals),
    basics,
    landCount: commander ? COMMANDER_LANDS : style.lands,
  };
}

/** Fills one slot after another with the card that comes nearest to its colour, cost and kind. */
function drawSpells(
  fitting: readonly PoolCard[],
  count: number,
  colors: readonly string[],
  { curve, creatures }: (typeof STYLES)[number],
  random: SeededRandom,
): FullCard[] {
  // The copies get a shift of their own, so archetypes differ while the pool's ranks stay
  // unchanged. It is drawn once per card, before the slots are filled.
  const left = new Set(fitting.map((one) => ({ ...one, rank: one.rank + random.fraction() / 2 })));
  return Array.from({ length: count }, (_, slot) => {
    // Drawn outside `distanceOf`, so that all cards of a slot are measured against the same wish.
    const wantsCreature = random.chance(creatures);
    // Lower is nearer. If a creature of cost 1 is wanted and both cards have rank 0.3 and the
    // right colour, a creature of cost 2 scores 1.3 and another spell of cost 1 scores 1.0, so the
    // latter wins. A wrong colour weighs as much as two mana.
    const distanceOf = ({ card, rank, isCreature }: PoolCard) =>
      rank +
      Math.abs(card.cmc - (curve[slot % curve.length] ?? 0)) +
      (isCreature === wantsCreature ? 0 : 0.7) +
      (card.color_identity.some((color) => color === colors[slot % colors.length]) ? 0 : 2);
    const best = [...left].reduce((a, b) => (distanceOf(b) < distanceOf(a) ? b : a));
    left.delete(best);
    return best.card;
  });
}
