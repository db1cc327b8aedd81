/*
 * Plays the game table and checks what ends up on the board, in the stored table and in the
 * overlays. Each test sets up its own table, opens decks or deals a board, and acts through
 * gestures, sheets or services. Timers are faked, so the waits for double taps and delayed effects
 * take no real time. The expected hand and library sizes follow from an opening hand of seven
 * cards.
 */
import { TestBed } from '@angular/core/testing';
import { SimulatorInteractionService } from '#simulator/core';
import { tableDeck, tableEntries } from '#simulator/core/testing';
import { SimulatorActionsService } from '../actions/simulator-actions-service';
import { SimulatorCardActionsService } from './card-sheet/simulator-card-actions-service';
import { CardPlay } from './play/card-play';
import { GameReset } from './session/game-reset';
import { TableSession } from './session/table-session';
import { pass, setUpTable } from './testing';
import { TableTurns } from './turns/table-turns';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('opening a table', () => {
  it('lets only the page that entered last save and tear down', async () => {
    const { open, simulator, stored } = setUpTable();
    const [first, second] = [tableDeck(), tableDeck()];
    const lower = await open(first);
    const firstDeal = simulator.current.id;
    const upper = await open(second);
    simulator.draw();
    // Seven cards were dealt to both; the draw belongs to the upper page's deck alone, which makes
    // 7 and 8.
    expect(stored(first.id).state?.hand).toHaveLength(7);
    expect(stored(second.id).state?.hand).toHaveLength(8);

    lower.get(TableSession).enter();
    await pass();
    // The upper page no longer owns the table, so destroying it must leave the lower one's deal
    // running.
    upper.destroy();
    expect(simulator.current.id).toBe(firstDeal);
    simulator.drawCards(2);
    expect(stored(first.id).state?.hand).toHaveLength(9);
    lower.destroy();
    expect(stored(first.id).state?.hand).toHaveLength(9);
    // The owner's end clears the simulator, while the stored game keeps its nine cards.
    expect(simulator.getDeck()).toBeUndefined();
  });

  it('plays and saves a stored game whose deck is out of reach, and explains a new one', async () => {
    const { open, simulator, stored } = setUpTable();
    const deck = tableDeck();
    (await open(deck)).destroy();
    // Opened by its id alone, so the stored game is the one source left: its seven cards and the
    // draw give 8.
    await open(deck.id);
    simulator.draw();
    expect(stored(deck.id).state?.hand).toHaveLength(8);

    const failed = await open(crypto.randomUUID());
    expect(failed.get(TableSession).failure()).toMatch(/could not be loaded/);
  });

  // Continuing keeps the played game, with 60 - 7 - 1 = 52 cards in the library. The new version
  // deals its 61 cards afresh, which leaves 61 - 7 = 54.
  it.each([
    ['Continue', 52],
    ['Use new version', 54],
  ])('asks about an edited deck only: "%s"', async (answer, librarySize) => {
    const { open, simulator, overlays, stored } = setUpTable();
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

  it('offers no restart after an edit of notes, tags or stars', async () => {
    const { open, overlays } = setUpTable();
    const deck = tableDeck();
    await open(deck);
    // Changes the details and, once reversed, the order of the cards, but not which cards there
    // are.
    const main = deck.main.map((card) => ({ ...card, details: { tags: ['draw'] } }));
    await open({ ...deck, main: main.reverse(), name: 'Renamed', tags: ['x'], notes: 'y' });
    expect(overlays.created).toEqual([]);
    await open({ ...deck, format: 'legacy' });
    expect(overlays.showing('alert')).toHaveLength(1);
  });

  it('notices an edit that concerns Attractions alone', async () => {
    const { open, overlays, stored } = setUpTable();
    const deck = tableDeck();
    await open(deck);
    // The main deck stays the same, so the one Attraction in the sideboard has to trigger the
    // question. It is dealt into the `other` zone.
    const attractions = tableEntries([{ name: 'Stand', type_line: 'Artifact — Attraction' }]);
    await open({ ...deck, sb: attractions });
    await (await overlays.top('alert')).press('Use new version');
    await pass();
    expect(stored(deck.id).state?.other).toHaveLength(1);
  });

  it('resets the board on screen alone, or all of them and the turns', async () => {
    const { play, addSeat, participants, overlays, stored, simulator } = setUpTable();
    const { page, deck } = await play('hand');
    const firstDeal = simulator.current.id;
    page.get(TableTurns).adjustTurnCount(participants.getActingParticipant()!, { turn: 3 });
    // The added seat comes on screen, so `Current` resets that one and the deck's own stored state
    // keeps its first deal.
    participants.viewParticipant(addSeat(deck.id));
    // Resetting one board leaves both turns at 3; resetting all gives the first seat a new deal as
    // well and puts both turns at 0.
    for (const [scope, isKept, turns] of [
      ['Current', true, [3, 3]],
      ['All', false, [0, 0]],
    ] as const) {
      const deal = simulator.current.id;
      // Not awaited, because the reset waits for the answer that the next line gives.
      void page.get(GameReset).reset({ prompt: true });
      await (await overlays.top('alert')).press(scope);
      await pass();
      expect(simulator.current.id).not.toBe(deal);
      expect(stored(deck.id).state?.id === firstDeal).toBe(isKept);
      expect(participants.getParticipants().map(({ turn }) => turn?.num)).toEqual(turns);
    }
  });
});

describe('playing cards', () => {
  it('acts on each of several quick taps, but on neither tap of a double tap', async () => {
    const { play, find, overlays } = setUpTable();
    const { page, gesture } = await play(
      'battlefield',
      { name: 'A' },
      { name: 'B' },
      { name: 'C' },
    );
    // C is tapped twice in a row, and the taps on A and B must survive a tap on another card that
    // follows at once.
    for (const name of 'ABCC') page.get(CardPlay).onCardTapped(gesture(name));
    await pass(301);
    // After 301 ms A and B are rotated, whereas C has opened its actions instead of rotating.
    expect([...'ABC'].map((name) => !!find(name).rotated)).toEqual([true, true, false]);
    expect((await overlays.top('actionSheet')).options.subHeader).toBe('C');
  });

  it('drops a waiting tap, effect and sheet when another board has come on screen', async () => {
    const { play, addSeat, participants, simulator, choose, find } = setUpTable();
    const army = { name: 'Army', type_line: 'Creature — Army' };
    const { page, deck, gesture } = await play('battlefield', army);
    const [first, second] = [participants.getActingParticipantId(), addSeat(deck.id)];
    participants.viewParticipant(second);
    simulator.keep();
    // From here three things are left pending on the second board: the counter that an arriving
    // Army gets, the tap and an open sheet.
    simulator.move(find('Army'), 0, 'sideboard', 'battlefield');
    page.get(CardPlay).onCardTapped(gesture('Army'));
    await page.get(SimulatorCardActionsService).showCardActions(null, find('Army'), 'battlefield');

    participants.viewParticipant(first);
    simulator.setCounters(find('Army'), 5);
    // The sheet still belongs to the second board, so its choice must not raise the 5 counters set
    // here.
    await choose('Add counter');
    await pass(500);
    expect(find('Army').counters).toBe(5);
    expect(find('Army').rotated).toBeFalsy();
  });

  it('neither changes nor gives away a locked board', async () => {
    const { play, find, overlays, simulator, viewFullImage } = setUpTable();
    const { page, gesture } = await play('battlefield', { name: 'A' }, { name: 'Morph' });
    simulator.addCounters(find('A'), 2);
    simulator.morph(find('Morph'));
    simulator.setLibraryVisibleCount(1);
    // Locked after the board is prepared, since the setup itself needs to change it.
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
    const { play, find, choose } = setUpTable();
    const [bear, imp] = ['Bear', 'Imp'].map((name) => ({ name, type_line: 'Creature' }));
    const { page } = await play('graveyard', bear!, imp!);
    await page
      .get(SimulatorCardActionsService)
      .showCardMoveActions(null, find('Bear'), 'graveyard');
    await choose('Battlefield');
    // The second way is a drag from the pile, which has to end in the same row as the choice in
    // the sheet.
    const pile = { from: 'graveyard', to: 'battlefield', source: 0, target: 0 } as const;
    page.get(CardPlay).onZoneIndexTransfer({ ...pile, data: find('Imp') }, 'top');
    expect([find('Bear').role, find('Imp').role]).toEqual(['interactive', 'interactive']);
  });

  it('passes the turn once, however quickly the steps come, and then untaps', async () => {
    const { play, find, simulator, stored } = setUpTable();
    const { page, deck } = await play('battlefield', { name: 'A' });
    simulator.rotate(find('A'));
    // Nine steps without any time between them run past the end of the turn, which may count once:
    // turn 1, one draw on top of seven cards, and A untapped.
    for (let step = 0; step < 9; step++) page.get(TableTurns).nextPhase();
    await pass(250);
    expect(stored(deck.id)).toMatchObject({ turn: { num: 1 }, state: { phase: 'untap' } });
    expect([simulator.count('hand'), find('A').rotated]).toEqual([8, false]);
  });

  it('passes once on a double click, and starts a deck that is added at the same turn', async () => {
    const { play, stored, addSeat, simulations } = setUpTable();
    const { page, deck } = await play('hand');
    const turns = page.get(TableTurns);
    turns.passTurn();
    // Two calls 300 ms apart count as one pass.
    await pass(300);
    turns.passTurn();
    await pass(500);
    expect(stored(deck.id).turn).toEqual({ num: 1 });
    turns.passTurn();
    // The pass before this makes it turn 2, and the new seat joins at 2 rather than at the start.
    const added = addSeat(deck.id);
    const seats = simulations.query.getEntity(deck.id)!.participants;
    expect(seats.map(({ id, turn }) => [id === added, turn?.num])).toEqual([
      [false, 2],
      [true, 2],
    ]);
  });

  it('takes back the counters that a card came with when its move is undone', async () => {
    const { play, find, simulator } = setUpTable();
    await play('hand', { name: 'Army', type_line: 'Creature — Army' });
    simulator.move(find('Army'), 0, 'hand', 'battlefield');
    // The counter is added with a delay, but a single undo has to take it back together with the
    // move.
    await pass(100);
    expect(find('Army').counters).toBe(1);
    simulator.undo();
    expect(simulator.isCardInZone(find('Army'), 'hand')).toBe(true);
  });
});

describe('sheets', () => {
  it('offers the ordinary search to a fetch land whose targets are unknown', async () => {
    const { play, find, choose, simulator } = setUpTable();
    const oracle_text =
      '{T}, Sacrifice this: Search your library for a basic land card, put it onto the battlefield.';
    const { page } = await play('battlefield', { name: 'Vein', type_line: 'Land', oracle_text });
    await page.get(SimulatorCardActionsService).showCardActions(null, find('Vein'), 'battlefield');
    // The picker lists cards by name, so the first by name is the one expected on top.
    const [wanted] = simulator.zone('library').sort((a, b) => a.name.localeCompare(b.name));
    await choose('Ability: Search Library for a card', 'Library (Top)');
    expect(simulator.zone('library')[0]?.name).toBe(wanted?.name);
    expect(simulator.getLibraryVisibleCount()).toBe(1);
  });

  it('lets the player pick a token whose printing the catalogue lacks', async () => {
    const { play, choose, chooseCard } = setUpTable();
    // No printing is known for this id, so choosing the ability must fall back to the general
    // token picker.
    const all_parts = [{ id: 'a', name: 'Cat', component: 'token', type_line: 'Token Creature' }];
    const { gesture, page } = await play('battlefield', { name: 'Breeder', all_parts });
    page.get(CardPlay).onCardContextMenu(gesture('Breeder'));
    await pass(301);
    await choose('Ability: Create Cat');
    expect(chooseCard.mock.lastCall?.[0].title).toBe('Create a token / emblem');
  });

  it('lists the loyalty abilities that can be paid, and runs what one does', async () => {
    const { play, find, choose, simulator, overlays } = setUpTable();
    // With 3 counters the first ability can be paid and the second, at 8, cannot, so one of the
    // two is listed. Its label has a plain hyphen for the minus sign and is cut short.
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
    // An open sheet blocks dragging, and the choice releases it.
    expect(TestBed.inject(SimulatorInteractionService).isDragEnabled()).toBe(false);
    await choose(ability);
    expect([find('W').counters, simulator.getLibraryVisibleCount()]).toEqual([0, 2]);
    expect(TestBed.inject(SimulatorInteractionService).isDragEnabled()).toBe(true);
  });

  // An empty input falls back to 3 and 2.5 is cut to 2, while 14 and a word mill nothing.
  it.each([
    ['', 3],
    ['2.5', 2],
    ['14', 0],
    ['many', 0],
  ])('reads "%s" as the number of cards to mill', async (cards, milled) => {
    const { play, choose, simulator, overlays } = setUpTable();
    await play('hand');
    void TestBed.inject(SimulatorActionsService).moveXCards('library', { source: 'top' });
    await (await overlays.top('alert')).press('Okay', { cards });
    await pass();
    // The destination is asked for when the number was accepted, so the other cases must leave no
    // sheet open.
    if (milled) await choose('Graveyard');
    expect(overlays.showing('actionSheet')).toEqual([]);
    expect(simulator.count('graveyard')).toBe(milled);
  });
});
