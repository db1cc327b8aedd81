/*
 * Makes the sample binders and the tour's binder out of the loaded catalogue. Each binder draws
 * random rows, turns their cards into entries with a quantity and a finish, and picks a featured
 * card. All draws come from one generator seeded with the binder's id, so the same catalogue gives
 * the same binders.
 */
import { indexify } from '#cards/core/pure';
import { type Binder, SAMPLE_BINDER_IDS } from '#collection/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import { SeededRandom } from '../random/seeded-random';

export const SAMPLE_BINDERS_DATE = '2026-01-01T12:00:00.000Z';

const SAMPLES = [
  {
    id: SAMPLE_BINDER_IDS[0],
    name: 'Sample Collection',
    description: 'Cards that are owned. Decks are measured against binders like this one.',
    type: 'haves',
    size: 60,
  },
  {
    id: SAMPLE_BINDER_IDS[1],
    name: 'Sample Wish List',
    description: 'Cards that are still to be found, and what they would cost.',
    type: 'wants',
    size: 15,
  },
] as const;

/** The binder that the guided tour opens. Visitors don't find it in their list. */
const TOUR_SAMPLE = {
  name: 'Collection Tour',
  description: 'A binder to look around in: search it, filter it, and see what it is worth.',
  type: 'haves',
  size: 30,
} as const;

/** Drawn from whatever catalogue is loaded, and the same at every start. */
export function sampleBinders(catalogue: Catalogue, tourBinderId: string): Binder[] {
  return [...SAMPLES, { ...TOUR_SAMPLE, id: tourBinderId }].map(({ size, ...fields }) => {
    // The order of the draws matters: first all rows, then a quantity and a finish for each entry.
    // A draw added in between changes everything after it.
    const random = new SeededRandom(`binder ${fields.id}`);
    const draw = (count: number) => Math.floor(random.between(0, count));
    const rows = catalogue.facts.order.length;
    // The Set drops rows drawn twice, so a binder may hold fewer cards than its size. An empty
    // catalogue gives none.
    const cards = [...new Set(Array.from({ length: Math.min(size, rows) }, () => draw(rows)))].map(
      (row) => catalogue.cardAt(row),
    );
    // About one entry in five takes the last finish listed, which is also the first where a
    // printing has just one.
    const entries = cards.map(({ id, oracle_id, finishes }) => ({
      id,
      oracle_id,
      refId: id,
      quantity: 1 + draw(4),
      details: {
        added: SAMPLE_BINDERS_DATE,
        finish: random.chance(0.2) ? finishes?.at(-1) : finishes?.[0],
      },
    }));
    // The first rare or mythic card in drawn order, else the first card. Without cards it stays
    // undefined, and so does featuredCard.
    const picture =
      cards.find(({ rarity }) => rarity === 'mythic' || rarity === 'rare') ?? cards[0];
    return {
      ...fields,
      inventoryEnabled: true,
      tags: [],
      featuredCard: picture && { id: picture.id, oracle_id: picture.oracle_id },
      cards: indexify(entries),
    };
  });
}
