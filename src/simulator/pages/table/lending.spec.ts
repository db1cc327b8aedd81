/*
 * Checks the lending of cards between the seats of one table. A lent card is listed in its owner's
 * `controlled`, while the borrower's battlefield holds a copy that points back through `ownerId`
 * and `ownerSimulatorId`. `faultsOf` compares the two sides, and the first test describes random
 * courses of moves around it. The other two tests follow one card each: out to a borrower and back
 * by "Re-take control".
 */
import * as fc from 'fast-check';
import { ALL_ZONES, type SimulationParticipant, stateOf } from '#simulator/core';
import { tableDeck } from '#simulator/core/testing';
import { namePlayer } from '../tools/merge-gamelogs';
import { CardEntries } from './card-sheet/card-entries';
import { SimulatorCardActionsService } from './card-sheet/simulator-card-actions-service';
import { TableDecks } from './menus/table-decks';
import { CardPlay } from './play/card-play';
import { ZoneViews } from './play/zone-views';
import { GameReset } from './session/game-reset';
import { pass, setUpTable } from './testing';

const DECK_SIZE = 12;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** What is wrong with the cards of a table, in words. */
function faultsOf(participants: readonly SimulationParticipant[]): string[] {
  // The test is against null, so that a card numbered 0 would count as a copy too. `holder`
  // records whose battlefield it lies on, for the comparison with `controllerId`.
  const copies = participants.flatMap((part) =>
    (stateOf(part)?.battlefield ?? [])
      .filter(({ ownerSimulatorId }) => ownerSimulatorId != null)
      .map((card) => ({ ...card, holder: part.id })),
  );
  const lent = participants.flatMap((part) => stateOf(part)?.controlled ?? []);
  // Needs all three conditions: the numbers repeat between games, so a number without its owner
  // could match a stranger's card.
  const copiesOf = (card: (typeof lent)[number]) =>
    copies.filter(
      (copy) =>
        copy.holder === card.controllerId &&
        copy.ownerId === card.ownerId &&
        copy.ownerSimulatorId === card.simulatorId,
    ).length;
  const counts = participants.map((part) => {
    const state = stateOf(part);
    const all = ALL_ZONES.flatMap((zone) => state?.[zone] ?? []);
    // Cards with `exists_in` aren't part of the dealt deck. A seat that has no state yet passes as
    // complete.
    return state ? all.filter((card) => !card.exists_in).length : DECK_SIZE;
  });
  // A lent card without a copy is no fault, as it may still wait to be taken. Two copies and only
  // one lent card that has any copy means that one copy is an orphan.
  return [
    ...counts.filter((count) => count !== DECK_SIZE).map((count) => `${count} dealt cards`),
    ...lent.filter((card) => copiesOf(card) > 1).map(({ name }) => `${name} was copied`),
    ...(copies.length > lent.filter(copiesOf).length ? ['a copy without its original'] : []),
  ];
}

it('neither adds nor loses a card, however cards are lent and players come and go', async () => {
  const { open, addSeat, simulator, simulations, participants } = setUpTable();
  // Repeated names raise the odds: "lend" is 2 of 14 entries, "reset" 1 of 14. `n` runs from 0 to
  // 12 and is cut to size by each action that uses it.
  const move = fc.record({
    action: fc.constantFrom(
      ...(['lend', 'lend', 'take', 'take', 'takeTwice', 'return', 'retake'] as const),
      ...(['view', 'view', 'undo', 'redo', 'reset', 'leave', 'join'] as const),
    ),
    n: fc.nat(DECK_SIZE),
  });
  const course = async (moves: { action: string; n: number }[]) => {
    const deck = tableDeck(DECK_SIZE);
    const page = await open(deck);
    const views = page.get(ZoneViews);
    // Read anew at each call, since seats are added and removed along the way.
    const seats = () => simulations.query.getEntity(deck.id)!.participants;
    const actingId = () => participants.getActingParticipantId()!;
    const join = () => seats().length < 4 && addSeat(deck.id);
    // Runs the handler of the nth control button that the card offers. Without such a button
    // nothing happens, so a move that makes no sense at the moment is simply skipped.
    const press = (card: Parameters<CardEntries['getControlActionButtons']>[0], n = 0) =>
      page.get(CardEntries).getControlActionButtons(card).at(n)?.handler?.();
    // The cards on the stack that have an owner: with true those of the acting player, with false
    // those that others have lent.
    const waiting = (isOurs: boolean) =>
      views.cardsStack().filter((card) => card.ownerId && (card.ownerId === actingId()) === isOurs);

    const actions: Record<string, (n: number) => unknown> = {
      join,
      // Needs a second seat. With 3 seats and 12 cards of one's own, `n` = 5 picks the card at
      // index 5 and button 5 % 2 = 1.
      lend: (n) => {
        const own = simulator.getAllCards().filter((card) => !card.exists_in);
        return seats().length > 1 && press(own[n % own.length]!, n % (seats().length - 1));
      },
      take: () =>
        waiting(false)
          .slice(0, 1)
          .map((card) => press(card)),
      // The list is read once, so the second press hits a card that was already taken. It must not
      // make a second copy.
      takeTwice: () => waiting(false).flatMap((card) => [press(card), press(card)]),
      retake: () =>
        waiting(true)
          .slice(0, 1)
          .map((card) => press(card)),
      return: () =>
        simulator
          .zone('battlefield')
          .filter(simulator.isCardControlled)
          .map((card) => press(card)),
      view: (n) => participants.viewParticipant(seats()[n % seats().length]!.id),
      undo: () => simulator.undo(),
      redo: () => simulator.redo(),
      reset: () => page.get(GameReset).reset({ active: true }),
      leave: (n) => page.get(TableDecks).removeDeck(seats()[n % seats().length]!.id),
    };
    // Lending needs somebody to lend to, so a seat is added before the first move.
    join();
    for (const { action, n } of moves) {
      // Some actions return an array of results, which `await` doesn't wait for one by one; hence
      // the pause that follows.
      await actions[action]!(n);
      await pass(10);
      expect(faultsOf(seats())).toEqual([]);
      // Whatever isn't in a borrower's hands can be taken back.
      const isHeld = (card: { simulatorId: number }) =>
        seats().some((seat) =>
          stateOf(seat)?.battlefield.some(
            (copy) => copy.ownerId === actingId() && copy.ownerSimulatorId === card.simulatorId,
          ),
        );
      // Of 3 cards that the acting player has lent, with 1 on a battlefield, the other 2 must be
      // waiting on the stack.
      const missing = simulator.current.controlled.filter((card) => !isHeld(card));
      expect(waiting(true)).toHaveLength(missing.length);
    }
    page.destroy();
  };
  await fc.assert(fc.property(fc.array(move, { minLength: 40, maxLength: 80 }), course), {
    numRuns: 30,
  });
}, 60_000);

it('lets an owner take a card back from the board of a player who is gone for good', async () => {
  const { open, addSeat, choose, simulator, simulations, participants } = setUpTable();
  const { id } = tableDeck(DECK_SIZE);
  const page = await open(tableDeck(DECK_SIZE, { id }));
  const [ownerId, goneId] = [participants.getActingParticipantId()!, addSeat(id)];
  const [card] = simulator.zone('hand');
  const lent = simulator.setController(card!, { controllerId: goneId, ownerId });
  participants.viewParticipant(goneId);
  await participants.passCardControl(lent, 'battlefield');
  // Splits the seats between two users. The id of the second seat serves as a user id that differs
  // from the current user's.
  for (const [seat, user] of [
    [ownerId, participants.getCurrentUserId()],
    [goneId, goneId],
  ] as const)
    simulations.updateSimulationParticipant(id, { id: seat, controllers: [user] });

  const [copy] = simulator.zone('battlefield');
  // The board on view belongs to somebody else now, so the actions are opened as read-only.
  const options = { readonly: true };
  await page.get(SimulatorCardActionsService).showCardActions(null, copy!, 'battlefield', options);
  await choose('Re-take control');
  // Taking the card back also switches from the borrower's seat to the owner's, which is why the
  // next line reads the owner's stack.
  expect(participants.getActingParticipantId()).toBe(ownerId);
  expect(simulator.zone('stack').map(({ name }) => name)).toEqual([card!.name]);
  const nameOf = (one: string) =>
    participants.getParticipantName(participants.getParticipantById(one)?.id);
  // Other log lines may stand between these. The loan is logged without the card's name, the
  // return with it.
  expect(simulator.gamelog().map((line) => namePlayer(line, nameOf).message)).toEqual(
    expect.arrayContaining([
      'Gave control of a card to P-2',
      `Returned control of '${card!.name}' to P-1`,
    ]),
  );

  // Back to the borrower's board, where the copy must be gone.
  participants.viewParticipant(goneId);
  expect(simulator.zone('battlefield')).toEqual([]);
});

it('lends a face-down card as a secret that only its two players know', async () => {
  const { open, addSeat, choose, simulator, simulations, participants } = setUpTable();
  const { id } = tableDeck(DECK_SIZE);
  const page = await open(tableDeck(DECK_SIZE, { id }));
  const [ownerId, borrowerId] = [participants.getActingParticipantId()!, addSeat(id)];
  const [card] = simulator.manifest(1);
  // These four values have to survive both ways, to the borrower and back.
  const secret = { faceDown: true, note: 'manifest', stats: '2/2', role: 'interactive' };
  const lent = simulator.setController(card!, { controllerId: borrowerId, ownerId });

  participants.viewParticipant(borrowerId);
  await participants.passCardControl(lent, 'battlefield', { role: 'interactive' });
  const [copy] = simulator.zone('battlefield');
  expect(copy).toMatchObject(secret);
  // The borrower may see the face although the card lies face down.
  expect(simulator.isCardVisible(copy)).toBe(true);

  // Its owner finds it on the borrower's board all the same.
  for (const seat of [ownerId, borrowerId]) {
    const controllers = [seat === ownerId ? participants.getCurrentUserId() : seat];
    simulations.updateSimulationParticipant(id, { id: seat, controllers });
  }
  // The double tap opens the actions here, in place of the direct call in the test above.
  page.get(CardPlay).onCardTapped({ card: copy!, zone: 'battlefield' }, { tapCount: 2 });
  await pass(500);
  await choose('Re-take control');
  expect(simulator.zone('battlefield')).toMatchObject([secret]);
});
