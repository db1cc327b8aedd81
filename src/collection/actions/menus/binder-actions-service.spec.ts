/*
 * Drives the binder actions through the menus, alerts and toasts that a user would see, and checks
 * what they leave behind. `start` fills the collection with binders and hands out the helpers; a
 * test then opens a menu, chooses a label, answers the alert if one follows, and may read the
 * toast or take the undo. Results are mostly read back from the stored entries and from the
 * selection in the UI state. Many tests hand in an outdated row or binder on purpose, so an action
 * that relied on its argument instead of the store would fail.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { CardActionsService } from '#cards/components';
import { indexify, listify } from '#cards/core';
import { BinderPopulater } from '#collection/core';
import { buildBinder, buildSavedBinder, LIST_BINDERS } from '#collection/core/testing';
import { AppConstants, AuthService, PlatformService } from '#core';
import { mockHttp, pageOf, TEST_USER_ID } from '#core/testing';
import { buildEntry } from '#decks/core/testing';
import { CardPickerService } from '#search/picker';
import { DownloadService, ShareService } from '#shell/services';
import { BEAR, OLD_BEAR, startBinderActions } from '../testing';

/**
 * The notes, price and date are there to be lost: `row` below has only the finish, so a result
 * with the notes must have come from the stored entry.
 */
const PAID = { finish: 'foil', priceAcquired: 6, notes: 'Gift', added: '2020-01-01' } as const;
const bears = buildEntry('Bear', 4, { details: PAID });
const shocks = buildEntry('Shock', 2);
/** As a search shows the entry: without its details, and with an old quantity. */
const row = { ...BEAR, refId: bears.refId, quantity: 1, details: { finish: 'foil' as const } };
/**
 * Holds 6 cards, 4 Bear and 2 Shock. Counts in later expectations rest on this sum.
 */
const binder = buildSavedBinder(TEST_USER_ID, [bears, shocks]);

/**
 * Binders passed in replace the default one instead of joining it, so a test that needs both must
 * pass both.
 */
async function start(...binders: (typeof binder)[]) {
  const bench = await startBinderActions(...(binders.length ? binders : [binder]));
  // Reads the selection anew at each call, as strings such as "3 ref-bear", so one helper serves
  // before and after an action.
  const selected = () =>
    listify(bench.collection.query.ui.getEntity('binder')?.selectedCards).map(
      ({ refId, quantity }) => `${quantity} ${refId}`,
    );
  // Stores the selection and also returns it, because the bulk menu takes the selection as an
  // argument while the actions change the stored one. The quantity of an entry here is the number
  // of selected copies, which may differ from what the binder holds.
  const select = (...entries: (typeof bears)[]) => {
    const selection = indexify(entries);
    bench.collection.setBinderSelection('binder', selection);
    return selection;
  };
  const labels = async () => (await bench.overlays.top('actionSheet')).labels.join('|');
  return { ...bench, selected, select, labels };
}

describe('a whole binder', () => {
  // Three cases of rights: a stranger's binder offers nothing that changes it, the user's own
  // unsaved binder can be deleted, and a builtin one can be emptied but not deleted.
  it('offers each user what they may do, also with a binder that was never saved', async () => {
    const { actions, labels } = await start();
    await actions.showActionsMenu(buildSavedBinder('stranger', [], { id: 'theirs' }));
    expect(await labels()).toBe('Settings & display|Copy to my cards|Buy or sell all cards|Cancel');
    await actions.showActionsMenu(buildBinder([], { id: 'new' }));
    expect(await labels()).toMatch(/^Delete\|Remove all cards/);
    await actions.showActionsMenu(buildBinder([], { id: 'new', builtin: true }));
    expect(await labels()).toMatch(/^Remove all cards/);
  });

  // The binder is handed in without cards, so the undo can only bring back Bear and Shock if the
  // deletion kept the stored version.
  it('brings every card back when a deletion is undone', async () => {
    const { actions, collection, press, undo, entries } = await start();
    const deleted = vi.fn();
    actions.onPostDelete().subscribe(deleted);
    // Not awaited, since the deletion waits for the alert that the next step answers.
    void actions.deleteBinder({ ...binder, cards: {} });
    await press('alert', 'Delete');
    // Both values are taken before the undo: one deletion has been announced, and the binder no
    // longer counts as recent.
    expect([deleted.mock.calls.length, collection.query.getRecent()]).toEqual([1, undefined]);
    await undo();
    expect([collection.query.getRecent()?.id, entries()]).toEqual(['binder', [bears, shocks]]);
  });
});

describe('an entry', () => {
  // Each case gives the label, the toast and the printings expected besides Shock. A clone leaves
  // two entries of Bear with 4 copies each, while the change of version leaves one entry of the
  // other printing with 3.
  it.each([
    ['Remove', 'Removed Bear', []],
    ['Clone this entry', 'Cloned card entry: Bear [Test Set]', ['bear', 'bear']],
    ['Use as featured card', 'Set Bear as featured card', ['bear']],
    ['Change version/printing/quantity', 'Updated to: [3x] Test Set', ['old-bear']],
  ])('"%s" acts on the stored entry, and its undo on nothing else', async (label, message, ids) => {
    const { actions, collection, choose, toast, undo, entries, stored } = await start();
    const picker = vi.spyOn(TestBed.inject(CardPickerService), 'chooseCardVersion');
    // Only the version case opens the picker; for the others this answer goes unused.
    picker.mockResolvedValue({ selected: OLD_BEAR, quantity: 3, finish: 'foil' });
    await actions.showCardMenu(binder, row);
    // The rename falls between opening the menu and choosing from it. It must outlast both the
    // action and its undo, as the last expectations check.
    collection.updateBinder({ id: 'binder', name: 'Renamed' });
    await choose(label);
    expect(await toast()).toBe(message);
    // The row shows 1 copy without notes, so 4 copies with "Gift" prove that the stored entry was
    // used.
    expect(entries().filter(({ id }) => id !== 'shock')).toMatchObject(
      ids.map((id) => ({ id, quantity: id === 'bear' ? 4 : 3, details: { notes: 'Gift' } })),
    );

    // An edit after the action but before its undo: Shock goes from 2 to 3. An undo that put back
    // a snapshot of the whole binder would lose it.
    collection.updateBinderCardQuantityDifference('binder', shocks, 1);
    await undo();
    // Sorted by id, so the place that a restored entry takes in the binder doesn't matter here.
    expect(entries().sort((a, b) => a.id.localeCompare(b.id))).toEqual([
      bears,
      { ...shocks, quantity: 3 },
    ]);
    // 4 Bear and 3 Shock make 7, so the total follows the undo as well as the later edit.
    expect(stored()).toMatchObject({ name: 'Renamed', totalCards: 7 });
    expect(stored().featuredCard).toBeFalsy();
  });

  // First 4 copies become 2, which cuts the selection from 3 to 2. Then a change of -5 exceeds the
  // 2 that are left, so the entry goes, and the undo brings back 2 copies with all their details.
  it('keeps the selection within the quantity, and brings the last copies back whole', async () => {
    const { actions, select, selected, toast, undo, entries } = await start();
    const selection = select({ ...bears, quantity: 3 });
    actions.updateBinderCardQuantityDifference(binder, row, -2, { selection });
    expect(selected()).toEqual(['2 ref-bear']);

    // Passes no selection this time, so the action has to find the stored one to clear it.
    actions.updateBinderCardQuantityDifference(binder, row, -5);
    expect([selected(), await toast()]).toEqual([[], 'Removed Bear [tst] - Foil.']);
    await undo();
    expect(entries()).toContainEqual({ ...bears, quantity: 2 });
  });
});

describe('a selection', () => {
  // The two operations count differently: cloning takes the 3 selected copies, while deleting
  // takes the entry with all 4. The selection has no details, so the clone's notes must come from
  // the binder.
  it('clones the selected copies, and deletes whole entries', async () => {
    const { actions, select, selected, choose, toast, undo, entries } = await start();
    const selection = select({ ...bears, quantity: 3, details: undefined });
    await actions.showBulkOperationsMenu(binder, selection);
    await choose('Clone 1 entry (3 cards)');
    expect(entries()[1]).toMatchObject({ quantity: 3, details: { notes: 'Gift' } });
    // The clone counts as newly added, so it must not inherit the old date.
    expect(entries()[1]?.details?.added).not.toBe(PAID.added);

    await actions.showBulkOperationsMenu(binder, selection);
    await choose('Delete 1 entry');
    expect([await toast(), selected()]).toEqual(['Deleted 1 entry (4 cards)', []]);
    await undo();
    // The clone sits right after its original, and the undo restores that order. The selection
    // returns with its 3 copies, not with the 4 of the entry.
    expect([entries().map(({ quantity }) => quantity), selected()]).toEqual([
      [4, 3, 2],
      ['3 ref-bear'],
    ]);
  });

  // The label repeats the 9 selected copies, but the clone is capped at the 4 that are stored.
  it('clones no more copies than the binder still holds', async () => {
    const { actions, select, choose, entries } = await start();
    await actions.showBulkOperationsMenu(binder, select({ ...bears, quantity: 9 }));
    await choose('Clone 1 entry (9 cards)');
    expect(entries().map(({ quantity }) => quantity)).toEqual([4, 4, 2]);
  });

  it('asks before it deletes more than 25 entries', async () => {
    // One entry above the limit of 25, the smallest number that brings up the alert.
    const many = Array.from({ length: 26 }, (_, n) => buildEntry(`Card ${n}`));
    const { actions, select, choose, press, entries } = await start({
      ...binder,
      cards: indexify(many),
    });
    await actions.showBulkOperationsMenu(binder, select(...many));
    await choose('Delete 26 entries');
    await press('alert', 'Cancel');
    expect(entries()).toHaveLength(26);
  });

  // `twin` has the printing of `bears` under another `refId`, and `old` is another printing. The
  // search shows neither, so matching by printing would wrongly treat `twin` as a result.
  const twin = { ...bears, refId: 'twin', quantity: 1 };
  const old = { ...bears, id: 'old-bear', refId: 'old', quantity: 1 };
  // The search shows 4 Bear and 2 Shock. Selecting them reports 6 cards, yet Bear keeps its 3
  // selected copies. Deselecting counts only what was selected: 1 + 1 for the entries outside the
  // results, or 3 for Bear.
  it.each([
    [
      'Select all search results',
      '3 ref-bear,1 twin,1 old,2 ref-shock',
      'Added 2 entries (6 cards) to',
    ],
    ['Deselect all except current results', '3 ref-bear', 'Removed 2 entries (2 cards) from'],
    ['Deselect all search results', '1 twin,1 old', 'Removed 1 entry (3 cards) from'],
  ])('"%s" goes by entry, not by printing', async (label, expected, message) => {
    const { actions, select, selected, choose, toast } = await start(
      buildSavedBinder(TEST_USER_ID, [bears, twin, old, shocks]),
    );
    const selection = select({ ...bears, quantity: 3 }, twin, old);
    const cardsInView$ = of(indexify([bears, shocks]));
    await actions.showBulkOperationsMenu(binder, selection, { cardsInView$ });
    await choose(label);
    expect([selected().join(), await toast()]).toEqual([expected, `${message} selection`]);
  });

  // This label is the telling one: if a failed search passed for an empty result, everything would
  // be deselected.
  it('stays as it is when the search fails', async () => {
    const { actions, select, selected, choose, toast } = await start();
    const cardsInView$ = throwError(() => new Error('Offline'));
    await actions.showBulkOperationsMenu(binder, select(bears), { cardsInView$ });
    await choose('Deselect all except current results');
    expect([selected(), await toast()]).toEqual([
      ['4 ref-bear'],
      expect.stringContaining('failed'),
    ]);
  });
});

describe('sharing', () => {
  const secret = { ...binder, private: true };
  // Replaces the sharing itself, so a test can read what would have been shared.
  const spyOnShare = () => vi.spyOn(TestBed.inject(ShareService), 'share').mockResolvedValue();

  it('asks about unloaded cards, and keeps a name from becoming a path', async () => {
    const { actions, choose, press, overlays } = await start({ ...binder, name: '../A\\b\n' });
    const download = vi.spyOn(TestBed.inject(DownloadService), 'download').mockResolvedValue();
    // Only 1 of the 6 cards comes back, which leaves the 5 that the alerts mention.
    vi.spyOn(TestBed.inject(BinderPopulater), 'populateBinderCards$').mockReturnValue(of([row]));
    await actions.showShareMenu({ ...binder, name: '../A\\b\n' });
    await choose('Download CSV');
    expect((await overlays.top('alert')).message).toMatch(/^5 cards could not be loaded/);
    await press('alert', 'Continue');
    // Both kinds of slash and the line break become hyphens, while the dots stay, since without a
    // slash they can't lead to another folder.
    expect(download.mock.lastCall?.[0]).toBe('binder-..-A-b--binder.csv');

    // The purchase goes through the same question, and cancelling it must stop before the purchase
    // menu.
    const buying = vi.spyOn(TestBed.inject(CardActionsService), 'showBulkPurchaseMenu');
    await actions.showActionsMenu(binder);
    await choose('Buy or sell all cards');
    expect((await overlays.top('alert')).message).toMatch(/^5 cards could not be loaded/);
    await press('alert', 'Cancel');
    expect(buying).not.toHaveBeenCalled();
  });

  it('shares the link of a private binder only once it is public on the back end', async () => {
    const { actions, choose, press, settle, stored } = await start(secret);
    const share = spyOnShare();
    // Fixes the answer, so the result doesn't depend on the browser that runs the test.
    vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(false);
    await actions.showShareMenu(secret);
    await choose('Share Link');
    await press('alert', 'Cancel');
    // Declining leaves the binder private; the second round starts from the same state.
    expect(stored().private).toBe(true);

    await actions.showShareMenu(secret);
    await choose('Share Link');
    await press('alert', 'Make public');
    // One run before the change, and one that sends it.
    mockHttp.reply(LIST_BINDERS, pageOf([secret]));
    await settle();
    mockHttp.reply(LIST_BINDERS, pageOf([secret]));
    await settle();
    // The listing has been answered but the save hasn't, and a link sent now could still lead to a
    // private binder.
    expect(share).not.toHaveBeenCalled();
    const doc = { ...binder, private: false, version: 2 };
    mockHttp.reply(`PUT /users/${TEST_USER_ID}/binders/binder`, { doc });
    await settle();
    expect(share.mock.lastCall?.[0].text).toBe(`${AppConstants.APP_URL}/collection/binder`);
  });

  it('shares nothing, and stays private, if the save fails', async () => {
    const { actions, choose, press, settle, toast, stored } = await start(secret);
    // Keeps the expected failure out of the test output.
    vi.spyOn(console, 'error').mockReturnValue();
    const share = spyOnShare();
    await actions.showShareMenu(secret);
    await choose('Share Link');
    await press('alert', 'Make public');
    mockHttp.fail(LIST_BINDERS, 500);
    await settle();
    mockHttp.fail(LIST_BINDERS, 500);
    expect(await toast()).toContain('still private');
    // Looks at the stored binder too: a failed save must not leave it public on the device only.
    expect([stored().private, share.mock.calls]).toEqual([true, []]);
  });

  it('tells a visitor that a public binder takes an account, and asks nothing to hide it', async () => {
    const { actions, collection, stored, toast } = await start();
    TestBed.inject(AuthService).removeAuthenticated();
    collection.store.put(buildBinder([bears]));
    // Awaited without pressing a button, so it would hang if hiding the binder raised a question.
    await actions.setPrivate(stored(), true);
    expect(stored().private).toBe(true);
    // The refusal shows up as a toast, and the binder keeps the privacy set just before.
    void actions.setPrivate(stored(), false);
    expect([await toast(), stored().private]).toEqual([expect.stringContaining('account'), true]);
  });

  // A text list of a private binder may be shared, but with the app's address in place of the
  // binder's own.
  it("keeps a private binder's URL out of lists and of the bulk share", async () => {
    const open = buildSavedBinder(TEST_USER_ID, [shocks], { id: 'open', type: 'wants' });
    const { actions, choose, press, labels, overlays } = await start(secret, open);
    const share = spyOnShare();
    await actions.showShareMenu(secret);
    await choose('Share Simple List');
    expect(share.mock.lastCall?.[0]).toMatchObject({
      url: AppConstants.APP_URL,
      text: '\n\n\nShared via Quivane MTG\n\n4 Bear\n2 Shock\n',
    });

    await actions.showAggregateActionsMenu([open, secret]);
    // The private binder still counts in the menu; it is left out only when the links are put
    // together.
    expect(await labels()).toBe('Share 1 haves|Share 1 wants|Share all|Cancel');
    await choose('Share all');
    expect((await overlays.top('alert')).message).toMatch(/^1 binder is private/);
    await press('alert', 'OK');
    // Only the open binder appears, with its 2 Shock counted as wants.
    expect(share.mock.lastCall?.[0].text).toBe(
      `Test Binder (2 wants): ${AppConstants.APP_URL}/collection/open`,
    );
  });
});
