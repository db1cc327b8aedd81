/*
 * Covers how changed card details are put into words, and how single changes are taken back and
 * restored again. The revert tests run against a real collection that starts with one saved
 * binder, edit it, revert through `BinderReverts`, and then call the undo that was handed to the
 * toast. Each makes a further edit before that undo, to prove that the undo touches only its own
 * part.
 */
import { TestBed } from '@angular/core/testing';
import { listify } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import type { Binder } from '#collection/core';
import { buildBinder, buildSavedBinder, startCollection } from '#collection/core/testing';
import { TEST_USER_ID } from '#core/testing';
import { BinderPatch } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { UndoToastService } from '#ui';
import { cardChanges } from './binder-changes';
import { BinderReverts } from './binder-reverts';

const BOLT = buildEntry('Bolt', 2, {
  details: { finish: 'nonfoil', priceAcquired: 12.5, notes: 'From Ann' },
});
const ELF = buildEntry('Elf', 1, { details: { finish: 'nonfoil' } });
/**
 * Another printing of Bolt with an id of its own. It comes only in foil, whereas the stored Bolt
 * is nonfoil.
 */
const REPRINT = buildCard({ id: 'reprint', name: 'Bolt', finishes: ['foil'] });

describe('the changes of a binder', () => {
  it('gives a price as two whole amounts, and only notes in pieces', () => {
    const head = buildBinder([BOLT]);
    const binder = buildBinder([
      { ...BOLT, details: { ...BOLT.details, priceAcquired: 13.5, notes: 'From Ann, 2020' } },
    ]);
    // The map of cards can be empty, because only the texts of the details are checked and these
    // come from the entries.
    const [change] = cardChanges(BinderPatch.diff(binder, head), binder, head, new Map());
    expect(change?.details).toEqual([
      {
        key: 'notes',
        pieces: [
          [0, 'From Ann'],
          [1, ', 2020'],
        ],
      },
      {
        key: 'priceAcquired',
        pieces: [
          [-1, '12.5'],
          [1, '13.5'],
        ],
      },
    ]);
  });

  describe('reverted', () => {
    beforeEach(() => vi.useFakeTimers());
    afterEach(() => vi.useRealTimers());

    async function start() {
      const { collection } = await startCollection({
        remote: [buildSavedBinder(TEST_USER_ID, [BOLT, ELF])],
      });
      // The toast is stubbed, so its second argument, the undo callback, can be called by the test
      // itself.
      const toast = vi.spyOn(TestBed.inject(UndoToastService), 'displayUndo').mockResolvedValue();
      const stored = () => collection.query.getEntity('binder') as Binder;
      // Sorting makes the comparison independent of the order in which the entries are stored.
      const copies = () =>
        listify(stored().cards)
          .map(({ id, quantity }) => `${quantity} ${id}`)
          .sort();
      const undo = () => toast.mock.lastCall?.[1]();
      return { collection, stored, copies, undo, reverts: TestBed.inject(BinderReverts) };
    }

    // A changed printing shows up as two rows, the old and the new one. A tap on either must bring
    // back the same entry.
    it.each([BOLT.id, REPRINT.id])(
      'takes back a change of printing from the row "%s"',
      async (id) => {
        const { collection, copies, undo, reverts } = await start();
        collection.updateBinderCardVersion('binder', BOLT, REPRINT);
        reverts.undoChangesCard('binder', { ...BOLT, id });
        expect(copies()).toEqual(['1 elf', '2 bolt']);
        expect(collection.isDirty('binder')).toBe(false);

        // Made after the revert, so the undo must bring back the reprint and still leave the 4
        // Elves alone.
        collection.updateBinderCardQuantity('binder', ELF, 4);
        undo();
        expect(copies()).toEqual(['2 reprint', '4 elf']);
      },
    );

    it('takes back a field that the saved binder lacks, and its undo keeps later edits', async () => {
      const { collection, stored, undo, reverts } = await start();
      collection.updateBinder({ id: 'binder', description: 'Rares' });
      reverts.undoChangesDetail('binder', 'description');
      // The saved binder has no description, so the revert has to clear the field and not just
      // skip it.
      expect(stored().description).toBeUndefined();

      collection.updateBinder({ id: 'binder', name: 'Renamed' });
      undo();
      expect(stored()).toMatchObject({ name: 'Renamed', description: 'Rares' });
    });
  });
});
