/*
 * Tests SynergyDraft and SynergyHistory together, with the toast, the prompts and the search
 * client replaced by stubs. The stubs write to variables that each test reads: the last undo
 * callback and the messages of failures. Switching isOnline to false makes the next saves fail.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { type Card, CardSearchClient, type CardSynergy } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { PromptsService, UndoToastService } from '#ui';
import { SynergyDraft } from './synergy-draft';
import { SynergyHistory } from './synergy-history';

const card = (name: string): Card => buildCard({ id: name, oracle_id: name, name });

describe('rating a synergy', () => {
  let draft: SynergyDraft;
  let history: SynergyHistory;
  let undo: (() => unknown) | undefined;
  let isOnline: boolean;
  let failures: unknown[];

  // One character for each slot, with a dash for an empty one, so that an order of cards reads as
  // a word.
  const names = () =>
    draft
      .slots()
      .map((slotted) => slotted?.name ?? '-')
      .join('');

  beforeEach(() => {
    [undo, isOnline, failures] = [undefined, true, []];
    const displayUndo = (_message: string, callback: () => unknown) => (undo = callback);
    const notifyMessage = ({ message }: { message: string }) => failures.push(message);
    // A reply whose doc is null stands for a save that failed.
    const saveSynergy = (doc: CardSynergy) => of({ doc: isOnline ? doc : null });
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        SynergyDraft,
        SynergyHistory,
        { provide: UndoToastService, useValue: { displayUndo } },
        { provide: PromptsService, useValue: { notifyMessage } },
        { provide: CardSearchClient, useValue: { saveSynergy } },
      ],
    });
    draft = TestBed.inject(SynergyDraft);
    history = TestBed.inject(SynergyHistory);
    draft.setSubject(card('S'));
    // Runs pending effects, so that each test starts from a settled draft.
    TestBed.tick();
  });

  it('fills the slots in turn, never replaces a locked subject, and undoes only the pick', async () => {
    draft.disableFirst.set(true);
    // The second A and the S change nothing, as both are already in a slot. C completes SABC, and
    // D then takes the place of A, because the locked S is passed over.
    for (const name of 'ABASCD') draft.onCardSelected(card(name));
    draft.onCardUnselected(card('S'));
    expect(names()).toBe('SDBC');

    draft.setRating(2);
    await history.save();
    // This callback belongs to the pick of D. It brings A back but leaves the rating that was
    // saved in between in the history.
    undo?.();
    expect([names(), history.records().length, history.addedCount()]).toEqual(['SABC', 1, 1]);
  });

  it('keeps an unlocked subject for an edit, and holds the score within its range', () => {
    draft.reset([card('A'), card('S')], 99);
    expect([names(), draft.rating()]).toEqual(['SA', 5]);
    draft.reset();
    expect([names(), draft.rating()]).toEqual(['', 0]);
  });

  it('lists a rating once however often it is changed, and a neutral one not at all', async () => {
    const scores = [];
    // The second 0 saves a neutral score when nothing is listed any more.
    for (const score of [3, -1, 0, 0]) {
      draft.reset([card('S'), card('A')], score);
      await history.save();
      scores.push(history.records().map((record) => record.score));
    }
    expect([scores, history.addedCount()]).toEqual([[[3], [-1], [], []], 2]);
  });

  it('leaves the history alone after a failed save, removal or undo, and says so', async () => {
    draft.reset([card('A')], 3);
    await history.save();
    // Saved while online, so there is one record that the failures below must not touch.
    const record = history.records()[0] as CardSynergy;
    isOnline = false;
    await history.save();
    await history.removeSynergy(record);
    expect([history.records(), undo]).toEqual([[record], undefined]);

    isOnline = true;
    await history.removeSynergy(record);
    isOnline = false;
    // The removal went through, so its undo is what fails here, and the list stays empty. With the
    // failed save and the failed removal that makes three messages.
    await undo?.();
    expect(history.records()).toEqual([]);
    expect(failures).toHaveLength(3);
  });
});
