/*
 * Plays a table that isn't hosted through the real services, with only the card lookup replaced.
 * Before each test the seats a, b and c are stored under the id `t`, and the engine is started
 * from that table. The tests then change seats through `SimulationService` and read the outcome
 * from the participants service or the engine, so they cover how stored record, viewed seat and
 * running game fit together.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { CardPopulater } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { Time } from '#util';
import { SimulatorService } from '../engine';
import { SimulationParticipantsService } from '../participants';
import { getReducedDeck } from '../rules';
import { FIRST_VERSION_TABLE, tableDeck } from '../testing';
import { SimulationService } from './simulation-service';
import { SimulationStore } from './simulation-store';
import { StartingHandReporter } from './starting-hand-reporter';

describe('a local table', () => {
  let simulations: SimulationService,
    participants: SimulationParticipantsService,
    simulator: SimulatorService;

  beforeEach(() => {
    // Answers at once with a built card for whatever id is asked, so no test waits for card data.
    const populater = { get: (id: string) => of(buildCard({ id })) };
    TestBed.configureTestingModule({
      providers: [provideTestCore(), { provide: CardPopulater, useValue: populater }],
    });
    simulations = TestBed.inject(SimulationService);
    participants = TestBed.inject(SimulationParticipantsService);
    simulator = TestBed.inject(SimulatorService);
    const table = simulations.create({
      id: 't',
      partId: 'a',
      deck: tableDeck(),
      source: 'deck',
      sourceId: 't',
    });
    // Has to come before the seats are added, since `addSimulationParticipant` reads the seats
    // from the store and writes the longer list back there. `table` itself goes on listing only a.
    simulations.saveSimulationLocal(table);
    // `create` reduces the deck of a by itself, but a seat added later keeps its deck as given, so
    // it is reduced here.
    for (const id of ['b', 'c'])
      simulations.addSimulationParticipant('t', { id, deck: getReducedDeck(tableDeck()) });
    participants.initParticipants(table);
  });

  it('resumes a stored game, and deals anew once it is emptied', () => {
    simulations.saveSimulationLocal(FIRST_VERSION_TABLE);
    participants.initParticipants(FIRST_VERSION_TABLE);
    const deal = simulator.current.id;
    simulations.updateSimulationParticipant('t', { id: 'a', state: simulator.current });
    simulator.draw();
    // A null state leaves the stored one alone. The store still holds the game from before the
    // draw, so going back to a shows 7 cards in hand.
    simulations.updateSimulationParticipant('t', { id: 'a', state: null });
    participants.viewParticipant('b');
    expect(simulator.count('battlefield')).toBe(1);
    participants.viewParticipant('a');
    expect([simulator.current.id, simulator.count('hand')]).toEqual([deal, 7]);

    // Unlike null, `{}` is written over the stored game, which leaves nothing to resume and leads
    // to a new deal with another id.
    simulations.updateSimulationParticipant('t', { id: 'a', state: {} });
    participants.viewParticipant('a', { reset: true });
    expect(simulator.current.id).not.toBe(deal);
  });

  // With 2, 1 and 1 turns, b and c tie for the fewest and b sits earlier, so b is on turn and c
  // follows. The previous seat is c because the order wraps round from a.
  it('gives the turn to the earliest seat with the fewest turns', () => {
    for (const [id, num] of Object.entries({ a: 2, b: 1, c: 1 }))
      simulations.updateSimulationParticipant('t', { id, turn: { num } });
    expect([
      participants.getCurrentTurnParticipantId(),
      participants.getNextTurnParticipant()?.id,
    ]).toEqual(['b', 'c']);
    expect([participants.getCurrentTurnNum(), participants.getPrevParticipant()?.id]).toEqual([
      1,
      'c',
    ]);
  });

  // `start` is the turn count at which a seat began the second game: b begins at 3, the others at
  // 4. The number shown is the smallest `num - start` of the table. In the second step b has 4 - 3
  // = 1 but a and c have 4 - 4 = 0, so all show 0; in the last, 2 against 1 gives 1.
  it('shows the turns of a second game, whoever had the last turn of the first', () => {
    const shown = [3, 4, 4, 5].map((num, at) => {
      simulations.updateSimulationParticipant('t', { id: 'b', turn: { num, start: 3 } });
      for (const id of ['a', 'c'])
        simulations.updateSimulationParticipant('t', {
          id,
          turn: { num: at > 1 ? 5 : 4, start: 4 },
        });
      return ['a', 'b', 'c'].map((id) => participants.getCurrentTurnNum(id));
    });
    expect(shown).toEqual([0, 0, 1, 1].map((turn) => [turn, turn, turn]));
  });

  it('gives the borrower of a card a copy that names the original', async () => {
    const lent = simulator.setController(simulator.current.hand[0]!, {
      controllerId: 'b',
      ownerId: 'a',
    })!;
    // The same lent card is checked from both sides: a is viewed here and counts as the sender,
    // and once b is viewed, b is the recipient.
    expect(participants.isCardSender(lent)).toBe(true);
    participants.viewParticipant('b');
    expect(participants.isCardRecipient(lent)).toBe(true);
    await participants.passCardControl(lent, 'battlefield', { role: 'mana' });
    const [copy] = simulator.current.battlefield;
    expect(copy).toMatchObject({ ownerId: 'a', ownerSimulatorId: lent.simulatorId, role: 'mana' });
    expect(participants.isCardController(copy)).toBe(true);
  });

  it('reports each opening hand once, with the cards put back', async () => {
    const save = vi.spyOn(simulations, 'saveStartingHand');
    // Two subscriptions stand for two open pages. They share one stream, so two hands make two
    // posts and not four.
    for (let page = 0; page < 2; page++)
      TestBed.inject(StartingHandReporter).initBeforeGameActionsTracking();
    simulator.mulligan();
    simulator.move(simulator.current.hand[0]!, 0, 'hand', 'library', { target: 'bottom' });
    simulator.keep();
    // Each post is put off with `setTimeout`, so none has happened yet when `keep` returns.
    await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(2));
    const told = save.mock.calls.map(([hand]) => [
      hand.mulligan,
      hand.kept,
      hand.cards.length,
      hand.replaced.length,
    ]);
    // The thrown hand counts itself, 0 + 1, and has 7 cards. The kept one reports the 1 mulligan
    // before it, with 6 cards in hand and 1 put back.
    expect(told).toEqual([
      [1, false, 7, 0],
      [1, true, 6, 1],
    ]);
  });

  it("purges the oldest of the stale and of strangers' tables, and no recent one", async () => {
    const table = simulations.query.getEntity('t')!;
    const aged = (id: string, days: number) => ({
      ...table,
      id,
      updated: new Date(Date.now() - days * Time.DAY),
    });
    // Added to the store directly, because `saveSimulationLocal` would stamp the present time over
    // `updated`.
    TestBed.inject(SimulationStore).add([
      aged('old', 8),
      aged('older', 9),
      { ...aged('foreign', 1), code: '1234' },
    ]);
    // Local tables count after a week, a stranger's at whatever age, so three compete for two
    // places. Newest first they are foreign, old and older, and the last one goes; `t` was saved
    // just now and doesn't compete.
    await simulations.purgeLRU({ maxEntries: 2 });
    expect(simulations.query.getValue().ids).toEqual(['t', 'old', 'foreign']);
  });
});
