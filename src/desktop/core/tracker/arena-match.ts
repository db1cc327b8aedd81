import type { ArenaGame } from './arena-game';
import { emptyArenaDeck } from './deck-lists';
import type { GameResult } from './gre-messages';
import type { ArenaDeck, ArenaMatchPlayer } from './records';

const UNKNOWN_PLAYER = 'unknown_player#00000';

/** One match. The log names only the opponent, so the player is the other one. */
export class ArenaMatch {
  id?: string;
  eventId?: string;
  /** The log time at which it was created. */
  beginTime = 0;
  /** Seconds. */
  duration = 0;
  originalDeck = emptyArenaDeck();
  /** The deck after sideboarding. */
  currentDeck?: ArenaDeck;
  completedOnGameNumber = 0;
  currentMatchBestOfNumber: number | undefined = 0;
  oppName?: string;
  oppRank?: string;
  oppTier?: number;
  playerWin = 0;
  oppWin = 0;
  draws = 0;
  /** By game number minus 1, with gaps for the games that were not tracked. */
  readonly games: (ArenaGame | undefined)[] = [];
  private players: ArenaMatchPlayer[] = [];

  getPlayers(): ArenaMatchPlayer[] {
    return this.players;
  }

  /** Anything but a list leaves the known players. */
  setPlayers(players: unknown): void {
    if (!Array.isArray(players)) return;
    this.players = players.filter((player) => typeof player?.playerName === 'string');
  }

  getOpp(): ArenaMatchPlayer | undefined {
    return this.exactOpp() ?? this.players.find((player) => this.hasOppName(player));
  }

  getPlayer(): ArenaMatchPlayer | undefined {
    if (!this.oppName) return undefined;
    const opp = this.exactOpp();
    return this.players.find((player) => (opp ? player !== opp : !this.hasOppName(player)));
  }

  getPlayerSeat(): number {
    return this.getPlayer()?.systemSeatId ?? -1;
  }

  getOppSeat(): number {
    return this.getOpp()?.systemSeatId ?? -1;
  }

  getPlayerBySeat(seat: unknown): ArenaMatchPlayer | undefined {
    return this.players.find(({ systemSeatId }) => systemSeatId === seat);
  }

  getNameBySeat(seat: unknown): string {
    return this.getPlayerBySeat(seat)?.playerName ?? UNKNOWN_PLAYER;
  }

  /**
   * Counts wins and draws afresh. `onGame` hears the position and the winner's name of each game
   * that was won or drawn.
   */
  tally(results: GameResult[], onGame: (index: number, winner: string | undefined) => void): void {
    this.playerWin = this.oppWin = this.draws = 0;
    for (const [index, { scope, result, winningTeamId }] of results.entries()) {
      if (scope !== 'MatchScope_Game') continue;
      const isDraw = result === 'ResultType_Draw';
      if (isDraw) this.draws++;
      else if (winningTeamId === this.getPlayerSeat()) this.playerWin++;
      else if (winningTeamId === this.getOppSeat()) this.oppWin++;
      else continue;
      onGame(index, isDraw ? undefined : this.getNameBySeat(winningTeamId));
    }
  }

  private hasOppName({ playerName }: ArenaMatchPlayer): boolean {
    return !!this.oppName && playerName.includes(this.oppName);
  }

  /** Tells the opponent "Max" from a player "Maxim#1", whose name contains it too. */
  private exactOpp(): ArenaMatchPlayer | undefined {
    const prefix = `${this.oppName}#`;
    const named = this.players.filter(({ playerName }) => `${playerName}#`.startsWith(prefix));
    return this.oppName && named.length === 1 ? named[0] : undefined;
  }
}
