import type { ArenaGame } from '../arena-game';
import type { ArenaGameObject, Moment } from '../arena-game-object';
import type { GameStateProcessor } from '../game-state-processor';

/** One game at one time, with what every handler of its messages needs to write the action log. */
export class GameContext {
  readonly match;
  readonly controls;
  readonly database;
  readonly time: number;
  readonly playerSeat: number;
  readonly oppSeat: number;

  constructor(
    readonly tracker: GameStateProcessor,
    readonly game: ArenaGame,
  ) {
    this.match = tracker.currentMatch;
    this.controls = tracker.controls;
    this.database = tracker.arenaDb;
    this.time = tracker.clock.currentTime;
    this.playerSeat = tracker.getPlayerSeat();
    this.oppSeat = tracker.getOppSeat();
  }

  timeInGame(): number {
    return this.tracker.getTimeInGame(this.game);
  }

  moment(): Moment {
    return this.game.momentAt(this.timeInGame());
  }

  nameOf(seat: unknown): string {
    return this.match.getNameBySeat(seat);
  }

  isSeat(id: unknown): id is number {
    return id === this.playerSeat || id === this.oppSeat;
  }

  /** The texts hold unescaped names from the log. They are for the console, never for the page. */
  actionLog(...entry: [seat: number | undefined, time: number | false, ...unknown[]]): void {
    const { turnNumber: turn, turnPhase: phase, turnStep: step } = this.game;
    this.game.actionLog.push({ turn, phase, step, time: this.timeInGame(), entry });
    console.log('actionLog', ...entry);
  }

  /** Writes an entry about a seat at the current time. */
  say(seat: number | undefined, text: string): void {
    this.actionLog(seat, this.time, text);
  }

  getCardLink(grpId: number | undefined): string {
    const name = this.database.getCard(grpId)?.name ?? `Unknown Card (${grpId})`;
    return `<a class="card_link click-on" href="${grpId}">${name}</a>`;
  }

  getAbilityLink(grpId: number | undefined, text = 'ability'): string {
    const title = this.database.getAbility(grpId)?.text ?? `Unknown Ability (${grpId})`;
    return `<a class="card_ability click-on" title="${title}">${text}</a>`;
  }

  /** Such as "Llanowar Elves's ability", both linked. */
  abilityOf({ objectSourceGrpId, grpId }: ArenaGameObject, text?: string): string {
    return `${this.getCardLink(objectSourceGrpId)}'s ${this.getAbilityLink(grpId, text)}`;
  }
}
