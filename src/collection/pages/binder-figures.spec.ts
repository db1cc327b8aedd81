/*
 * Checks the figures and texts that the binder pages work out: price totals and gain, the worth of
 * the inventory, the summary of a conflict, and the name of a copy. The first test runs the
 * valuation service under fake timers, while the others call one function each on binders built in
 * place.
 */
import { TestBed } from '@angular/core/testing';
import { gainOf } from '#cards/components';
import { CardValuationService } from '#cards/core';
import { buildCard, choosePrices } from '#cards/core/testing';
import { buildBinder, startCollection } from '#collection/core/testing';
import { buildEntry } from '#decks/core/testing';
import { formOfCopy } from './add/binder-form';
import { inventoryValue } from './overview/inventory-value';
import { binderTotals } from './stats/binder-statistics';
import { describeConflict } from './view/binder-conflict';

describe('the figures of binders', () => {
  afterEach(() => vi.useRealTimers());

  it('makes no gain of a card without a price paid', async () => {
    vi.useFakeTimers();
    await startCollection({ signedIn: false });
    await choosePrices({ source: 'tcgplayer', point: 'low' });
    const priced = (name: string, tcgplayer: object) =>
      buildCard({ name, finishes: ['nonfoil', 'foil'], prices: { tcgplayer } });
    const cards = [
      {
        ...priced('Bolt', { prices: { low: 2 }, prices_foil: { low: 10 } }),
        quantity: 2,
        details: { finish: 'foil' as const, priceAcquired: 6 },
      },
      {
        ...priced('Elf', { prices: { low: 3, market: 4 } }),
        quantity: 1,
        details: { finish: 'nonfoil' as const },
      },
      // Its ticket price must not stand in for the missing paper price.
      {
        ...buildCard({ name: 'Fog', games: ['paper', 'mtgo'], prices: { scryfall: { tix: 5 } } }),
        quantity: 1,
      },
    ];
    const valuation = TestBed.inject(CardValuationService);
    // The task is started here but awaited only after the clock has been moved: under fake timers,
    // awaiting it at once would wait forever on any timer inside.
    const task = valuation.getSetStats(cards, { sets: [], point: 'low' });
    await vi.advanceTimersByTimeAsync(10);
    const totals = await binderTotals(valuation, {
      binder: buildBinder(cards),
      cards,
      bySet: await task,
      point: 'low',
    });
    // The low prices give 2 × 10 for the foil Bolts plus 3 for Elf, so 23. The basis is 2 × 6 paid
    // for the Bolts plus Elf's own current 3, as nothing was paid for it, so 15. The gain of 8
    // thus comes from the Bolts alone, and Fog adds to neither sum.
    expect([totals.stats.prices['low'], totals.basis, gainOf(totals, 'low')]).toEqual([23, 15, 8]);
  });

  it('adds up the haves and trades, once every binder of them has a price', () => {
    // The id doubles as the price. Powers of two make each sum tell which binders are in it.
    const of = (id: string, type: 'haves' | 'trades' | 'wants', inventoryEnabled = true) =>
      buildBinder([buildEntry('Bolt')], { id, type, inventoryEnabled });
    const empty = buildBinder([], { id: 'empty', inventoryEnabled: true });
    const binders = [
      of('1', 'haves'),
      of('2', 'haves'),
      of('4', 'haves', false),
      empty,
      of('8', 'trades'),
      of('unpriced', 'wants'),
    ];
    const valueOf = (list: typeof binders) =>
      inventoryValue(list, ({ id }) => Number(id) || undefined);
    // 1 + 2 + 8: the binder worth 4 is switched off for inventory, wants never count, and the
    // empty binder needs no price.
    expect(valueOf(binders)).toBe(11);
    expect(valueOf([...binders, of('unpriced', 'trades')])).toBeNaN();
  });

  it('counts copies added and removed, and entries changed, in a conflict', () => {
    const head = buildBinder([buildEntry('Bolt', 1), buildEntry('Elf', 4), buildEntry('Ox')]);
    const current = buildBinder(
      [buildEntry('Bolt', 3), buildEntry('Ox', 1, { details: { notes: 'Bent' } })],
      { name: 'Renamed' },
    );
    // Bolt goes from 1 to 3, the 4 Elves are gone, and Ox keeps its quantity but gains a note.
    // That makes 2 added, 4 removed and 1 changed, with 6 copies before and 4 now.
    expect(describeConflict(current, head)).toMatchObject({
      changes: { cards: 3, name: 1, total: 2 },
      details: {
        stats: { cards: { added: 2, removed: 4, changed: 1 } },
        totals: { current: 4, head: 6 },
      },
    });
  });
});

describe('the form of a copy', () => {
  it.each([true, false])('has a free name and the privacy of its source: %s', (isPrivate) => {
    const form = formOfCopy(buildBinder([], { name: 'Foils', private: isPrivate }), [
      'Foils',
      'Foils (1)',
    ]);
    expect(form).toMatchObject({ name: 'Foils (2)', private: isPrivate });
  });
});
