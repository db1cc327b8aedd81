/*
 * Times sorting 20,000 generated cards by price against a plain sort of prices looked up
 * beforehand, and counts how often grouping by type copies a card. Both figures use one
 * collection, which a fixed seed makes the same on every run.
 */
import { CardGrouping, type CardListCard, lookUpPrice, sortByMode } from '#cards/core/pure';
import { type Benchmark, measure, under, within } from './harness';

const ENTRIES = 20_000;
const TYPES = ['Creature — Elf', 'Instant', 'Sorcery', 'Artifact', 'Enchantment', 'Land'];

/** A collection in no order. As in real ones most cards cost a few cents, so prices often tie. */
function buildCollection(): CardListCard[] {
  let seed = 1;
  // The product stays below 2 ** 53 and so is exact, and the seed never becomes 0, so draws lie
  // strictly between 0 and 1. Prices then run from 0.05 to 50: a draw of 0.5 gives 5 * 1000 **
  // 0.25 = 28.1, rounded up to 29 cents.
  const next = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647;
  const word = () => next().toString(36).slice(2, 9);
  const cards = Array.from({ length: ENTRIES }, (_, position): CardListCard => {
    const name = `${word()} of ${word()}`;
    const cmc = Math.floor(next() * 8);
    return {
      id: `printing-${position}`,
      oracle_id: `card-${position}`,
      name,
      cmc,
      quantity: 1,
      games: ['paper'],
      finishes: ['nonfoil', 'foil'],
      card_faces: [{ name, cmc, type_line: TYPES[position % TYPES.length] }],
      prices: { tcgplayer: { prices: { market: Math.ceil(5 * 1000 ** (next() ** 2)) / 100 } } },
    };
  });
  // Real records come from JSON, which gives them flat texts and one shape.
  return JSON.parse(JSON.stringify(cards));
}

function countCopies(cards: readonly CardListCard[]): number {
  let copies = 0;
  const watched: CardListCard[] = cards.map((card) => ({
    ...card,
    // Spreading a card reads this getter, so a copy adds one to the count and carries a plain
    // number; a copy of that copy goes uncounted.
    get arena_id() {
      return copies++;
    },
  }));
  CardGrouping.groupCards(watched, CardGrouping.getGroupsBy<CardListCard>('type'));
  return copies / cards.length;
}

const benchmark: Benchmark = async () => {
  const cards = buildCollection();
  const priced = cards.map((card) => ({ card, price: lookUpPrice(card).price }));
  const options = { prices: { getPriceFn: lookUpPrice } };

  const work = 'sort 20,000 entries by price';
  // Sorts a new copy of the list on each call, as the reference does, so that no call meets the
  // order left by the last one.
  const ours = await measure(() => sortByMode('price: high to low', [...cards], options));

  return [
    within(2, {
      work,
      ours,
      reference: await measure(() =>
        [...priced].sort((a, b) => b.price - a.price || b.card.name.localeCompare(a.card.name)),
      ),
      against: 'sorting ready-made numbers, ties by name',
    }),
    under(1, {
      work: 'group by type: copies of each card',
      ours: countCopies(cards),
      unit: 'copy',
    }),
  ];
};

export default benchmark;
