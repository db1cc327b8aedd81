/*
 * Produces Arena log events for tests: account data, a match of several games and a draft, each as
 * a generator of steps. `match` plays its games with `MadeUpGame` and attaches the true library to
 * the steps, against which a tracker's view can be compared. The generators of one `MadeUpLog`
 * share its random source and its event counter, so the order in which they are run shapes the
 * log.
 */
import type { ArenaCardEntry, ArenaLogEvent, ArenaTables, GreMessage } from '../tracker';
import { MadeUpGame, type PoolCard, seededRandom, shuffled, stateMessage } from './made-up-game';

export const MADE_UP = {
  account: 'Player#10001',
  opponent: 'Opponent#20002',
  deckId: '0b7d6a52-3c1e-4f0a-9d55-1a2b3c4d5e6f',
  eventId: '5e0c9f1a-7b2d-4c3e-8a4f-0123456789ab',
  draftId: '9a8b7c6d-5e4f-4a3b-9c2d-ba9876543210',
};

/** An event, and during a started game the names that the player's library truly holds after it. */
export interface LogStep {
  event: ArenaLogEvent;
  library?: string[];
}

/**
 * A fixed start instead of the clock keeps repeated logs equal, down to their timestamps. Months
 * count from 0 here.
 */
const START = Date.UTC(2026, 0, 10, 12);
const SECONDS_PER_EVENT = 3;

/**
 * Keys the cards by Arena id. A card without a number of its own gets its id as one, so card 1000
 * has the collector number "1000".
 */
export function tablesOf(pool: readonly (PoolCard & { set?: string; number?: string })[]) {
  const cards = pool.map(({ arena_id: grpid, name, set = 'TST', number = `${grpid}` }) => [
    grpid,
    { grpid, name, set, collector_number: number },
  ]);
  return { cards: Object.fromEntries(cards), abilities: {} } as Required<ArenaTables>;
}

/** Cards for tests. Each name has two printings, and the first ten names are lands. */
export function testPool(size = 60): PoolCard[] {
  // Indexes 18 and 19 both give "Card 9", the last land; index 20 starts "Card 10". A pool of 20
  // or fewer therefore has no other cards, and decks made from it would be all lands.
  return Array.from({ length: size }, (_, index) => ({
    arena_id: 1000 + index,
    name: `Card ${index >> 1}`,
    isLand: index < 20,
  }));
}

/**
 * Groups copies in order of first appearance: the ids 1000, 1000, 1002 become 1000 with quantity 2
 * and 1002 with quantity 1.
 */
function counted(cards: readonly PoolCard[]): ArenaCardEntry[] {
  const groups = Map.groupBy(cards, ({ arena_id }) => arena_id);
  return [...groups].map(([arena_id, copies]) => ({ arena_id, quantity: copies.length }));
}

const idsOf = (cards: readonly PoolCard[]) => cards.map(({ arena_id }) => arena_id);

/** Writes logs of things that never happened. The same pool and seed give the same log. */
export class MadeUpLog {
  private readonly random: () => number;
  private readonly main: PoolCard[];
  private readonly sideboard: PoolCard[];
  private number = 0;

  constructor(
    private readonly pool: readonly PoolCard[],
    private readonly seed = 1,
    private readonly copies = 4,
  ) {
    // `random` must be set first, because both decks draw on it. Swapping the next two lines would
    // change the log of every seed.
    this.random = seededRandom(seed * 7919);
    this.main = this.deck();
    // Two non-land cards, twice each. They come from the whole pool, so the main deck may hold
    // them too.
    this.sideboard = this.some(2, false).flatMap((card) => [card, card]);
  }

  *accountData(): Generator<LogStep> {
    const [name, code] = MADE_UP.account.split('#');
    // Quantities run from 0 to 4: card 1000 gets 0 and is left out of the collection, card 1001
    // gets 1 and is also the one in the inventory delta.
    const owned = this.pool.map(({ arena_id }) => ({ arena_id, quantity: arena_id % 5 }));
    const seasonTimes = { seasonStartTime: '2026-01-01', seasonEndTime: '2026-02-01' };
    yield this.step('client.connected', { platform: 'stage' });
    yield this.step('client.detailed-logs', { enabled: true });
    yield this.step('user.account', { name, code });
    yield this.step(
      'user.collection',
      owned.filter(({ quantity }) => quantity),
    );
    yield this.step('user.decks', [this.submittedDeck()]);
    yield this.step('user.inventory', { gold: 1250, gems: 300 });
    yield this.step('user.inventory-delta', [{ added: { cards: owned.slice(1, 2) } }]);
    yield this.step('user.rank', { constructedClass: 'Gold', constructedLevel: 2 });
    // The tier matches the "Gold" 2 of the event before, so `withRankSteps` finds its 6 steps.
    yield this.step('user.rank-detail', {
      currentSeason: { seasonOrdinal: 7, ...seasonTimes },
      constructedRankInfo: [{ rankClass: 'Gold', level: 2, steps: 6 }],
    });
  }

  /** A best of three that the player wins 2 to 1, with a mulligan and sideboarding. */
  *match({ turns = 8, winners = ['player', 'opponent', 'player'] } = {}): Generator<LogStep> {
    // The counter keeps the ids of several matches in one log apart; a match that opens the log of
    // seed 1 is "match-1-0".
    const matchId = `match-${this.seed}-${this.number}`;
    const seat = this.random() < 0.5 ? 1 : 2;
    const [deck, oppDeck] = [this.submittedDeck(), this.deck()];
    const results: object[] = [];
    yield this.step('event.joined', { id: MADE_UP.eventId, name: 'Sample Ladder', deck });
    yield this.step('game.deck-submitted', deck);
    const opponent = { opponentScreenName: 'Opponent', opponentRankingClass: 'Silver' };
    yield this.step('event.match-created', { matchId, eventId: 'Ladder', ...opponent });

    for (const [index, winner] of winners.entries()) {
      // Later games swap the last three main cards for three from the sideboard, so the deck keeps
      // its size. Each swap starts from the first game's deck, so games two and three use the same
      // list.
      const main = index ? [...this.main.slice(0, -3), ...this.sideboard.slice(0, 3)] : this.main;
      if (index) {
        const deck = { deckcardsList: idsOf(main), sideboardcardsList: idsOf(this.main.slice(-3)) };
        yield this.step('protobuf', { payload: { submitdeckresp: { deck } } });
      }
      // Seat 1's deck has to come first. Each game starts with new ids and life totals, but the
      // random numbers run on from the game before.
      const game = new MadeUpGame(
        seat === 1 ? [main, oppDeck] : [oppDeck, main],
        seat,
        this.random,
      );
      yield* this.opening(game, seat, main, index === 0);
      for (let turn = 1; turn <= turns; turn++) {
        // Each message is wrapped before the next is taken, so `library` matches that very
        // message. Collecting the turn first would give each step the library at the turn's end.
        for (const message of game.turn(turn)) yield this.batch(message, game);
      }
      // The winner is given by `winners` and not by the life totals, which is why the reason is a
      // concession.
      const winningTeamId = winner === 'player' ? seat : 3 - seat;
      results.push({ scope: 'MatchScope_Game', winningTeamId, reason: 'ResultReason_Concede' });
      // `results` is copied because it grows with the next game, which would otherwise change
      // steps that were already handed out.
      const gameInfo = {
        stage: 'GameStage_GameOver',
        matchState: 'MatchState_GameComplete',
        matchID: matchId,
        gameNumber: index + 1,
        results: [...results],
      };
      yield this.batch(stateMessage({ gameInfo, mulliganedHands: game.mulliganedHands }));
    }
    const resultList = [...results, { scope: 'MatchScope_Match', winningTeamId: seat }];
    yield this.step('event.match-ended', { finalMatchResult: { matchId, resultList } });
  }

  *draft(picks = 12): Generator<LogStep> {
    const event = { id: MADE_UP.draftId, name: 'Sample Draft', deck: { format: 'draft' } };
    const picked: PoolCard[] = [];
    yield this.step('event.joined', event);
    for (let pick = 0; pick < picks; pick++) {
      // Packs shrink from 14 cards by one per pick, to no fewer than 1; the twelfth asks for 14 -
      // 11 = 3.
      const pack = this.some(Math.max(1, 14 - pick), false);
      // The card taken from the previous pack, and undefined for the first pack.
      const pickedCard = picked.at(-1) && counted(picked.slice(-1))[0];
      const lists = { packCards: counted(pack), pickedCards: counted(picked) };
      yield this.step('draft.pack-received', { ...lists, pickedCard });
      // The pick is the first card of the pack. An empty pack adds nothing.
      picked.push(...pack.slice(0, 1));
      yield this.step('draft.pick-made', { cardId: pack[0]?.arena_id });
    }
    yield this.step('draft.picks-complete', { ...event, cardPool: counted(picked) });
  }

  /**
   * Goes from the seating and the deck to the hands and the start of play. Steps before the
   * player's own hand is dealt carry no library, as there is none yet.
   */
  private *opening(game: MadeUpGame, seat: number, main: PoolCard[], mulligans: boolean) {
    const reservedPlayers = [
      { playerName: MADE_UP.account, systemSeatId: seat, userId: 'player' },
      { playerName: MADE_UP.opponent, systemSeatId: 3 - seat, userId: 'opponent' },
    ];
    const stateType = 'MatchGameRoomStateType_Playing';
    yield this.step('event.game-config', { stateType, gameRoomConfig: { reservedPlayers } });
    yield this.batch({ connectResp: { deckMessage: { deckCards: idsOf(main) } } });
    const gameInfo = { stage: 'GameStage_Start', matchWinCondition: 'MatchWinCondition_Best2of3' };
    yield this.batch(stateMessage({ gameInfo }));
    yield this.batch(game.deal(3 - seat));
    yield this.batch(game.deal(seat), game);
    // Dealing again to a seat that holds a hand counts as a mulligan, so the player goes on with 6
    // cards.
    if (mulligans) yield this.batch(game.deal(seat), game);
    yield this.batch(stateMessage({ gameInfo: { stage: 'GameStage_Play' } }), game);
  }

  private submittedDeck() {
    const lists = { main: counted(this.main), sb: counted(this.sideboard) };
    return { id: MADE_UP.deckId, name: 'Sample Deck', format: 'standard', ...lists };
  }

  /** Six lands and nine other cards, `copies` of each. */
  private deck(): PoolCard[] {
    // With 4 copies this makes 24 lands and 36 others, 60 in all. The lands come first, so the
    // three cards swapped out at the end for later games are not lands.
    const cards = [...this.some(6, true), ...this.some(9, false)];
    return cards.flatMap((card) => Array<PoolCard>(this.copies).fill(card));
  }

  /**
   * Gives fewer than `count` cards if the pool has no more of the kind. The random numbers used
   * depend on the pool and not on `count`.
   */
  private some(count: number, isLand: boolean): PoolCard[] {
    const cards = this.pool.filter((card) => card.isLand === isLand);
    return shuffled(cards, this.random).slice(0, count);
  }

  private batch(message: GreMessage, game?: MadeUpGame): LogStep {
    return { ...this.step('event.game-state-messages', [message]), library: game?.library() };
  }

  private step(type: string, payload: unknown): LogStep {
    // Numbers and times rise together: event 0 falls on `START`, event 2 six seconds later.
    const number = this.number++;
    const date = new Date(START + number * SECONDS_PER_EVENT * 1000).toISOString();
    return { event: { type, payload, number, label: type, timestamp: { date } } };
  }
}
