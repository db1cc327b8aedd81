/*
 * Checks what edits of entries do to a stored binder and to the view's selection. A case puts a
 * binder into a signed-out collection, calls its operations, and reads the store again, since an
 * edit puts a new object there and leaves the earlier one as it was. Return values are checked
 * beside the store, because they tell what was really changed, which can be less than was asked
 * for.
 */
import { indexify, listify } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { buildEntry } from '#decks/core/testing';
import type { Binder } from '../records';
import { buildBinder, startCollection } from '../testing';

const bolt = buildEntry('Bolt', 2, { details: { finish: 'foil', notes: 'signed' } });
const bear = buildEntry('Bear', 3, { details: { finish: 'nonfoil' } });

async function start(cards: Binder['cards'] = indexify([bolt, bear])) {
  const { collection, errors } = await startCollection({ signedIn: false });
  // The total of 99 does not fit the 5 copies in the default cards, so a later total of 7 can only
  // come from counting the entries again, not from adding 2 to the old total.
  collection.store.put(buildBinder([], { cards, totalCards: 99 }));
  const stored = () => collection.query.getEntity('binder') as Binder;
  return { collection, errors, stored, entries: () => listify(stored().cards) };
}

describe("the edits of a binder's entries", () => {
  // With the clock pinned, the `added` time of a new entry is an exact string that can be
  // compared.
  beforeEach(() => void vi.useFakeTimers({ now: new Date('2025-05-05') }));
  afterEach(() => vi.useRealTimers());

  it('add an entry without the fields of its card, once, and leave the other cards shared', async () => {
    const { collection, stored, entries } = await start();
    const before = stored();
    const added = collection.updateBinderCardAdd('binder', buildCard({ name: 'Elf' }), 2);
    expect(entries().at(-1)).toEqual({
      id: 'elf',
      oracle_id: 'oracle-elf',
      refId: added?.refId,
      quantity: 2,
      details: { added: '2025-05-05T00:00:00.000Z' },
    });
    expect(stored().totalCards).toBe(7);
    // Identity matters here: a card that the edit did not touch keeps its very object, while the
    // binder read before the edit still holds 2 entries.
    expect(stored().cards['oracle-bolt']).toBe(before.cards['oracle-bolt']);
    expect(listify(before.cards)).toHaveLength(2);

    const after = stored();
    // The refId of `bolt` is in the binder already, so its entry is given back and the 5 copies
    // are not added.
    expect(collection.updateBinderCardAdd('binder', bolt, 5)).toMatchObject({ refId: bolt.refId });
    expect(collection.updateBinderCardAdd('binder', buildCard({ name: 'Imp' }), 0)).toBeNull();
    expect(stored()).toBe(after);
  });

  it('report the change that was really made, and leave no empty keys', async () => {
    const { collection, stored } = await start();
    const change = (delta: number) =>
      collection.updateBinderCardQuantityDifference('binder', bolt, delta);
    // Taking 3 from 2 copies stops at 0, so the reported delta is -2, and the emptied card loses
    // its key.
    expect(change(-3)).toEqual({ delta: -2, original: 2, refId: bolt.refId });
    expect(Object.keys(stored().cards)).toEqual(['oracle-bear']);
    expect(change(-1)).toMatchObject({ delta: 0, original: 0 });
    // The entry is gone by now, so a positive delta creates it again under the refId of the given
    // card.
    expect(change(4)).toEqual({ delta: 4, original: 0, refId: bolt.refId });
    expect(collection.updateBinderCardQuantity('binder', bear, 5)).toBe(2);
    expect(stored().totalCards).toBe(9);
    expect(collection.updateBinderCardQuantity('binder', bear, 0)).toBe(-5);
    expect(collection.updateBinderCardRemove('binder', bolt)).toBe(4);
    expect(stored()).toMatchObject({ totalCards: 0 });
    expect(stored().cards).toEqual({});
    // A difference for an unknown binder throws, whereas setting a quantity there would give 0.
    expect(() => collection.updateBinderCardQuantityDifference('gone', bolt, 1)).toThrow(
      'Could not find binder with id gone',
    );
  });

  it('merge and clear details, and move an entry to a finish that its new printing has', async () => {
    const { collection, stored, entries } = await start();
    collection.updateBinderCardDetails(
      'binder',
      bolt,
      { notes: null, language: 'de' },
      { deleteNils: true },
    );
    // The new printing has no foil, so the entry cannot keep its finish and becomes nonfoil,
    // although etched is listed first.
    const next = buildCard({ name: 'Bolt', id: 'old-bolt', finishes: ['etched', 'nonfoil'] });
    const moved = collection.updateBinderCardVersion('binder', bolt, next);
    expect(moved).toEqual({
      ...bolt,
      id: 'old-bolt',
      details: { finish: 'nonfoil', language: 'de' },
    });
    expect(entries()).toEqual([bear, moved]);
    expect(stored().totalCards).toBe(5);
  });

  it('remove by refId in any printing, but without one only a single entry of the printing', async () => {
    const { collection, entries } = await start({
      ...indexify([bear]),
      'oracle-bolt': { bolt: [{ quantity: 1 }, { quantity: 2 }], 'old-bolt': [{ quantity: 4 }] },
    });
    // The bear is found by refId despite its other printing. Without a refId only the first of the
    // two `bolt` entries goes, so 3 + 1 copies are removed.
    const removed = collection.updateBinderCardRemoveMany('binder', [
      { ...bear, id: 'another-printing' },
      { id: 'bolt', oracle_id: 'oracle-bolt' },
    ]);
    expect(removed).toEqual({ totalCardsRemoved: 4, totalEntriesRemoved: 2 });
    const refId = expect.any(String);
    expect(entries()).toMatchObject([
      { quantity: 2, refId },
      { quantity: 4, refId },
    ]);
  });

  it('repair shared and missing refIds and old finishes at once, but never over edits', async () => {
    const { collection, stored, entries, errors } = await start({
      'oracle-bolt': {
        bolt: [{ ...bolt }, { quantity: 1, foil: true }, { quantity: 0 }],
        'old-bolt': [{ ...bolt, quantity: 7 }],
      },
    });
    // A pending edit must hold the repair back, because the repair commits the binder and would
    // commit the new name with it.
    collection.updateBinder({ id: 'binder', name: 'Edited' });
    const edited = stored();
    collection.fixIssues(edited);
    expect(stored()).toBe(edited);

    collection.discardChanges('binder');
    collection.fixIssues(stored());
    expect(entries()).toMatchObject([
      { id: 'bolt', quantity: 2 },
      { id: 'bolt', quantity: 1, details: { finish: 'foil' } },
      { id: 'bolt', quantity: 7 },
    ]);
    expect(entries()[1]).not.toHaveProperty('foil');
    // Three distinct refIds and that of `bolt` make 4. A missing one is read as that of `bolt`,
    // and a kept one would equal it, so either would lower the size.
    expect(new Set(entries().map(({ refId }) => refId ?? bolt.refId)).add(bolt.refId).size).toBe(4);
    // The repair is committed, hence not dirty as an edit, but signed out it still waits to be
    // sent.
    expect([collection.isDirty('binder'), collection.query.getSyncState('binder')]).toEqual([
      false,
      'DIRTY',
    ]);
    collection.fixIssues(stored());
    expect(errors.map(String)).toEqual([
      'Error: MONITOR: Invalid binder entries were corrected (invalid).',
      'Error: MONITOR: Invalid binder details were corrected (finishes).',
    ]);
  });

  it('repair a binder whose only fault is a missing refId', async () => {
    const { collection, stored, entries } = await start({
      o: { p: [{ quantity: 1, details: {} }] },
    });
    collection.fixIssues(stored());
    expect(entries()[0]?.refId).toBeTruthy();
  });

  it('keep a selection, whose quantities never go below 0', async () => {
    const { collection } = await start();
    const selection = () => collection.query.ui.getEntity('binder')?.selectedCards;
    const quantities = () =>
      [bolt, bear].map((card) => collection.getSelectedQuantity(selection(), card));
    collection.toggleCardSelected('binder', selection(), bolt);
    collection.setSelected('binder', selection(), bear, { quantity: 1 });
    // 2 - 3 would be below 0, so the selected quantity stays 2 instead of being cut to 0.
    collection.updateSelectedQuantityDifference('binder', selection(), bolt, -3);
    expect(quantities()).toEqual([2, 1]);
    // 1 - 1 gives 0, which takes the bear out of the selection.
    collection.updateSelectedQuantityDifference('binder', selection(), bear, -1);
    collection.toggleCardSelected('binder', selection(), { ...bolt, id: 'moved-since' });
    expect(selection()).toEqual({});
  });
});
