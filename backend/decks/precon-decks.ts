/*
 * Builds the invented decks from those sample cards that the catalogue knows. preconDecks gathers
 * the cards into one pool, flattens the products into a list of decks and lets fillDeck draw each
 * deck from the pool. A deck's name seeds its draw and its place in the list makes its id, so a
 * new name reshuffles its cards and a new place changes its id.
 */
import { COLOR_COMBINATION_CODES } from '#cards/core/pure';
import { createEmptyDeck, type Deck, type DeckCard } from '#decks/core/pure';
import { Urls } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import { SeededRandom } from '../random/seeded-random';
import { BLACK } from '../sample/cards/black';
import { BLUE } from '../sample/cards/blue';
import { COLORLESS } from '../sample/cards/colorless';
import { GOLD } from '../sample/cards/gold';
import { GREEN } from '../sample/cards/green';
import { RED } from '../sample/cards/red';
import { WHITE } from '../sample/cards/white';
import { PRECON_PRODUCTS, type PreconProduct } from './precon-products';

/**
 * Eight digits complete it: the first deck is dec00000-0000-4000-8000-000100000001. The final 0001
 * sets these ids apart from those of the sample decks, which have 0000 there, and isPrecon relies
 * on that.
 */
const ID_PREFIX = 'dec00000-0000-4000-8000-0001';
const BASIC_LANDS = { W: 'Plains', U: 'Island', B: 'Swamp', R: 'Mountain', G: 'Forest' };

/** How many different creatures and other spells a deck has, in how many copies, and its lands. */
const SIXTY = { format: 'legacy', creatures: 7, others: 5, copies: 3, lands: 24 };
/**
 * With the commander, 1 + 28 + 34 + 37 makes 100 cards. The smaller deck has (7 + 5) * 3 + 24 =
 * 60.
 */
const COMMANDER = { format: 'commander', creatures: 28, others: 34, copies: 1, lands: 37 };

export function isPrecon({ id }: Pick<Deck, 'id'>): boolean {
  return id.startsWith(ID_PREFIX);
}

/** Made-up preconstructed decks, the same at every start. One that lacks cards is left out. */
export function preconDecks(catalogue: Catalogue): Deck[] {
  const pool = [WHITE, BLUE, BLACK, RED, GREEN, GOLD, COLORLESS]
    .flatMap((lines) => lines.trim().split('\n'))
    .flatMap((line) => catalogue.byName(line.split(' | ')[0] ?? '') ?? []);
  const listed = PRECON_PRODUCTS.flatMap((product) =>
    Object.entries(product.decks).map(([name, theme]) => ({ product, name, theme })),
  );
  // The position also counts decks that are then left out, so a missing card doesn't shift the ids
  // of later decks.
  return listed.flatMap(({ product, name, theme }, position) => {
    const content = fillDeck(product, theme, new SeededRandom(name), pool, catalogue);
    if (!content) return [];
    const colorTag = position % 7 === 6 ? undefined : combinationOf(content.details.colors);
    return createEmptyDeck({
      ...content,
      id: ID_PREFIX + String(position + 1).padStart(8, '0'),
      name,
      description: product.name,
      tags: ['precon', Urls.urlify(product.name), ...(colorTag ? [colorTag] : [])],
      created: `${product.released}T12:00:00.000Z`,
      private: false,
    });
  });
}

function fillDeck(
  product: PreconProduct,
  theme: string,
  random: SeededRandom,
  pool: readonly FullCard[],
  catalogue: Catalogue,
) {
  const { format, copies, ...counts } = product.commander ? COMMANDER : SIXTY;
  const commander = product.commander && catalogue.byName(theme);
  const colors = [...(commander?.color_identity ?? COLOR_COMBINATION_CODES[theme] ?? [])];
  // Lots are drawn in pool order, so the shuffle depends on that order as well as on the seed.
  // Without a commander, colourless cards stay out.
  const fitting = pool
    .filter((card) => card.legalities[format] === 'legal' && card.name !== commander?.name)
    .filter(({ color_identity }) => color_identity.every((color) => colors.includes(color)))
    .filter(({ color_identity }) => commander || color_identity.length)
    .map((card) => ({ card, lot: random.fraction() }))
    .sort((a, b) => a.lot - b.lot)
    .map(({ card }) => card);
  const creatures = fitting.filter(isCreature).slice(0, counts.creatures);
  const others = fitting.filter((card) => !isCreature(card)).slice(0, counts.others);
  const lands = Object.entries(BASIC_LANDS).flatMap(([color, name]) =>
    colors.includes(color) ? (catalogue.byName(name) ?? []) : [],
  );
  const featured = commander ?? creatures.toSorted((a, b) => b.cmc - a.cmc)[0];
  // Each group is cut to its own count, so the sums are equal only if both are full.
  const isWhole = creatures.length + others.length === counts.creatures + counts.others;
  // Colours stay empty if the theme is neither a known commander nor a combination; then there are
  // no lands either.
  if (!featured || !isWhole || !lands.length || lands.length < colors.length) return undefined;

  const command = commander ? [entryOf(commander, 1)] : [];
  // Adding the index before rounding down loses no land: 37 over two basics gives 18 and 19, over
  // four 9, 9, 9 and 10.
  return {
    format,
    command,
    main: [
      ...command,
      ...[...creatures, ...others].map((card) => entryOf(card, copies)),
      ...lands.map((land, at) => entryOf(land, Math.floor((counts.lands + at) / lands.length))),
    ],
    featuredCard: { id: featured.id, oracle_id: featured.oracle_id, name: featured.name },
    details: { colors },
  };
}

/**
 * Goes by the front face alone; a card without faces counts as no creature.
 */
function isCreature(card: FullCard): boolean {
  return !!card.card_faces?.[0]?.type_line?.includes('Creature');
}

function entryOf({ id, oracle_id }: FullCard, quantity: number): DeckCard {
  return { id, oracle_id, refId: id, quantity };
}

/**
 * Both sides are sorted, so W, U and U, W alike become "UW".
 */
function combinationOf(colors: readonly string[]): string | undefined {
  const letters = colors.toSorted().join('');
  return Object.entries(COLOR_COMBINATION_CODES).find(
    ([, code]) => [...code].sort().join('') === letters,
  )?.[0];
}
