/*
 * Turns the tracker's live state into plain records and passes them to the storage, along with the
 * account. Events have a guarded first save and a repeatable one, and both go through one sender
 * that logs errors instead of throwing them. A draft pick is stored before its event. Game and
 * match records gather seats, seen cards and times from the tracker and the match.
 */
import type { ArenaGame } from './arena-game';
import type { ArenaMatch } from './arena-match';
import { ArenaTrackerUtil } from './arena-tracker-util';
import { emptyArenaDeck, listOf } from './deck-lists';
import type { GameStateProcessor } from './game-state-processor';
import type { ArenaDraftPick, ArenaEvent, ArenaMatchRecord, TrackerStorage } from './records';

/**
 * Makes the records of events, picks, games and matches, and hands them to the storage. Each is
 * taken from the tracker's state before the first `await`, as the log moves on meanwhile.
 */
export class TrackerSaves {
  /** The events whose first save is under way. */
  private readonly savingIds = new Set<string>();

  constructor(
    private readonly tracker: GameStateProcessor,
    private readonly storage: TrackerStorage,
  ) {}

  /**
   * The defaults are read at the moment of the call. A caller that has already awaited something
   * should pass its own event and account, as the draft pick does.
   */
  async saveNewEvent(event = this.tracker.currentEvent, account = this.tracker.account) {
    if (!event || event.state === 'SAVED' || this.savingIds.has(event.id)) return;
    // The id is marked before the await, so a second call for the same event returns while the
    // first is still sending.
    this.savingIds.add(event.id);
    console.log('>>> EVENT SAVE REQUESTED - FIRST TIME');
    await this.sendEvent(event, account);
    this.savingIds.delete(event.id);
    event.state = 'SAVED';
  }

  /** Sends the current event again, if it has a deck or a card pool. */
  async saveEvent(): Promise<void> {
    const { currentEvent: event, account } = this.tracker;
    if (!event) return;
    console.log('>>> EVENT SAVE REQUESTED');
    // An event with neither pool nor main deck has nothing worth sending again.
    if (event.cardPool.length || event.deck.main.length) await this.sendEvent(event, account);
  }

  async saveDraftPick(event: ArenaEvent, pick: ArenaDraftPick): Promise<void> {
    // The account is read before the pick is sent, so the event saved afterwards goes to the same
    // account even if the log has named another meanwhile.
    const { account } = this.tracker;
    try {
      await this.storage.saveDraftPick(event, pick, account);
    } catch (error) {
      // A failed pick ends here, and the event is not saved by this call.
      return console.error('failed to save draft pick', String(error));
    }
    // After the last pick the event comes anew, with its pool, and must not be replaced by this one.
    if (this.tracker.currentEvent === event) await this.saveNewEvent(event, account);
  }

  async saveGame(game: ArenaGame): Promise<void> {
    const { tracker } = this;
    const { currentEvent: event, currentMatch: match, account } = tracker;
    if (!event || !match.id) return;
    // Timers run in milliseconds and the record wants seconds: 95000 becomes 95. A seat above 0
    // without a timer gets 0, while a seat that is not above 0 gets no time at all.
    const side = (seat: number) => ({
      seat,
      timeInPriority: seat > 0 ? (game.priorityTimers[seat] ?? 0) / 1000 : undefined,
    });
    const [playerSeat, oppSeat] = [match.getPlayerSeat(), match.getOppSeat()];
    // The player's mulligans are the hands drawn less the first, so three hands make 2. The
    // opponent's cards are those seen in this game, not a full deck.
    const players = {
      [match.getNameBySeat(oppSeat)]: {
        ...side(oppSeat),
        cardsSeen: tracker.getOppDeck(game).main,
        mulligans: -1,
        sideboardChanges: [],
      },
      [match.getNameBySeat(playerSeat)]: {
        ...side(playerSeat),
        cardsSeen: tracker.getPlayerDeckSeen(game).main,
        mulligans: game.handsDrawn.length - 1,
        sideboardChanges: game.sideboardChanges,
      },
    };
    const { gameNumber: number, startedTime: started, turnNumber: turns, winner } = game;
    const duration = tracker.getSecondsInGame(game);
    const record = { duration, number, started, turns, winner, players };
    await this.storage.saveGame(event.id, match.id, record, account);
  }

  async saveMatch(match: ArenaMatch): Promise<void> {
    const { currentEvent: event, account } = this.tracker;
    const format = this.tracker.getMatchFormatType();
    // The record is built before the rank is awaited, because it reads the tracker's current event
    // and the games of the match.
    const record = this.matchRecordOf(match);
    if (record.player && format !== 'unknown') {
      const rank = (await this.storage.getUserRank())?.[format];
      // The record starts with an unknown rank and tier 0. The rank for the match's format
      // replaces them if the storage has one, and the same values stand in if it has not.
      record.player = { ...record.player, rank: rank?.rank ?? 'unknown', tier: rank?.tier ?? 0 };
    }
    console.log('>>> SAVING MATCH', match.id);
    // This is the event that was current when the method began, whatever the tracker has moved on
    // to during the wait for the rank.
    if (event) await this.storage.saveMatch(event.id, record, account);
    else console.log('<<< NO CURRENT EVENT. NOT SAVING MATCH');
    console.log('>>> MATCH SAVED');
  }

  private matchRecordOf(match: ArenaMatch): ArenaMatchRecord {
    const [player, opp] = [match.getPlayer(), match.getOpp()];
    // Each game gives its own list of the opponent's cards, and these are merged into the one deck
    // of the match record.
    const seen = listOf(match.games).map((game) => this.tracker.getOppDeck(game));
    return {
      id: match.id,
      duration: match.duration,
      format: this.tracker.currentEvent?.deck.format ?? undefined,
      opponent: opp && {
        name: match.oppName,
        rank: match.oppRank,
        tier: match.oppTier,
        id: opp.userId,
        seat: opp.systemSeatId,
        deck: emptyArenaDeck({ main: ArenaTrackerUtil.aggregateDeckLists(seen) }),
      },
      player: player && {
        name: player.playerName,
        rank: 'unknown',
        tier: 0,
        id: player.userId,
        seat: player.systemSeatId,
        deck: match.originalDeck,
      },
      eventId: match.eventId,
      started: new Date(match.beginTime),
      bestOf: match.currentMatchBestOfNumber,
      replays: [],
    };
  }

  private async sendEvent(event: ArenaEvent, account?: string): Promise<void> {
    try {
      // The copy is shallow: fields set on the event later, such as its state, don't reach the
      // storage through it, but the deck and the pool are still shared.
      await this.storage.saveEvent({ ...event }, account);
    } catch (error) {
      console.error('failed to save event', String(error));
    }
  }
}
