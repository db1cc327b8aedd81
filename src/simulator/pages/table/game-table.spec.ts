import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER, of, throwError } from 'rxjs';
import { CardViewerService } from '#cards/components';
import { CardPopulater, CardSearchClient } from '#cards/core';
import type { CardFixture } from '#cards/core/testing';
import { AuthService, TrackingService, UserQuery } from '#core';
import { DecksService, type PopulatedDeck } from '#decks/core';
import { CardPickerService, type CardPickerProps } from '#search/picker';
import { ShareService } from '#shell/services';
import {
  SharedSimulationService,
  SimulationClient,
  SimulationParticipantsService,
  SimulationService,
  SimulatorInteractionService,
  SimulatorService,
  type SimulatorZone,
} from '#simulator/core';
import { tableDeck, tableEntries } from '#simulator/core/testing';
import { HintsService } from '#ui';
import { FakeOverlays } from '#ui/testing';
import { SimulatorActionsService } from '../actions/simulator-actions-service';
import { SimulatorCardActionsService } from './card-sheet/simulator-card-actions-service';
import { CardPlay } from './play/card-play';
import { GameReset } from './session/game-reset';
import { TableSession } from './session/table-session';
import { TABLE_PROVIDERS } from './table-providers';
import { TableTurns } from './turns/table-turns';

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

function setUp() {
  const overlays = new FakeOverlays();
  const decks = new Map<string, PopulatedDeck>();
  const viewFullImage = vi.fn(() => Promise.resolve(undefined));
  const chooseCard = vi.fn(({ population }: CardPickerProps) =>
    Promise.resolve({ selections: population?.slice(0, 1) }),
  );
  const stubs: [unknown, object][] = [
    [
      AuthService,
      {
        getUserId: () => undefined,
        ready: () => undefined,
        isAuthenticated: () => false,
        deauthenticated$: NEVER,
      },
    ],
    [TrackingService, { track: () => undefined }],
    [UserQuery, { selectImageCacheEnabled: () => of(false) }],
    [HintsService, { show: () => Promise.resolve(false) }],
    [NavController, {}],
    [ShareService, {}],
    [SimulationClient, {}],
    [SharedSimulationService, { teardown: () => undefined }],
    [CardPopulater, { populate: () => of([]) }],
    [
      CardSearchClient,
      { getAllCards: () => of([]), getQueryParser: () => ({ joinTerms: String }) },
    ],
    [CardViewerService, { viewFullImage }],
    [CardPickerService, { chooseCard }],
    [
      DecksService,
      {
        loadDeck: (id: string) => (decks.has(id) ? of(decks.get(id)) : throwError(() => 'Offline')),
        populateDeck$: (deck: PopulatedDeck) => of(deck),
      },
    ],
  ];
  TestBed.configureTestingModule({
    providers: [overlays.provider, stubs.map(([provide, useValue]) => ({ provide, useValue }))],
  });
  const simulator = TestBed.inject(SimulatorService);
  const simulations = TestBed.inject(SimulationService);
  const participants = TestBed.inject(SimulationParticipantsService);

  /** Opens a table page; a deck that is given by its id alone can't be loaded. */
  async function open(deck: PopulatedDeck | string) {
    if (typeof deck === 'string') decks.delete(deck);
    else decks.set(deck.id, deck);
    const page = createEnvironmentInjector(TABLE_PROVIDERS, TestBed.inject(EnvironmentInjector));
    page.get(TableSession).follow({ id: typeof deck === 'string' ? deck : deck.id });
    page.get(TableSession).enter();
    await pass();
    return page;
  }
  const find = (name: string) => simulator.getAllCards().find((card) => card.name === name)!;
  return {
    ...{ overlays, simulator, simulations, participants, viewFullImage, chooseCard, open, find },
    stored: (id: string) => simulations.query.getEntity(id)!.participants[0]!,
    /** Opens a kept game in which the cards lie in the zone. */
    async play(zone: SimulatorZone, ...cards: CardFixture[]) {
      const deck = tableDeck(20, { sb: tableEntries(cards) });
      const page = await open(deck);
      simulator.keep();
      for (const { name = '' } of cards) simulator.move(find(name), 0, 'sideboard', zone);
      await pass(100);
      return { page, deck, gesture: (name: string) => ({ card: find(name), zone }) };
    },
    async choose(...labels: string[]) {
      for (const label of labels) {
        await (await overlays.top('actionSheet')).press(label);
        await pass(250);
      }
    },
    addSeat(id: string) {
      const seat = { id: crypto.randomUUID(), deck: simulator.getDeck(), state: null };
      simulations.addSimulationParticipant(id, seat);
      return seat.id;
    },
  };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('opening a table', () => {
  it('lets only the page that entered last save and tear down', async () => {
    const { open, simulator, stored } = setUp();
    const [first, second] = [tableDeck(), tableDeck()];
    const lower = await open(first);
    const firstDeal = simulator.current.id;
    const upper = await open(second);
    simulator.draw();
    expect(stored(first.id).state?.hand).toHaveLength(7);
    expect(stored(second.id).state?.hand).toHaveLength(8);

    lower.get(TableSession).enter();
    await pass();
    upper.destroy();
    expect(simulator.current.id).toBe(firstDeal);
    simulator.drawCards(2);
    expect(stored(first.id).state?.hand).toHaveLength(9);
    lower.destroy();
    expect(stored(first.id).state?.hand).toHaveLength(9);
    expect(simulator.getDeck()).toBeUndefined();
  });

  it('plays and saves a stored game whose deck is out of reach, and explains a new one', async () => {
    const { open, simulator, stored } = setUp();
    const deck = tableDeck();
    (await open(deck)).destroy();
    await open(deck.id);
    simulator.draw();
    expect(stored(deck.id).state?.hand).toHaveLength(8);

    const failed = await open(crypto.randomUUID());
    expect(failed.get(TableSession).failure()).toMatch(/could not be loaded/);
  });

  it.each([
    ['Continue', 52],
    ['Use new version', 54],
  ])('asks about an edited deck only: "%s"', async (answer, librarySize) => {
    const { open, simulator, overlays, stored } = setUp();
    const deck = tableDeck(60);
    await open(deck);
    simulator.draw();
    await open(deck);
    expect(overlays.created).toEqual([]);

    await open(tableDeck(61, { id: deck.id }));
    await (await overlays.top('alert')).press(answer);
    await pass();
    expect(stored(deck.id).state?.library).toHaveLength(librarySize);
  });

  it('notices an edit that concerns Attractions alone', async () => {
    const { open, overlays, stored } = setUp();
    const deck = tableDeck();
    await open(deck);
    const attractions = tableEntries([{ name: 'Stand', type_line: 'Artifact — Attraction' }]);
    await open({ ...deck, sb: attractions });
    await (await overlays.top('alert')).press('Use new version');
    await pass();
    expect(stored(deck.id).state?.other).toHaveLength(1);
  });

  it('resets the board on screen alone, or all of them', async () => {
    const { play, addSeat, participants, overlays, stored, simulator } = setUp();
    const { page, deck } = await play('hand');
    const firstDeal = simulator.current.id;
    participants.viewParticipant(addSeat(deck.id));
    for (const [scope, isKept] of [
      ['Current', true],
      ['All', false],
    ] as const) {
      const deal = simulator.current.id;
      void page.get(GameReset).reset({ prompt: true });
      await (await overlays.top('alert')).press(scope);
      await pass();
      expect(simulator.current.id).not.toBe(deal);
      expect(stored(deck.id).state?.id === firstDeal).toBe(isKept);
    }
  });
});

describe('playing cards', () => {
  it('acts on each of several quick taps, but on neither tap of a double tap', async () => {
    const { play, find, overlays } = setUp();
    const { page, gesture } = await play(
      'battlefield',
      { name: 'A' },
      { name: 'B' },
      { name: 'C' },
    );
    for (const name of 'ABCC') page.get(CardPlay).onCardTapped(gesture(name));
    await pass(301);
    expect([...'ABC'].map((name) => !!find(name).rotated)).toEqual([true, true, false]);
    expect((await overlays.top('actionSheet')).options.subHeader).toBe('C');
  });

  it('drops a waiting tap, effect and sheet when another board has come on screen', async () => {
    const { play, addSeat, participants, simulator, choose, find } = setUp();
    const army = { name: 'Army', type_line: 'Creature — Army' };
    const { page, deck, gesture } = await play('battlefield', army);
    const [first, second] = [participants.getActingParticipantId(), addSeat(deck.id)];
    participants.viewParticipant(second);
    simulator.keep();
    simulator.move(find('Army'), 0, 'sideboard', 'battlefield');
    page.get(CardPlay).onCardTapped(gesture('Army'));
    await page.get(SimulatorCardActionsService).showCardActions(null, find('Army'), 'battlefield');

    participants.viewParticipant(first);
    simulator.setCounters(find('Army'), 5);
    await choose('Add counter');
    await pass(500);
    expect(find('Army').counters).toBe(5);
    expect(find('Army').rotated).toBeFalsy();
  });

  it('neither changes nor gives away a locked board', async () => {
    const { play, find, overlays, simulator, viewFullImage } = setUp();
    const { page, gesture } = await play('battlefield', { name: 'A' }, { name: 'Morph' });
    simulator.addCounters(find('A'), 2);
    simulator.morph(find('Morph'));
    simulator.setLibraryVisibleCount(1);
    TestBed.inject(SimulatorInteractionService).setPlayable(false);
    const cards = page.get(CardPlay);
    cards.onCountersTapped(gesture('A'));
    cards.onCountersPressed(gesture('A'));
    cards.onCountersPressed(gesture('A'));
    cards.onCardTapped(gesture('Morph'), { tapCount: 2 });
    cards.onCardPressed({ card: simulator.zone('library')[0]!, zone: 'library' });
    await TestBed.inject(SimulatorActionsService).showZoneActionsMenu(null, 'hand');
    await pass(500);
    expect(find('A').counters).toBe(2);
    expect(overlays.created).toEqual([]);
    expect(viewFullImage).not.toHaveBeenCalled();
  });

  it('puts a card into its own row, whichever way it comes onto the battlefield', async () => {
    const { play, find, choose } = setUp();
    const [bear, imp] = ['Bear', 'Imp'].map((name) => ({ name, type_line: 'Creature' }));
    const { page } = await play('graveyard', bear!, imp!);
    await page
      .get(SimulatorCardActionsService)
      .showCardMoveActions(null, find('Bear'), 'graveyard');
    await choose('Battlefield');
    const pile = { from: 'graveyard', to: 'battlefield', source: 0, target: 0 } as const;
    page.get(CardPlay).onZoneIndexTransfer({ ...pile, data: find('Imp') }, 'top');
    expect([find('Bear').role, find('Imp').role]).toEqual(['interactive', 'interactive']);
  });

  it('passes the turn once, however quickly the steps come, and then untaps', async () => {
    const { play, find, simulator, stored } = setUp();
    const { page, deck } = await play('battlefield', { name: 'A' });
    simulator.rotate(find('A'));
    for (let step = 0; step < 9; step++) page.get(TableTurns).nextPhase();
    await pass(250);
    expect(stored(deck.id)).toMatchObject({ turn: { num: 1 }, state: { phase: 'untap' } });
    expect([simulator.count('hand'), find('A').rotated]).toEqual([8, false]);
  });
});

describe('sheets', () => {
  it('offers the ordinary search to a fetch land whose targets are unknown', async () => {
    const { play, find, choose, simulator } = setUp();
    const oracle_text =
      '{T}, Sacrifice this: Search your library for a basic land card, put it onto the battlefield.';
    const { page } = await play('battlefield', { name: 'Vein', type_line: 'Land', oracle_text });
    await page.get(SimulatorCardActionsService).showCardActions(null, find('Vein'), 'battlefield');
    const [wanted] = simulator.zone('library').sort((a, b) => a.name.localeCompare(b.name));
    await choose('Ability: Search Library for a card', 'Library (Top)');
    expect(simulator.zone('library')[0]?.name).toBe(wanted?.name);
    expect(simulator.getLibraryVisibleCount()).toBe(1);
  });

  it('lets the player pick a token whose printing the catalogue lacks', async () => {
    const { play, choose, chooseCard } = setUp();
    const all_parts = [{ id: 'a', name: 'Cat', component: 'token', type_line: 'Token Creature' }];
    const { gesture, page } = await play('battlefield', { name: 'Breeder', all_parts });
    page.get(CardPlay).onCardContextMenu(gesture('Breeder'));
    await pass(301);
    await choose('Ability: Create Cat');
    expect(chooseCard.mock.lastCall?.[0].title).toBe('Create a token / emblem');
  });

  it('lists the loyalty abilities that can be paid, and runs what one does', async () => {
    const { play, find, choose, simulator, overlays } = setUp();
    const oracle_text = '−3: Look at the top two cards of your library.\n−8: Win.';
    const { page, gesture } = await play('battlefield', {
      name: 'W',
      type_line: 'Planeswalker',
      oracle_text,
    });
    simulator.setCounters(find('W'), 3);
    page.get(CardPlay).onCountersTapped(gesture('W'));
    const ability = '-3: Look at the top two cards of your librar...';
    expect((await overlays.top('actionSheet')).labels).toEqual([
      'Reset loyalty',
      'View card actions',
      ability,
      'Cancel',
    ]);
    expect(TestBed.inject(SimulatorInteractionService).isDragEnabled()).toBe(false);
    await choose(ability);
    expect([find('W').counters, simulator.getLibraryVisibleCount()]).toEqual([0, 2]);
    expect(TestBed.inject(SimulatorInteractionService).isDragEnabled()).toBe(true);
  });

  it.each([
    ['', 3],
    ['2.5', 2],
    ['14', 0],
    ['many', 0],
  ])('reads "%s" as the number of cards to mill', async (cards, milled) => {
    const { play, choose, simulator, overlays } = setUp();
    await play('hand');
    void TestBed.inject(SimulatorActionsService).moveXCards('library', { source: 'top' });
    await (await overlays.top('alert')).press('Okay', { cards });
    await pass();
    if (milled) await choose('Graveyard');
    expect(overlays.showing('actionSheet')).toEqual([]);
    expect(simulator.count('graveyard')).toBe(milled);
  });
});
