/*
 * Checks that the deck tour leaves the user's settings as they were, however and whenever it ends,
 * and that it copes with a missing right or a missing deck. `setUp` stores a sample deck and
 * returns a way to build the tour and to read the state. The tests call the step hooks by hand,
 * under fake timers, so no tour is really shown.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { of, throwError } from 'rxjs';
import { AccessService, Environment } from '#core';
import { provideTestCore } from '#core/testing';
import { createEmptyDeck, DecksService } from '#decks/core';
import { MenuService } from '#shell/menu';
import { PromptsService, type TourStepConfig } from '#ui';
import { decksTour } from './decks-tour';
import { HomeTours } from './home-tours';

const id = Environment.TOUR_DECK_ID;

function setUp() {
  // Has only what the way home calls. A test that shows the menu step would need `open` as well.
  const menus = { close: vi.fn(), swipeGesture: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      { provide: MenuService, useValue: menus },
      { provide: NavController, useValue: { navigateBack: vi.fn() } },
    ],
  });
  const decks = TestBed.inject(DecksService);
  const deck = createEmptyDeck({ id });
  decks.storeDecks([deck]);
  // Differs from both modes the tour shows, so a restore that did nothing would be noticed.
  decks.updateDisplayMode('stacks');
  const load = vi.spyOn(decks, 'loadDeck').mockReturnValue(of(deck));
  // `editing` may be unset for a deck, so it is made a boolean to compare equal before and after.
  const state = () => {
    const { displayMode, groupByMode } = decks.query.getValue().ui;
    return { displayMode, groupByMode, editing: !!decks.query.ui.getEntity(id)?.editing };
  };
  return { load, state, prepare: () => TestBed.runInInjectionContext(decksTour) };
}

describe('decksTour', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Each row names the step, the time it is shown, how it ends and what has changed by then. The
  // rows with 500 ms end before the first timer at 1000 ms, so they expect no change yet.
  it.each([
    ['card-group--0', 500, 'closed', {}],
    ['card-group--0', 1000, 'closed', { editing: true }],
    ['decklist_tools_display', 1000, 'closed', { displayMode: 'visual' }],
    ['decklist_tools_display', 1000, 'left', { displayMode: 'visual' }],
    ['decklist_tools_display', 4000, 'unloaded', { displayMode: 'list' }],
    ['decklist_tools_grouping', 500, 'left', {}],
    ['decklist_tools_grouping', 1000, 'closed', { groupByMode: 'tags' }],
  ])('changes nothing for good when %s is, after %i ms, %s', async (name, ms, how, shown) => {
    const { state, prepare } = setUp();
    const before = state();
    const tour = (await prepare())!;
    const step = (tour.steps as TourStepConfig[]).find((config) => config.name === name)!;
    step.afterShow?.();
    await vi.advanceTimersByTimeAsync(ms);
    expect(state()).toEqual({ ...before, ...shown });

    // Not awaited, since `finished` restores the modes and the editing state before its first
    // wait.
    if (how === 'closed') tour.finished?.(undefined);
    else if (how === 'left') step.beforeHide?.();
    else window.dispatchEvent(new Event('pagehide'));
    // Longer than the longest timer of 4000 ms, so one that was not cancelled would still change
    // the state here.
    await vi.advanceTimersByTimeAsync(5000);
    expect(state()).toEqual(before);
  });

  it('leaves out the grouping step without the right, and says so when there is no deck', async () => {
    const { load, prepare } = setUp();
    expect((await prepare())?.steps).toHaveLength(21);
    vi.spyOn(TestBed.inject(AccessService), 'can').mockReturnValue(false);
    expect((await prepare())?.steps).toHaveLength(20);
    // The failed load makes `decksTour` return undefined, and `HomeTours` then shows its message
    // instead of a tour.
    load.mockReturnValue(throwError(() => new Error('Offline')));
    const notify = vi.spyOn(TestBed.inject(PromptsService), 'notifyMessage');
    notify.mockResolvedValue({} as HTMLIonToastElement);
    await TestBed.inject(HomeTours).startTourDecks();
    expect(notify).toHaveBeenCalledOnce();
  });
});
