/*
 * Exercises the set menus from the tap on an entry to what leaves the app: the shared text, the
 * purchase entries or the binder update. Each menu test builds its surroundings with `start`,
 * opens a menu, picks an entry by its visible label and then reads the mocks. The card search is
 * replaced by a fixed list, which a test can swap for its own stream to hold the loading open.
 * `TestPicker` stands between the service and the binder collection, so the tests see both the
 * request put to the picker and the fields written back.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, Subject } from 'rxjs';
import { type Card, CardSearchClient, type CardSet } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { PlatformService } from '#core';
import { OTHER_USER_ID, signIn, TEST_USER_ID } from '#core/testing';
import { CardActionsService } from '../card-actions';
import { menuBench } from '../testing/menu-bench';
import {
  BINDER_ACCESS,
  type BinderAccess,
  type BinderChoice,
  COLLECTED_BY_SET,
  type TargetBinder,
} from './collection-access';
import { SetActionsService } from './set-actions-service';
import { setToText } from './set-text';

const SET: CardSet = { code: 'tst', name: 'Test Set', card_count: 2 };
/**
 * Priced 1 in nonfoil and 5 in foil, which the checklists below show as `[$1.00]` and `[F:
 * $5.00]`.
 */
const bolt = buildCard({
  name: 'Lightning Bolt',
  collector_number: '161',
  prices: { tcgplayer: { prices: { market: 1 }, prices_foil: { market: 5 } } },
});
/**
 * Comes in nonfoil and etched but not in foil, so adding it as foil has to end in another finish.
 */
const bear = buildCard({ name: 'Bear', finishes: ['nonfoil', 'etched'] });

/**
 * Later providers win over earlier ones for the same token, so a test's own `providers` replace
 * the two defaults. The default `of({})` completes without naming a set, which ends the wait for
 * owned counts at once instead of running into the timeout.
 */
async function start(providers: Provider[] = [], cards: Card[] = [bolt, bear]) {
  const bench = await menuBench(
    ['mobile'],
    [
      { provide: BINDER_ACCESS, useValue: vi.fn() },
      { provide: COLLECTED_BY_SET, useValue: of({}) },
      ...providers,
    ],
  );
  const load = vi
    .spyOn(TestBed.inject(CardSearchClient), 'requireAllCards')
    .mockReturnValue(of(cards));
  // The simulated browser passes for Safari.
  vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(false);
  // A function, not a value: the mock is read when the test asks, and the result is undefined as
  // long as nothing has been shared.
  const shared = () => bench.device.share.share.mock.lastCall?.[0].text;
  return { ...bench, load, shared, sets: TestBed.inject(SetActionsService) };
}

/**
 * One object serves as provider, picker and stored collection. The token holds a loader, so the
 * provided value is an async function that resolves to this instance.
 */
class TestPicker implements BinderAccess {
  readonly provider = { provide: BINDER_ACCESS, useValue: async () => this };
  readonly updateBinder = vi.fn<BinderAccess['updateBinder']>();
  /**
   * The binder is read at the time of the call, and `choice` is spread last. A choice of `{
   * selected: null }` therefore overrides the binder and acts as a dismissed picker.
   */
  readonly chooseBinder = vi.fn<BinderAccess['chooseBinder']>(async () => ({
    selected: this.binder,
    ...this.choice,
  }));

  constructor(
    public binder: TargetBinder,
    private readonly choice: BinderChoice = {},
  ) {}

  /**
   * Returns whatever `binder` holds now. A test can assign a new binder after the choice to
   * imitate a change in the store.
   */
  getBinder = () => this.binder;
}

it('names the same release day in every time zone', () => {
  // Midnight UTC on 9 September is still the evening of the 8th in Los Angeles, so a date read as
  // UTC and printed in local time would come out as Fri Sep 08.
  vi.stubEnv('TZ', 'America/Los_Angeles');
  onTestFinished(() => void vi.unstubAllEnvs());
  expect(setToText({ ...SET, released: '2023-09-09' })).toMatch(
    /^Test Set \(2 cards\)\n\nReleased Sat Sep 09 2023, .+ ago$/,
  );
  expect(setToText({ ...SET, released: 'soon' }, { includeTitle: false })).toBe(
    'Unknown release date.',
  );
});

describe('sharing a set', () => {
  it('waits for the owned counts, and writes a price of 0 as none', async () => {
    // Starts empty, which means that the sets aren't known yet. The checklist must wait for the
    // `next` below instead of writing itself without counts.
    const collected = new BehaviorSubject({});
    const { sets, choose, settle, shared } = await start([
      { provide: COLLECTED_BY_SET, useValue: collected },
    ]);
    await sets.showActionsMenu(SET);
    await choose('Download checklist');
    // Two entries of one copy each for the same card. They add up to `[2]` in the box and to `x2`
    // behind the nonfoil price, while the foil price gets no count.
    const haves = [1, 1].map((quantity) => ({
      id: bolt.id,
      quantity,
      details: { finish: 'nonfoil' },
    }));
    collected.next({ tst: of({ inventory: { haves } }) });
    await settle();
    // The text opens with blank lines because `SET` has no release date, which leaves the part
    // before the checklist empty. The bear's missing nonfoil price is left out, but its etched one
    // is written as `N/A`.
    expect(shared()).toBe(
      '\n\n[2] Lightning Bolt (161) [$1.00 x2] [F: $5.00]\n[ ] Bear (1) [E: N/A]\n\n\nShared via Quivane MTG',
    );
  });

  it('asks in Safari once the cards are there', async () => {
    const { sets, choose, overlays, settle, shared, load } = await start();
    vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(true);
    await sets.showShareMenu(SET);
    await choose('Share with Cards');
    // The cards have been requested once, yet nothing is shared before the alert is answered.
    expect([load.mock.calls.length, shared()]).toEqual([1, undefined]);
    await (await overlays.top('alert')).press('Yes');
    await settle();
    expect(shared()).toContain('\n\nLightning Bolt (161) [$1.00] [F: $5.00]\n');
  });
});

it('offers what can be done with a group of cards', async () => {
  const { sets, menu } = await start();
  await sets.showGroupActionsMenu(SET, { name: 'Red', cards: [bolt] });
  expect((await menu()).labels).toEqual([
    'Share cards',
    'Download checklist',
    'Buy All',
    'Add "Red" to Binder',
    'Cancel',
  ]);
});

it('buys one of each card', async () => {
  const { sets } = await start();
  const buy = vi
    .spyOn(TestBed.inject(CardActionsService), 'showBulkPurchaseMenu')
    .mockResolvedValue();
  await sets.showBulkPurchaseMenu(SET);
  // No quantity is passed, so both cards get the default of 1.
  expect(buy.mock.lastCall?.[0]?.map(({ quantity }) => quantity)).toEqual([1, 1]);
});

it.each(['Share with Cards', 'Download checklist', 'Buy All', 'Add all to Binder'])(
  '"%s" only says so when the cards cannot be loaded',
  async (label) => {
    // The picker chooses a binder without trouble, so in the binder case the empty card list is
    // what prevents the update.
    const picker = new TestPicker({ id: 'b' });
    const { sets, choose, overlays, shared } = await start([picker.provider], []);
    await sets.showActionsMenu(SET);
    await choose(label);
    // Only overlays that are still open count, so a menu or spinner left behind would fail the
    // test as much as a second message.
    const showing = overlays.created.filter(({ open }) => open).map(({ message }) => message);
    expect(showing).toEqual(['The cards of Test Set could not be loaded.']);
    expect([shared(), picker.updateBinder.mock.lastCall]).toEqual([undefined, undefined]);
  },
);

describe('adding to a binder', () => {
  it('raises and adds entries in one update of the binder as it is after the loading', async () => {
    const picker = new TestPicker({ id: 'b', name: 'Trade' }, { finish: 'foil' });
    const { sets, choose, load, settle } = await start([picker.provider]);
    // Nothing is emitted until `cards.next`, which leaves time to replace the binder between the
    // choice and the write.
    const cards = new Subject<Card[]>();
    load.mockReturnValue(cards);
    await sets.showActionsMenu(SET);
    await choose('Add all to Binder');

    const plain = { refId: 'plain', quantity: 5, details: { finish: 'nonfoil' as const } };
    const foil = {
      refId: 'foil',
      quantity: 2,
      details: { finish: 'foil' as const, notes: 'kept' },
    };
    const other = { x: [{ refId: 'other', quantity: 1 }] };
    // Takes the place of the binder that was chosen, which had no cards. An update based on the
    // chosen object would lose all three entries.
    picker.binder = {
      ...picker.binder,
      cards: { other, [bolt.oracle_id]: { [bolt.id]: [plain, foil] } },
    };
    cards.next([bolt, bear]);
    await settle();

    const details = { finish: 'nonfoil', added: expect.any(String) };
    // The bolt's foil entry goes from 2 to 3 and keeps its notes, and its nonfoil entry stays at
    // 5. The bear has no foil finish and gets a new nonfoil entry. With the untouched `other` that
    // makes 5 + 3 + 1 + 1 = 10.
    expect(picker.updateBinder).toHaveBeenCalledExactlyOnceWith({
      id: 'b',
      totalCards: 10,
      cards: {
        other,
        [bolt.oracle_id]: { [bolt.id]: [plain, { ...foil, quantity: 3 }] },
        [bear.oracle_id]: { [bear.id]: [{ refId: expect.any(String), quantity: 1, details }] },
      },
    });
  });

  it("adds a group of a foil set as foil, to the user's own binders only", async () => {
    // Both answers need correcting: the finish contradicts a foil-only set, and the quantity
    // arrives as a string.
    const picker = new TestPicker(
      { id: 'b', name: '<b>Trade</b>' },
      { finish: 'nonfoil', quantity: '3' },
    );
    const { sets, choose, overlays } = await start([picker.provider]);
    await signIn();
    await sets.showActionsMenu(
      { ...SET, foil_only: true },
      { groups: [{ name: 'Red', cards: [bolt] }] },
    );
    await choose('Add "Red" to Binder');

    const [request] = picker.chooseBinder.mock.lastCall!;
    // A binder without an owner counts as the user's own, next to one that carries the user's id.
    // Another user's is refused.
    const listed = [null, TEST_USER_ID, OTHER_USER_ID].map((sourceId) =>
      request.filterResults({ id: 'b', sourceId }),
    );
    expect([request.showFinishSelect, listed]).toEqual([false, [true, true, false]]);
    const [{ cards }] = picker.updateBinder.mock.lastCall!;
    expect(cards[bolt.oracle_id]?.[bolt.id]).toMatchObject([
      { quantity: 3, details: { finish: 'foil' } },
    ]);
    // A plain text, which no overlay reads as markup.
    expect((await overlays.top('toast')).options.message).toBe(
      'Added (3 copies) of "Red" to <b>Trade</b>.',
    );
  });

  it('does nothing when the picker is dismissed', async () => {
    const picker = new TestPicker({ id: 'b' }, { selected: null });
    const { sets, choose, overlays, load } = await start([picker.provider]);
    await sets.showActionsMenu(SET);
    await choose('Add all to Binder');
    // The binder is chosen before the cards are loaded, so a dismissal costs no request.
    expect([load.mock.calls, overlays.showing('toast')]).toEqual([[], []]);
  });
});
