/*
 * Tests how `ArchetypeList` loads, prices and retries, with valuation, binders and metagame
 * requests replaced by stubs. `start` builds the list and returns the handles to drive it; a test
 * changes a preference or the binders, awaits `settle` and reads the visible price. The number of
 * `getStats` calls shows whether a price was worked out again.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { type CardLike, CardValuationService } from '#cards/core';
import { CollectionIndexAnalyzer } from '#collection/core';
import { provideTestCore } from '#core/testing';
import { MetagameService } from '#metagame/core';
import { ArchetypeList } from './archetype-list';

const BOLT = { id: 'bolt', oracle_id: 'bolt', quantity: 4 };

function start() {
  const binders$ = new BehaviorSubject({ haves: [] as object[] });
  // The price equals the quantity of the first card handed in, so it reveals which cards were
  // priced: 4 for the full deck, 1 when three of four are owned.
  const getStats = vi.fn(async (cards: CardLike[]) => ({
    prices: { low: cards[0]?.quantity ?? 0 },
  }));
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      ArchetypeList,
      { provide: CardValuationService, useValue: { getStats } },
      { provide: CollectionIndexAnalyzer, useValue: { getCollectionBinders$: () => binders$ } },
    ],
  });
  const metagame = TestBed.inject(MetagameService);
  vi.spyOn(metagame, 'loadAllowedFormats').mockReturnValue(of(['standard', 'modern']));
  const burn = { id: 'burn', name: 'Burn', example: { main: [BOLT] } };
  const load = vi.spyOn(metagame, 'loadTopArchetypes').mockReturnValue(of([burn as never]));
  const list = TestBed.inject(ArchetypeList);
  // Resources start in effects and finish in promises, and one may feed the next. Several rounds
  // of a tick and a timeout let such a chain run to its end before the price is read.
  const settle = async () => {
    for (let turn = 0; turn < 4; turn++) {
      TestBed.tick();
      await new Promise((resolve) => setTimeout(resolve));
    }
    return list.visible()?.[0]?.priceStats?.prices.low;
  };
  const own = (quantity: number) =>
    binders$.next({
      haves: [
        {
          type: 'haves',
          inventoryEnabled: true,
          cards: { bolt: { bolt: [{ ...BOLT, quantity }] } },
        },
      ],
    });
  return { getStats, list, load, metagame, own, settle };
}

describe('ArchetypeList', () => {
  it('prices only what the order needs, and nothing twice', async () => {
    const { getStats, list, metagame, own, settle } = start();
    const sortBy = async (sortByMode: string) => {
      metagame.updatePrefs({ sortByMode });
      return [await settle(), getStats.mock.calls.length];
    };
    expect(await sortBy('percent')).toEqual([4, 1]);
    own(3);
    list.term.set('bur');
    // Neither the binder edit nor the search term may cause a new valuation under an order by full
    // price.
    expect(await sortBy('price: low to high')).toEqual([4, 1]);
    // Three of four copies are owned, so the single missing one is priced in a second call.
    // Returning to this order later must add no third.
    expect(await sortBy('my price: low to high')).toEqual([1, 2]);
    expect(await sortBy('percent')).toEqual([4, 2]);
    expect(await sortBy('my price: high to low')).toEqual([1, 2]);
    own(4);
    // With four owned nothing is missing, and the empty list is priced at 0.
    expect(await settle()).toBe(0);
  });

  it("never shows one format's rows for another, and loads again after a failure", async () => {
    const { list, load, metagame, settle } = start();
    await settle();
    // Only the next load fails; the retry gets the usual answer again.
    load.mockReturnValueOnce(throwError(() => new Error('offline')));
    metagame.updatePrefs({ selectedFormat: 'Modern' });
    await settle();
    // The rows of the former format must be gone, not left standing beside the failure.
    expect([list.hasFailed(), list.visible()]).toEqual([true, undefined]);
    list.retry();
    expect([await settle(), list.hasFailed(), load.mock.lastCall?.[0]]).toEqual([
      4,
      false,
      'modern',
    ]);
  });
});
