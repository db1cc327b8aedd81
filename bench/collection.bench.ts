/*
 * Measures in the gallery page how long one more copy in a binder takes to reach the owned counts
 * of 500 tiles, and how long those counts take by themselves. The measuring function runs wholly
 * inside the page, on stores that the page puts on `window`, and hands back plain times that are
 * turned into rows here.
 */
import type { Binder } from '#collection/core/pure';
import type { CollectionWindow } from '../e2e/gallery/collection-page';
import { inBrowser } from './browser';
import { type Benchmark, measure, under, within } from './harness';

/** Runs in the page: 50 binders, the first of 20,000 entries and the others of 500. */
async function measureInPage() {
  const {
    collection,
    needs,
    measure: time,
  } = window as unknown as CollectionWindow & {
    measure: typeof measure;
  };
  const uuid = () => crypto.randomUUID();
  const catalogue = Array.from({ length: 30_000 }, () => ({ id: uuid(), oracle_id: uuid() }));
  // Binder 0 takes cards 0 to 19,999 and binder n the 500 from n * 600 on, up to 29,899 for binder
  // 49. Binders 1 to 33 therefore share cards with the first.
  const entriesOf = (binder: number) =>
    catalogue.slice(binder * 600, binder * 600 + (binder ? 500 : 20_000)).map((card) => ({
      ...card,
      refId: uuid(),
      quantity: 1,
      details: { finish: 'foil' as const },
    }));
  const lists = Array.from({ length: 50 }, (_, binder) => entriesOf(binder));
  const binders = lists.map((entries, n): Binder => {
    const cards = Object.fromEntries(entries.map((one) => [one.oracle_id, { [one.id]: [one] }]));
    return { id: `binder-${n}`, type: 'haves', cards };
  });
  collection.storeBinders(binders);

  // Takes every 60th card, which gives 500 tiles from all over the catalogue. Page 0 is counted
  // again and again; pages 1 to 20 are kept for first requests.
  const pageOfTiles = (page: number) => catalogue.filter((_, n) => n % 60 === page);
  const countTiles = (tiles: typeof catalogue, onCounted: () => void) =>
    needs.getOwnedCards(tiles).subscribe((result) => {
      // Reading the quantity of each tile belongs to the measured work, as the result alone is not
      // yet a count per tile.
      for (const card of tiles) needs.getCollectedQuantity(card, [result]);
      onCounted();
    });
  const countOnce = async (tiles: typeof catalogue) => {
    const { promise, resolve } = Promise.withResolvers<void>();
    const subscription = countTiles(tiles, resolve);
    // Waiting before unsubscribing also works if the result arrives during `subscribe`, when
    // `subscription` has no value yet.
    await promise;
    subscription.unsubscribe();
  };

  const tiles = pageOfTiles(0);
  const counts = await time(() => countOnce(tiles), { calls: 20 });
  const unseen = Array.from({ length: 20 }, (_, page) => pageOfTiles(page + 1));
  // Each call takes a page that no call has asked for before, so nothing remembered for its cards
  // can help.
  const firstCounts = await time(() => countOnce(unseen.pop() ?? []));

  let counted = Promise.withResolvers<void>();
  // This subscription stays open, and its callback looks up `counted` at the time of the call, so
  // it settles whichever promise the latest edit has put there.
  countTiles(tiles, () => counted.resolve());
  await counted.promise;
  const oneMore = (binder: number) => async () => {
    // The last entry, since the dirty check finds that one last.
    const entry = lists[binder]?.at(-1);
    if (!entry) throw new Error('The binder is empty.');
    // Must be replaced before the edit, or a count that follows at once would settle the old
    // promise and the wait would never end.
    counted = Promise.withResolvers();
    collection.updateBinderCardQuantityDifference(`binder-${binder}`, entry, 1);
    if (!collection.isDirty(`binder-${binder}`)) throw new Error('The edit went unnoticed.');
    await counted.promise;
  };

  return {
    counts,
    firstCounts,
    large: await time(oneMore(0), { runs: 31 }),
    copy: await time(() => ({ ...collection.query.getEntity('binder-0')?.cards }), { runs: 31 }),
    small: await time(oneMore(1), { calls: 20 }),
  };
}

const benchmark: Benchmark = () =>
  inBrowser('gallery', async (page) => {
    await page.goto('/collection');
    await page.getByRole('heading').waitFor();
    // Functions given to `evaluate` can't reach the imports here, so `measure` goes over as source
    // text. It has to follow `goto`, which would clear the global.
    await page.evaluate(`globalThis.measure = ${measure}`);
    const { counts, firstCounts, large, copy, small } = await page.evaluate(measureInPage);
    return [
      within(2, {
        work: 'One more copy in a binder of 20,000 entries, up to the counts of 500 tiles',
        ours: large,
        reference: copy,
        against: 'one shallow copy of its cards',
      }),
      under(2, { work: 'One more copy in a binder of 500 entries beside it', ours: small }),
      under(2, { work: 'Owned counts of 500 tiles from 50 binders', ours: counts }),
      under(2, { work: 'The same for cards that are asked for the first time', ours: firstCounts }),
    ];
  });

export default benchmark;
