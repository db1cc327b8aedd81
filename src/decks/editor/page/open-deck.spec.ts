/*
 * Runs the deck page's providers inside a bare component, with a fake route, mocked HTTP and fake
 * timers. `openPage` stores the decks "a" and "b", builds the page on "a" and hands back what the
 * tests act on. A test then moves `id$` to change the URL, or edits through the decks service, and
 * advances the clock past the debounces before it looks at the signals. The first suite covers
 * which deck is active, shown and editable, and the second the timing of the validation requests.
 */
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { BehaviorSubject, map } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import { AuthService, RecentItemsService } from '#core';
import { mockHttp, TEST_USER_ID } from '#core/testing';
import { ActiveDeckService, type Deck, NOT_FOUND_DECK } from '#decks/core';
import { buildEntry, buildSavedDeck, startDecks } from '#decks/core/testing';
import { HintsService } from '#ui';
import { convertSideboards } from './convert-sideboards';
import { DeckValidation } from './deck-validation';
import { DeckView } from './deck-view';
import { OpenDeck } from './open-deck';

/**
 * The providers sit on the component, so the page gets its own `OpenDeck`, `DeckView` and
 * `DeckValidation`, and the fields below read those same instances.
 */
@Component({ template: '', providers: [OpenDeck, DeckView, DeckValidation] })
class Page {
  readonly open = inject(OpenDeck);
  readonly view = inject(DeckView);
  readonly validation = inject(DeckValidation);

  constructor() {
    convertSideboards(this.open);
  }
}

const VALIDATE = 'POST /v1/decks/validate';
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const validations = () => mockHttp.pending().filter((line) => line.startsWith(VALIDATE));
const takeValidation = () => mockHttp.expect(validations()[0] as typeof VALIDATE);

/** Opens a page on the deck "a". There is a deck "b" too. */
async function openPage(query: Record<string, string> = {}, b: Partial<Deck> = {}) {
  // Plays the URL's id. Only `paramMap` follows it: the snapshot stays on "a" with the query given
  // at the start, and it is from the snapshot that `OpenDeck` reads `edit` and `tour`.
  const id$ = new BehaviorSubject<string | null>('a');
  const paramsOf = (id: string | null) => convertToParamMap(id ? { id } : {});
  const route = {
    paramMap: id$.pipe(map(paramsOf)),
    snapshot: { paramMap: paramsOf('a'), queryParamMap: convertToParamMap(query) },
  };
  const hints = { show: vi.fn() };
  const { decks, errors } = await startDecks({
    cards: ['Shock', 'Lurrus'].map((name) => buildCard({ name })),
    providers: [
      { provide: ActivatedRoute, useValue: route },
      { provide: HintsService, useValue: hints },
    ],
  });
  // The clock is faked after the asynchronous setup but before the page exists, so that the page's
  // debounces run on the fake clock and `wait` can drive them.
  vi.useFakeTimers();
  const owner = TestBed.inject(AuthService).getUserId()!;
  const main = [buildEntry('Shock')];
  const fresh = { main, queried: new Date() };
  decks.storeDecks([
    buildSavedDeck(owner, { id: 'a', ...fresh }),
    buildSavedDeck(owner, { id: 'b', ...fresh, ...b }),
  ]);
  const recent = vi.spyOn(TestBed.inject(RecentItemsService), 'addRecentlyViewedDeck');
  const page = TestBed.createComponent(Page).componentInstance;
  // Lets timers of 0 ms run, such as the debounce after which `OpenDeck` sets the editing state.
  await wait(0);
  // Edits deck "a" by its id, whichever deck is active or on screen.
  const addCopy = () => decks.updateDeckCardQuantityDifference('a', 'main', main[0]!, 1);
  return { ...page, id$, decks, errors, recent, hints, addCopy };
}

afterEach(() => vi.useRealTimers());

describe('OpenDeck', () => {
  it('makes its deck active only while it is on screen, and again on entering', async () => {
    const { open, decks, addCopy } = await openPage();
    open.setCurrent(false);
    decks.store.setActive('b');
    // An edit to the page's own deck must not make it active again while the page is off screen.
    addCopy();
    expect(decks.query.getActiveId()).toBe('b');

    open.setCurrent(true);
    expect(decks.query.getActiveId()).toBe('a');
  });

  it("starts anew with each id: zone, recent item and the commander deck's sideboard", async () => {
    const [lurrus, shock] = [buildEntry('Lurrus'), buildEntry('Shock')];
    const commander = { format: 'commander', command: [lurrus], sb: [lurrus, shock] };
    const { view, id$, decks, recent, hints } = await openPage({}, commander);
    // Leaves the main zone first, or the reset checked below would prove nothing.
    TestBed.inject(ActiveDeckService).activeZoneKey$.next('sb');

    id$.next('b');
    await wait(1700);
    expect(view.zone()).toBe('main');
    // Lurrus stays in the sideboard as the companion, while Shock moves to the ideas.
    expect(decks.query.getEntity('b')).toMatchObject({ sb: [lurrus], maybe: [shock] });
    expect(hints.show).toHaveBeenCalledOnce();

    id$.next(null);
    await wait(1000);
    expect(view.id()).toBe(NOT_FOUND_DECK.id);
    // Without an id no deck passes the filter in `oncePerDeck`, so the placeholder is shown but
    // not recorded as a recent item.
    expect(recent.mock.calls.map(([deck]) => deck?.id)).toEqual(['a', 'b']);
  });

  it('tells a deck that could not be loaded from one that is not there, and tries again', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { open, view, id$, decks } = await openPage();
    // In order: the request failed, there is no such deck, and the id the view shows.
    const state = () => [open.hasFailed(), open.deckNotFound(), view.id()];
    const BULK = 'POST /decks/bulk';
    id$.next('c');
    await wait(0);
    mockHttp.fail(BULK, 500);
    expect(state()).toEqual([true, false, undefined]);

    open.retry();
    await wait(0);
    // A retry runs `load` again, whose `startWith` clears the failure before the new answer
    // arrives.
    expect(state()).toEqual([false, false, undefined]);
    mockHttp.reply(BULK, { docs: [] });
    expect(state()).toEqual([false, true, NOT_FOUND_DECK.id]);

    // A sync brings it after all.
    decks.storeDecks([buildSavedDeck(TEST_USER_ID, { id: 'c' })]);
    // No retry is needed here, since the error path of `load` goes on following the deck in the
    // store.
    await wait(0);
    expect(state()).toEqual([false, false, 'c']);
  });

  it('leaves a new deck locked when its first save gives it an owner', async () => {
    const { view, id$, decks } = await openPage({ edit: 'true' }, { sourceId: undefined });
    id$.next('b');
    await wait(200);
    expect(view.editing()).toBe(true);

    // Locks the deck by hand before the owner is set. The right is `{ id: 'b', mayEdit: true }`
    // before and after, so `right$` doesn't emit again and `edit=true` in the URL can't reopen the
    // editing.
    decks.updateDeckUI('b', { editing: false });
    decks.store.update('b', { sourceId: TestBed.inject(AuthService).getUserId()! });
    await wait(200);
    expect([view.editing(), view.mayEdit()]).toEqual([false, true]);
  });

  it("shows a tour the editing controls of another's deck, but converts nothing", async () => {
    const theirs = {
      sourceId: crypto.randomUUID(),
      format: 'commander',
      sb: [buildEntry('Shock')],
    };
    // An empty `edit` counts as true. The tour stands in for the missing right, which is why
    // `editing` is true while `mayEdit` stays false.
    const { view, id$, decks } = await openPage({ tour: 'decks', edit: '' }, theirs);
    id$.next('b');
    await wait(200);
    expect([view.id(), view.editing(), view.mayEdit()]).toEqual(['b', true, false]);
    // Shock would move to the ideas if the deck were the user's own, as in the commander test
    // above.
    expect(decks.query.getEntity('b')?.sb).toHaveLength(1);
  });
});

describe('DeckValidation', () => {
  it('makes one request of a burst of edits, and says "legal" only of the cards it checked', async () => {
    const { validation, addCopy } = await openPage();
    addCopy();
    // An edit reads as unchecked for 250 ms, and as validating from then on.
    await wait(249);
    expect(validation.status()).toBe('unchecked');
    await wait(1);
    expect(validation.status()).toBe('validating');
    await wait(750);
    // The second edit comes 1000 ms after the first and starts the wait anew. The request is due
    // 1750 ms after the last edit, so at 2750 ms and not at 1750 ms.
    addCopy();
    await wait(1749);
    expect([validation.status(), validations()]).toEqual(['validating', []]);
    await wait(1);
    takeValidation().flush([]);
    await wait(0);
    expect(validation.status()).toBe('legal');

    addCopy();
    // The result is dropped at once, without waiting for a timer, because it no longer speaks for
    // the cards now in the deck.
    expect(validation.status()).toBe('unchecked');
  });

  it('goes on after a failed check, and opens the panel for new problems', async () => {
    const { validation, decks, addCopy } = await openPage();
    // Turned off first, so that the open panel further down must come from the new problem.
    decks.toggleDisplayProblems(false);
    await wait(1750);
    takeValidation().error(new ProgressEvent('error'));
    await wait(0);
    // A failed request says nothing about the deck, so the status is neither legal nor illegal,
    // and the next edit is still checked.
    expect(validation.status()).toBe('unchecked');

    addCopy();
    await wait(1750);
    takeValidation().flush([{ message: 'Too few cards.' }]);
    await wait(0);
    expect([validation.status(), validation.isPanelOpen()]).toEqual(['illegal', true]);
    await wait(4000);
    expect(validation.isPanelOpen()).toBe(false);
  });
});
