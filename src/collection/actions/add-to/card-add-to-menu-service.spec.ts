/*
 * Runs the add and move menu against real binder and deck stores, with only the pickers replaced
 * by mocks. Each test sets up a source and a target binder, decides what the picker will answer,
 * taps an entry of the menu and then reads the stored entries and the toast. A few tests call
 * CardAddToOperations directly, where the menu would add nothing to the case.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { type CardLike, listify } from '#cards/core';
import { sumQuantities } from '#collection/core';
import { buildSavedBinder } from '#collection/core/testing';
import { TEST_USER_ID } from '#core/testing';
import { areBindersDifferent, type DeckCard } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { DeckPickerService } from '#decks/picker';
import { BinderPickerService, type BinderPickerResult } from '../picker';
import { BEAR, OLD_BEAR, PLAIN, SHOCK, startBinderActions } from '../testing';
import { CardAddToMenuService } from './card-add-to-menu-service';
import { CardAddToOperations } from './card-add-to-operations';

/**
 * Details that differ from a plain entry in each field, so that a lost or replaced one shows up in
 * the comparison.
 */
const PAID = { finish: 'foil', priceAcquired: 6, notes: 'Gift' } as const;
/**
 * The id is that of the first binder which start() builds, the one that holds the source cards.
 */
const SOURCE = { id: 'binder', type: 'binder' } as const;

async function start(source: DeckCard[], target: DeckCard[] = []) {
  // With a line, a move would wait for the news of other devices.
  const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  onTestFinished(() => line.mockRestore());
  // The second binder is a wants list called "wishes". Its id, name and type appear in the labels
  // and messages that the tests expect.
  const bench = await startBinderActions(
    buildSavedBinder(TEST_USER_ID, source),
    buildSavedBinder(TEST_USER_ID, target, { id: 'target', name: 'wishes', type: 'wants' }),
  );
  const picker = vi.spyOn(TestBed.inject(BinderPickerService), 'chooseBinder');
  // The target is read when pick() is called, not when the picker opens. A test can therefore
  // delete the binder afterwards and still have the picker return it.
  const pick = (choice: Partial<BinderPickerResult>) =>
    picker.mockResolvedValue({ selected: bench.stored('target'), ...choice });
  // Shortens an entry to quantity, id and finish, such as "2 bear foil".
  const held = (id: string) =>
    bench.entries(id).map(({ id, quantity, details }) => `${quantity} ${id} ${details?.finish}`);
  return { ...bench, menu: TestBed.inject(CardAddToMenuService), picker, pick, held };
}

describe('adding', () => {
  it('offers the recent binder of each type, but not the origin', async () => {
    const { menu, overlays } = await start([]);
    // The origin is the source binder, so only the wants list is left as a quick target. No deck
    // exists, hence no quick entry for one.
    await menu.showAddToMenu(BEAR, { origin: { id: 'binder' }, buttons: [{ text: 'Buy' }] });
    expect((await overlays.top('actionSheet')).labels.join('|')).toBe(
      'Buy|Add to Binder|Add to Deck|Add to Wants: Wishes|Cancel',
    );
  });

  it('reduces the finish to one that the chosen printing has', async () => {
    const { menu, pick, choose, held, toast } = await start([]);
    // The old printing has no foil, so the finish asked for becomes nonfoil. The toast then counts
    // the two copies that were added.
    pick({ version: OLD_BEAR, finish: 'foil', quantity: 2 });
    await menu.showAddToMenu(BEAR);
    await choose('Add to Binder');
    expect(held('target')).toEqual(['2 old-bear nonfoil']);
    expect(await toast()).toBe('Added (2) Bear to wishes.');
  });

  it("merges several cards by their own finish, else by the picker's", async () => {
    const nonfoil = { details: { finish: 'nonfoil' } } as const;
    // The target starts with one nonfoil Bear. The four without a finish take the picker's nonfoil
    // and join it, which makes 5, while the two foils keep their own finish and form a second
    // entry. The Shock with quantity 0 adds nothing.
    const { menu, pick, choose, held } = await start([], [buildEntry('Bear', 1, nonfoil)]);
    pick({ finish: 'nonfoil', merge: 'merge' });
    const foil = buildEntry('Bear', 2, { details: PAID });
    await menu.showAddToMenu([foil, buildEntry('Bear', 4), buildEntry('Shock', 0)]);
    await choose('Add to Binder');
    expect(held('target')).toEqual(['5 bear nonfoil', '2 bear foil']);
  });

  it.each([
    ['merge', { finish: 'nonfoil', notes: 'Mine', priceAcquired: 6 }],
    ['overwrite', PAID],
  ] as const)('lays details over an entry of a deck with "%s"', async (merge, details) => {
    // Only the deck made below matters here, so both binders may stay as they are.
    const { decks } = await start([]);
    const main = [buildEntry('Bear', 1, { details: { finish: 'nonfoil', notes: 'Mine' } })];
    const { id } = decks.createDeck({ main });
    // The entry has no quantity and the choice is empty, so one copy is added and the total goes
    // from 1 to 2. With "merge" the deck's finish and notes stay and only the missing price is
    // filled in. With "overwrite" the offered details replace them.
    const offered = [{ card: BEAR, entry: { ...BEAR, details: PAID } }];
    TestBed.inject(CardAddToOperations).transfer(offered, {}, { id, type: 'deck', merge });
    expect(decks.query.getEntity(id)?.main).toEqual([{ ...main[0], quantity: 2, details }]);
  });
});

describe('moving', () => {
  it('moves no more than the source holds now, with the details that it stores', async () => {
    const bears = buildEntry('Bear', 2, { details: PAID });
    const { menu, picker, pick, choose, entries, toast, undo } = await start([bears]);
    pick({ quantity: 5 });
    // The card passed in is out of date on purpose: it claims 5 copies and no details. The source
    // holds 2 foils, so 2 arrive with the stored details.
    await menu.showMoveToMenu({ ...BEAR, ...bears, quantity: 5, details: {} }, SOURCE);
    await choose('Move to Binder');
    // A finish from the picker would replace the foil.
    expect(picker.mock.lastCall?.[0]).toMatchObject({ showFinishSelect: false });
    expect(entries()).toEqual([]);
    expect(entries('target')).toMatchObject([{ quantity: 2, details: PAID }]);
    expect(await toast()).toBe('Moved (2) Bear to wishes.');

    await undo();
    // The comparison with the original entry also covers its details and refId, so an undo has to
    // restore the entry and not build a similar one.
    expect([entries(), entries('target')]).toEqual([[bears], []]);
  });

  it('changes nothing if the entry or the target has gone while the picker was open', async () => {
    const bears = buildEntry('Bear', 2);
    const { menu, pick, choose, entries, toast, collection, stored } = await start([bears]);
    pick({ quantity: 1 });
    // No entry of the source has this refId, so no copy is taken and the target must stay empty
    // too.
    await menu.showMoveToMenu({ ...bears, refId: 'gone' }, SOURCE);
    await choose('Move to Binder');
    expect(await toast()).toBe('Card to move could not be found in source binder.');

    await menu.showMoveToMenu(bears, SOURCE);
    // The menu is already open, and the mocked picker still answers with the deleted binder. The
    // service has to look the target up again before it takes anything from the source.
    await collection.deleteBinder(stored('target'));
    await choose('Move to Binder');
    expect(await toast()).toBe('wishes no longer exists. Nothing was changed.');
    expect([entries(), entries('target')]).toEqual([[bears], []]);
  });

  it('leaves moved cards where they are if their source is deleted before the undo', async () => {
    const bears = buildEntry('Bear', 2);
    const { menu, pick, choose, entries, toast, undo, collection, stored } = await start([bears]);
    pick({ quantity: 2 });
    await menu.showMoveToMenu(bears, SOURCE);
    await choose('Move to Binder');
    // Undoing now would take the cards out of the target with no source to return them to, so the
    // undo is refused and the two copies stay.
    await collection.deleteBinder(stored());
    await undo();
    expect(await toast()).toBe('The source binder no longer exists. Nothing was changed.');
    expect(entries('target')).toMatchObject([{ quantity: 2 }]);
  });

  it('warns that a deck does not count as inventory, though the binder never said it does', async () => {
    const { menu, choose, decks } = await start([buildEntry('Bear')]);
    const deck = decks.createDeck({});
    // The empty answer names no deck. The test needs only the options that the picker was called
    // with.
    const picker = vi.spyOn(TestBed.inject(DeckPickerService), 'chooseDeck').mockResolvedValue({});
    await menu.showMoveToMenu(buildEntry('Bear'), SOURCE);
    await choose('Move to Deck');
    // Calls the showWarning callback that the menu handed to the picker, for the same deck with
    // and without inventoryEnabled.
    const warn = (inventoryEnabled?: boolean) =>
      picker.mock.lastCall?.[0]?.showWarning?.({ ...deck, inventoryEnabled }, 'main', BEAR, 'foil');
    expect([warn(), warn(true)]).toEqual([expect.stringContaining('REMOVED'), undefined]);
  });

  it('keeps the copies of each printing, and an undo keeps an edit made in between', async () => {
    const { collection, decks, stored } = await start([]);
    const operations = TestBed.inject(CardAddToOperations);
    const cards = [BEAR, OLD_BEAR, SHOCK, PLAIN];
    // The copies asked for range from 0 to 6 and those held from 1 to 4, so a line can ask for
    // none, for some, or for more than there are.
    const line = fc.record({
      card: fc.constantFrom(...cards),
      quantity: fc.integer({ min: 1, max: 4 }),
      asked: fc.integer({ min: 0, max: 6 }),
      finish: fc.constantFrom('foil', 'nonfoil', undefined),
    });
    const side = fc.record({ type: fc.constantFrom('deck', 'binder'), lines: fc.array(line) });
    const merge = fc.constantFrom('append', 'merge', 'overwrite');

    // Gives decks and binders the same small interface. read() goes back to the store at each
    // call, as a list returned earlier would not show later edits.
    const create = async (type: 'deck' | 'binder', main: DeckCard[]) => {
      const { id } =
        type === 'deck'
          ? decks.createDeck({ main })
          : await collection.createBinder({ cards: buildSavedBinder('', main).cards });
      const read = () =>
        type === 'deck' ? (decks.query.getEntity(id)?.main ?? []) : listify(stored(id).cards);
      // This printing is not among the cards that totals() counts, and its own refId lets it be
      // filtered out again. It shares the oracle_id of BEAR.
      const addOther = () => {
        const other = { id: 'third-bear', oracle_id: BEAR.oracle_id, refId: 'other' };
        if (type === 'deck') decks.updateDeckCardAdd(id, 'main', other, 1);
        else collection.updateBinderCardAdd(id, other, 1);
      };
      return { id, type, read, addOther };
    };
    const totals = (all: CardLike[]) =>
      cards.map((card) => sumQuantities(all.filter(({ id }) => id === card.id)));
    const asBinder = (all: DeckCard[]) => buildSavedBinder('', all);

    await fc.assert(
      fc.property(side, side, merge, async (source, target, merge) => {
        const [leaving = [], waiting = []] = [source, target].map(({ lines }) =>
          lines.map(({ card: { id, oracle_id }, quantity, finish }, n): DeckCard => {
            return {
              id,
              oracle_id,
              refId: `ref-${n}`,
              quantity,
              details: finish ? { finish } : {},
            };
          }),
        );
        const [from, to] = [await create(source.type, leaving), await create(target.type, waiting)];
        // The refId repeats the position of the line, which ties each offered entry to the stored
        // one it was made from.
        const offered = source.lines.map(({ card, asked }, n) => ({
          card,
          entry: { ...card, refId: `ref-${n}`, quantity: asked },
        }));

        const { copies, undo } = operations.transfer(
          offered,
          { quantity: 5 },
          { ...to, merge },
          from,
        );
        expect(totals([...from.read(), ...to.read()])).toEqual(totals([...leaving, ...waiting]));
        expect(sumQuantities(to.read())).toBe(sumQuantities(waiting) + copies);

        from.addOther();
        to.addOther();
        undo();
        for (const [list, before] of [
          [from, leaving],
          [to, waiting],
        ] as const) {
          const rest = list.read().filter(({ refId }) => refId !== 'other');
          expect(list.read()).toHaveLength(before.length + 1);
          expect(areBindersDifferent(asBinder(rest), asBinder(before))).toBe(false);
        }
      }),
      { numRuns: 60 },
    );
  });
});
