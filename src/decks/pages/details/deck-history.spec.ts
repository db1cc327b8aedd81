/*
 * Runs the draft and the history of one deck together against a real deck store, with the server's
 * replies, syncing and prompts replaced by stubs. `open` stores a deck and answers the first
 * request for its history; a test then moves between versions with `goBackTo` and supplies later
 * histories with `answer`. The order matters, since the history refuses to apply anything while it
 * waits for a reply or doesn't match the deck. The last cases test `takeCard` alone, without that
 * setup.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import * as fc from 'fast-check';
import { Subject, of } from 'rxjs';
import { SyncState } from '#core';
import { TEST_USER_ID } from '#core/testing';
import { type Deck, type DeckChange, DeckPatch, DecksClient, DeckSync } from '#decks/core';
import { buildEntry, buildSavedDeck, startDecks } from '#decks/core/testing';
import { ActionCancelledError, PromptsService, UndoToastService } from '#ui';
import { DeckDraft } from './deck-draft';
import { DeckHistory } from './deck-history';
import { takeCard } from './deck-versions';

const saveOf = (version: number, fields: Partial<Deck>) =>
  buildSavedDeck(TEST_USER_ID, { version, ...fields });
/**
 * The version is also the number of copies, so version 2 holds two Shocks and the cards alone tell
 * which version a deck is at.
 */
const withShocks = (version: number) => saveOf(version, { main: [buildEntry('Shock', version)] });

/** The history that the back end records for these saves. */
function changesOf(saves: Deck[]): DeckChange[] {
  // Each change is the diff between a save and the one before it; the first has no predecessor.
  // The list is then reversed, so the newest comes first.
  return saves
    .map((deck, index) => ({
      id: `v${deck.version}`,
      version: deck.version,
      diff: DeckPatch.diff(deck, saves[index - 1]),
    }))
    .reverse() as DeckChange[];
}

/**
 * The stored deck is the last save unless a test passes another one, to put deck and history out
 * of step.
 */
async function open(saves: Deck[], stored = saves.at(-1)!) {
  const verifyProceed = vi.fn(async () => undefined);
  /** Answers "Yes" to the question about the ideas. */
  const promptChoice = vi.fn(async () => undefined);
  const { decks } = await startDecks({
    providers: [
      DeckDraft,
      DeckHistory,
      { provide: ActivatedRoute, useValue: { paramMap: of(convertToParamMap({ id: 'deck' })) } },
      { provide: PromptsService, useValue: { verifyProceed, promptChoice } },
      { provide: UndoToastService, useValue: { displayUndo: vi.fn() } },
    ],
  });
  const sync = vi.spyOn(TestBed.inject(DeckSync), 'requestSync').mockResolvedValue();
  // A subject rather than a fixed value, so that a test decides when the history arrives and can
  // look at the state before that.
  const replies = new Subject<DeckChange[]>();
  vi.spyOn(TestBed.inject(DecksClient), 'getAllDeckChanges').mockReturnValue(replies);
  decks.storeDecks([stored]);
  const [draft, history] = [TestBed.inject(DeckDraft), TestBed.inject(DeckHistory)];
  // The first tick lets pending effects run before the reply is sent. The wait ends once the
  // history no longer reports "reloading", whatever other obstacle may remain.
  const answer = async (all: Deck[]) => {
    TestBed.tick();
    replies.next(changesOf(all));
    await vi.waitFor(() => expect(history.obstacle()).not.toBe('reloading'), { interval: 1 });
    TestBed.tick();
  };
  await answer(saves);

  // Clears the preview first, so each call starts from the same state, even for the version that
  // is already open.
  const goBackTo = async (version: number | undefined) => {
    history.previewChanges(undefined);
    history.previewChanges(`v${version}`);
    await history.applyChanges();
  };
  return { decks, draft, history, answer, goBackTo, verifyProceed, promptChoice, sync };
}

describe('the history of a deck', () => {
  it('goes back to the cards of any save, and "Undo all" to the saved copy', async () => {
    const entry = fc.record({
      name: fc.constantFrom('Shock', 'Opt', 'Duress'),
      quantity: fc.integer({ min: 1, max: 4 }),
      isReprint: fc.boolean(),
      finish: fc.constantFrom('foil' as const, undefined),
    });
    // Names are unique within a zone, so it has at most three entries. With so small a pool,
    // neighbouring saves often share a card that differs in quantity, printing or finish.
    const zone = fc.uniqueArray(entry, { selector: ({ name }) => name }).map((entries) =>
      entries.map(({ name, quantity, isReprint, finish }) => ({
        ...buildEntry(name, quantity, finish && { details: { finish } }),
        ...(isReprint && { id: `${name} reprint` }),
      })),
    );
    const course = fc.array(fc.record({ main: zone, sb: zone, maybe: zone }), {
      minLength: 55,
      maxLength: 55,
    });
    await fc.assert(
      fc.property(course, async (contents) => {
        const saves = contents.map((content, index) => saveOf(index + 1, content));
        const { draft, goBackTo } = await open(saves);
        for (const save of saves) {
          await goBackTo(save.version);
          expect(DeckPatch.diff(draft.deck(), save)).toEqual({});
        }
        await goBackTo(1);
        draft.edit({ name: 'Typed' });
        draft.undoAll();
        expect(draft.current()).toEqual(saves.at(-1));
      }),
      { numRuns: 5 },
    );
  });

  it('asks before going back only if something was edited, even if not written yet', async () => {
    const { draft, goBackTo, verifyProceed } = await open([1, 2, 3].map(withShocks));
    await goBackTo(1);
    await goBackTo(2);
    expect(verifyProceed).not.toHaveBeenCalled();
    // This name still waits in the draft's buffer, which writes after 500 milliseconds, so the
    // store doesn't have it when the next step back asks.
    draft.edit({ name: 'Typed' });
    await goBackTo(1);
    expect(verifyProceed).toHaveBeenCalledOnce();
  });

  it('replays nothing until a save has arrived, and then follows the open entry', async () => {
    const saves = [1, 2, 3].map(withShocks);
    const { decks, draft, history, answer, goBackTo } = await open(saves);
    await goBackTo(1);
    // Syncing is stubbed, so the save never leaves the device. A fresh copy of the old history
    // therefore still leaves the obstacle at "unsent".
    draft.save();
    await answer(saves);
    expect([history.obstacle(), history.difference()]).toEqual(['unsent', undefined]);

    decks.updateDeckUI('deck', { syncState: SyncState.Synced });
    expect(history.obstacle()).toBe('reloading');
    // The fourth save has the cards of the first, which is why the entry that is still open, v1,
    // shows an empty difference afterwards.
    const fourth = { ...withShocks(1), version: 4 };
    decks.storeDecks([fourth]);
    await answer([...saves, fourth]);
    expect([history.opened()?.id, history.difference()]).toEqual(['v1', {}]);
  });

  it("goes back more than once after this device's own save", async () => {
    const saves = [1, 2, 3].map(withShocks);
    // The deck has the content of the third save but is stored under version 2; the stamp below
    // supplies the 3 that makes it match the history.
    const { draft, history, answer, goBackTo } = await open(saves, { ...saves[2]!, version: 2 });
    TestBed.inject(DeckSync).writer.stamp('deck', { version: 3 });
    await answer(saves);
    await goBackTo(2);
    await answer(saves);
    expect(history.obstacle()).toBeUndefined();
    await goBackTo(1);
    expect(draft.deck()?.main).toEqual(saves[0]?.main);
  });

  it('takes nothing from a history that is ahead of the deck', async () => {
    // The deck is at version 2 and the history at 3. Both attempts below leave the deck clean, and
    // together they ask for just one sync.
    const { draft, history, goBackTo, sync } = await open([1, 2, 3].map(withShocks), withShocks(2));
    await goBackTo(1);
    history.take({ field: 'name' });
    expect([history.obstacle(), draft.isDirty()]).toEqual(['behind', false]);
    expect(sync).toHaveBeenCalledOnce();
  });

  it('counts settings that no diff holds as unsaved, unless they say the same', async () => {
    const featuredCard = { id: 'shock', oracle_id: 'oracle-shock' };
    const { decks, draft } = await open([saveOf(1, { featuredCard })]);
    // Undoing everything first makes each case start from the saved copy, so the cases don't add
    // up.
    const isUnsaved = (fields: Partial<Deck>) => {
      draft.undoAll();
      decks.updateDeck({ id: 'deck', ...fields });
      return draft.isDirty();
    };
    expect(isUnsaved({ details: { tags: ['burn', 'other'] } })).toBe(true);
    // "constructor" is also a property that plain objects inherit, so a careless lookup would find
    // a value where the saved deck has none.
    expect(isUnsaved({ details: { tagsEnabled: { constructor: false } } })).toBe(true);
    expect(isUnsaved({ private: true })).toBe(true);
    expect(isUnsaved({ featuredCard: { ...featuredCard, id: 'reprint' } })).toBe(true);
    // Spelled-out defaults say the same as missing settings, so they don't count as unsaved.
    expect(isUnsaved({ private: false, details: { tags: [], tagsEnabled: { a: true } } })).toBe(
      false,
    );
  });

  it('marks the version whose cards the deck has, if there is one', async () => {
    const { decks, history, goBackTo } = await open([1, 2, 3].map(withShocks));
    expect(history.currentId()).toBe('v3');
    await goBackTo(1);
    expect(history.currentId()).toBe('v1');
    // No version has an Opt beside its Shock, so no version is marked any more, and v1 can be
    // applied again.
    decks.updateDeckCardAdd('deck', 'main', buildEntry('Opt'), 1);
    history.previewChanges('v1');
    history.previewChanges('v1');
    expect([history.currentId(), history.canApplyChanges()]).toEqual([undefined, true]);
  });

  it('leaves the deck as it is when the question about the ideas is cancelled', async () => {
    // The ideas differ between the two saves, which is what raises the question.
    const saves = ['Opt', 'Duress'].map((name, index) => {
      return saveOf(index + 1, { main: [buildEntry(name)], maybe: [buildEntry(name)] });
    });
    const { draft, goBackTo, promptChoice } = await open(saves);
    // Rejects once only; the second attempt gets the stub's usual answer and goes through.
    promptChoice.mockRejectedValueOnce(new ActionCancelledError());
    await goBackTo(1);
    expect(draft.deck()).toEqual(saves[1]);
    await goBackTo(1);
    expect(draft.deck()?.maybe).toEqual(saves[0]?.maybe);
  });

  it('turns the sideboard into ideas with a change to a format without one, and back', async () => {
    const sb = [buildEntry('Duress', 3)];
    const { draft } = await open([saveOf(1, { format: 'modern', sb })]);
    draft.edit({ format: 'gladiator' });
    // `current` flushes the buffer, so the change of format is written at once and the three
    // copies move from the sideboard to the ideas.
    expect(draft.current()).toMatchObject({ sb: [], maybe: sb });
    // The undo function is the second argument of the latest toast, called here as if its button
    // had been tapped.
    const [, undo] = vi.mocked(TestBed.inject(UndoToastService).displayUndo).mock.lastCall!;
    undo();
    expect(draft.current()).toMatchObject({ format: 'modern', sb, maybe: [] });
  });

  it('reverts an added and a changed entry that have no `refId`', () => {
    const [old, added] = [buildEntry('Shock', 2), buildEntry('Opt', 1)].map(
      ({ refId: _refId, ...entry }) => entry,
    );
    const saved = saveOf(1, { main: [old!] });
    const deck = saveOf(1, { main: [{ ...old!, quantity: 3 }, added!] });
    const revert = (name: string) =>
      takeCard(
        deck,
        saved,
        'main',
        DeckPatch.diff(deck, saved).main!.find(({ id }) => id === name)!,
      );
    // Reverting the addition leaves the Shocks at 3. Reverting the Shocks brings them from 3 to 2
    // and puts the entry last, behind the added card.
    expect(revert(added!.id).main).toEqual([deck.main[0]]);
    expect(revert(old!.id).main).toEqual([added, old]);
  });

  it('puts an old printing back in place of the new one', () => {
    const old = buildEntry('Shock', 2);
    // Both printings share a `refId` and differ in `id`. Taking back the two missing copies must
    // leave one entry, not the old printing beside the new.
    const [saved, deck] = [old, { ...old, id: 'reprint' }].map((one) => saveOf(1, { main: [one] }));
    const { details: _details, ...removed } = { ...old, quantity: -2 };
    expect(takeCard(deck!, saved!, 'main', removed).main).toEqual([old]);
  });
});
