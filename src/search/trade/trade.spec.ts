/*
 * Tests the trade tool through its services, with the card lookup, the picker dialog and the undo
 * toast replaced. Helpers add cards through TradeActions, play the user in the dialog and read a
 * side back from the streams of ActiveTradeService. The last test plays random courses of steps
 * against a small model and compares the totals. Helpers that look up a participant need an active
 * trade, which adding a card or ensureActiveTradeExists provides.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { firstValueFrom, of } from 'rxjs';
import { type Card, CardPopulater, PriceContext } from '#cards/core';
import { buildCard, choosePrices } from '#cards/core/testing';
import { CollectionService, CollectionStore } from '#collection/core';
import { startCollection } from '#collection/core/testing';
import { mockHttp } from '#core/testing';
import { type CardPickerOutcome, CardPickerService } from '#search/picker';
import { PromptsService, UndoToastService } from '#ui';
import { ActiveTradeService } from './active-trade-service';
import type { EntryEdit } from './entry-edit';
import type { Trade, TradeEntry, TradeParticipant, TradeSide } from './trade';
import { TradeActions } from './trade-actions';
import { sideOfTap } from './trade-rules';
import { TradeService } from './trade-service';
import { TradingStore } from './trading-store';

/**
 * Three printings of one card, which differ in id and market price. The last has no price, so it
 * counts as unpriced until a custom price is set.
 */
const [cheap, dear, unpriced] = [1.5, 20, undefined].map((market) =>
  buildCard({
    id: `printing-${market}`,
    oracle_id: 'bolt',
    name: 'Bolt',
    finishes: ['nonfoil'],
    prices: { tcgplayer: { prices: { market } } },
  }),
) as [Card, Card, Card];

describe('the trade tool', () => {
  let trades: TradeService;
  let actions: TradeActions;
  let undo: () => unknown;

  const active = () => trades.query.getActive() as Trade;
  const participant = (side: TradeSide) => active().participants[side] as TradeParticipant;
  const add = (card: Card, side: TradeSide = 0) => actions.addToTrade(Promise.resolve(card), side);
  const entriesOf = async (side: TradeSide) =>
    (await firstValueFrom(TestBed.inject(ActiveTradeService).cardsByBinderId$))[
      participant(side).targetId
    ] ?? [];
  const read = async (name: 'totalValuesById$' | 'unpricedById$', side: TradeSide) =>
    (await firstValueFrom(TestBed.inject(ActiveTradeService)[name]))[participant(side).targetId];

  /** Plays the user in the dialog of an entry. */
  function edit(
    side: TradeSide,
    entry: TradeEntry | undefined,
    act: (edit: EntryEdit) => CardPickerOutcome,
  ) {
    // No dialog opens: the callback gets the EntryEdit meant for the dialog's template, changes
    // it, and its return value stands for the user's choice.
    vi.spyOn(TestBed.inject(CardPickerService), 'chooseCard').mockImplementation(async (props) =>
      act((props?.templateDetailsEditContext as { edit: EntryEdit }).edit),
    );
    return actions.tradeItemClicked(active(), participant(side), entry as TradeEntry);
  }

  beforeEach(async () => {
    vi.useFakeTimers();
    await startCollection();
    const populater = TestBed.inject(CardPopulater);
    vi.spyOn(populater, 'populate').mockReturnValue(of([cheap, dear, unpriced]));
    vi.spyOn(populater, 'get').mockReturnValue(of(cheap));
    // Keeps the callback instead of showing a toast, so a test can call undo as the user would.
    vi.spyOn(TestBed.inject(UndoToastService), 'displayUndo').mockImplementation(
      async (_message, callback) => void (undo = callback),
    );
    trades = TestBed.inject(TradeService);
    actions = TestBed.inject(TradeActions);
  });
  afterEach(() => vi.useRealTimers());

  it('divides a row 70 pixels right of its centre', () => {
    // The centre is at 100 + 400 / 2 = 300, so 370 still belongs to side 0 and 371 is the first
    // pixel of side 1.
    expect([370, 371].map((x) => sideOfTap({ left: 100, width: 400 }, x))).toEqual([0, 1]);
  });

  it('makes one trade for two calls, and a new one when a binder is lost', async () => {
    await Promise.all([trades.ensureActiveTradeExists(), trades.ensureActiveTradeExists()]);
    const first = active().id;
    TestBed.inject(CollectionStore).remove(participant(1).targetId);
    await add(cheap, 1);
    expect(trades.query.getValue().ids).toHaveLength(1);
    expect(active().id).not.toBe(first);
    expect(await entriesOf(1)).toHaveLength(1);
  });

  it.each([false, true])(
    'finds the trade of an expired sign-in by its edited binder, an empty one made meanwhile: %s',
    async (hasAnother) => {
      await add(cheap, 0);
      const { id } = active();
      TestBed.inject(CollectionStore).remove(participant(1).targetId);
      // The binder with the card is all that is left to find the trade by, since the empty binder
      // and the trade record are gone.
      TestBed.inject(TradingStore).removeAll();
      if (hasAnother) trades.setActive((await trades.createNewTrade()).id);
      await trades.ensureActiveTradeExists();
      expect(trades.query.getValue().ids).toEqual([id]);
      expect([await entriesOf(0), await entriesOf(1)].map((list) => list.length)).toEqual([1, 0]);
      // One binder per side: the lost one is made anew, and those of the empty trade are gone.
      expect(TestBed.inject(CollectionService).query.getCount()).toBe(2);
    },
  );

  it('adds nothing for a card without a record, and says so', async () => {
    const notify = vi.spyOn(TestBed.inject(PromptsService), 'notifyMessage');
    notify.mockResolvedValue({} as HTMLIonToastElement);
    await actions.addToTrade(Promise.resolve(undefined), 0);
    expect(notify).toHaveBeenCalledOnce();
    expect(trades.query.getActive()).toBeUndefined();
  });

  it('keeps the last moment edits of a deleted entry for its undo, in US dollars', async () => {
    await choosePrices({ currency: 'SEK' });
    await add(cheap);
    await edit(0, (await entriesOf(0))[0], (dialog) => {
      // Three taps of -5 add up to -15. The 25 is typed in kronor and stored as 2.5, so the rate
      // in this test is 10 kronor to the dollar.
      for (let tap = 0; tap < 3; tap++) dialog.adjustPercent(-5);
      dialog.typePrice(25);
      return { delete: true, selected: cheap };
    });
    expect(await entriesOf(0)).toEqual([]);
    undo();
    expect(await entriesOf(0)).toMatchObject([
      { details: { customPrice: 2.5, percentAdjust: -15 } },
    ]);
  });

  it('neither lists nor sends its binders', async () => {
    await add(cheap);
    const collection = TestBed.inject(CollectionService);
    // Gives a delayed sync ten seconds of fake time to send something.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await firstValueFrom(collection.query.selectActiveBinders$)).toEqual([]);
    expect(mockHttp.pending().filter((line) => line.startsWith('PUT'))).toEqual([]);
  });

  it('values each side as the plain sum over its priced entries, whatever is done to them', async () => {
    const priceOf = (card: Card) => TestBed.inject(PriceContext).priceOf(card).price ?? 0;
    // Guards the model: if prices were missing here, both sides of the comparison could be 0 and
    // prove nothing.
    expect(priceOf(dear)).toBe(20);
    const steps = fc.record({
      kind: fc.constantFrom('add', 'edit', 'cancel', 'delete'),
      side: fc.constantFrom<TradeSide>(0, 1),
      card: fc.constantFrom(cheap, dear, unpriced),
      quantity: fc.integer({ min: 1, max: 9 }),
      custom: fc.constantFrom(-1, 0, 2.5),
      points: fc.constantFrom(-5, 5),
    });
    const play = fc.property(fc.array(steps, { maxLength: 12 }), async (course) => {
      // The runs share one set of services, so each starts by emptying the trade that the run
      // before it filled.
      await trades.ensureActiveTradeExists();
      trades.clearActive();
      const model = new Map<
        string | undefined,
        { side: number; card: Card; quantity: number; custom: number; percent: number }
      >();
      for (const { kind, side, card, quantity, custom, points } of course) {
        if (kind === 'add') await add(card, side);
        const entries = await entriesOf(side);
        const added = entries.find(({ refId }) => !model.has(refId));
        // The quantity also picks the entry: 5 with three entries takes index 2. On an empty side
        // the index is NaN, so there is no entry and the step is skipped below.
        const entry = entries[quantity % entries.length];
        const held = model.get(entry?.refId);
        if (added) model.set(added.refId, { side, card, quantity: 1, custom: 0, percent: 0 });
        if (added || !held) continue;
        await edit(side, entry, (dialog) => {
          dialog.typePrice(custom);
          dialog.adjustPercent(points);
          return kind === 'cancel' ? {} : { selected: card, quantity, delete: kind === 'delete' };
        });
        const chosen = kind === 'edit' && { card, quantity };
        // The typed price and percentage stay even when the dialog is cancelled, while card and
        // quantity change only on an edit. Percentages add up over the steps.
        model.set(entry?.refId, { ...held, ...chosen, custom, percent: held.percent + points });
        if (kind === 'delete') model.delete(entry?.refId);
      }
      for (const side of [0, 1] as const) {
        let [total, left] = [0, 0];
        for (const one of [...model.values()].filter((one) => one.side === side)) {
          // A custom price counts only above 0, so -1 and 0 fall back to the card's price. Two
          // dear cards at -5 percent give 20 * 2 * 0.95 = 38.
          const price = one.custom > 0 ? one.custom : priceOf(one.card);
          total += price * one.quantity * (1 + one.percent / 100);
          // Counts copies, not entries: three unpriced copies in one entry add 3.
          if (!price) left += one.quantity;
        }
        expect(await read('totalValuesById$', side)).toBeCloseTo(total);
        expect(await read('unpricedById$', side)).toBe(left);
      }
    });
    await fc.assert(play, { numRuns: 40 });
  });
});
