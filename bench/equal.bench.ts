import { equal } from '#util';
import { type Benchmark, faster, measure } from './harness';

const ENTRIES = 20_000;

/** The plainest deep comparison: it visits everything, shared or not. */
function compareFully(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b;
  const keys = Object.keys(a) as (keyof typeof a)[];
  return keys.length === Object.keys(b).length && keys.every((key) => compareFully(a[key], b[key]));
}

function printingsOf(position: number, quantity: number) {
  const details = { added: '2024-06-14T12:00:00.000Z', finish: 'nonfoil', condition: 'NM' };
  return { [`printing-${position}`]: [{ refId: `entry-${position}`, quantity, details }] };
}

const benchmark: Benchmark = async () => {
  const cards = Object.fromEntries(
    Array.from({ length: ENTRIES }, (_, position) => [
      `card-${position}`,
      printingsOf(position, 1),
    ]),
  );
  const binder = { name: 'Everything', cards };
  // The change lies in the middle, so that it is as far from either end as it can be.
  const changed = ENTRIES / 2;
  const edited = { ...binder, cards: { ...cards, [`card-${changed}`]: printingsOf(changed, 2) } };

  return [
    faster(4, {
      work: 'equal: a binder of 20,000 entries with one changed',
      ours: await measure(() => equal(binder, edited)),
      reference: await measure(() => compareFully(binder, edited)),
      against: 'a full deep comparison',
    }),
  ];
};

export default benchmark;
