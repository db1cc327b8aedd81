/*
 * Turns touches on the seats into changes of the game. A tap first passes the swipe check, then
 * either hands on a designation that is armed or changes life, with commander damage if that is
 * armed. Changes go through LifeCounterService.updateGame, and a changed life is also reported to
 * ChangeGroup for the running total. Swipes disarm an action or open and close the window for
 * minimizing.
 */
import { inject, Injectable } from '@angular/core';
import { Debounce, DomEvents } from '#util';
import {
  changePlayer,
  getUpdatedPlayer,
  updateInitiative,
  updateMonarch,
} from '../../game/game-rules';
import { LifeCounterService } from '../../game/life-counter-service';
import { applyLifeTap, type Direction } from '../../game/life-tap';
import { incrementCount, lowerCount } from '../../game/player-rules';
import type { Counter, LifeCounterPlayer } from '../../game/records';
import { ArmedAction, type LifeCounterAction } from './armed-action';
import { ChangeGroup } from './change-group';
import { MinimizeWindow } from './minimize-window';

/**
 * The armed action stays up for this long after the tap. A second tap within it still finds the
 * action armed and schedules a pass of its own.
 */
const PASS_DELAY = 200;
const DECREMENT_DEBOUNCE = 200;

/** What the taps, presses and swipes on the seats do. */
@Injectable()
export class SeatControls {
  private readonly service = inject(LifeCounterService);
  private readonly armed = inject(ArmedAction);
  private readonly changes = inject(ChangeGroup);
  private readonly minimize = inject(MinimizeWindow);
  /** A swipe is announced just before the end of its touch, which could still pass for a tap. */
  private isSwiping = false;

  // One long press can raise both a press and a context-menu event.
  private readonly lowerOnce = Debounce.fn(
    (player: LifeCounterPlayer, counter: Counter) =>
      this.change(player, (seated) => lowerCount(seated, counter)),
    DECREMENT_DEBOUNCE,
    true,
  );

  handleIncrementLife(player: LifeCounterPlayer, event?: Event): void {
    this.tap(player, 'increment', event);
  }

  handleDecrementLife(player: LifeCounterPlayer, event?: Event): void {
    this.tap(player, 'decrement', event);
  }

  incrementCount(player: LifeCounterPlayer, counter: Counter): void {
    this.change(player, (seated) => incrementCount(seated, counter));
  }

  decrementCount(player: LifeCounterPlayer, counter: Counter, event?: Event): void {
    DomEvents.stopPropagation(event);
    void this.lowerOnce(player, counter);
  }

  beginCommanderDamage(player: LifeCounterPlayer): void {
    this.armed.toggleAction(player, 'commanderDamage');
  }

  beginPassInitiative(player: LifeCounterPlayer): void {
    this.armed.toggleAction(player, 'passInitiative');
  }

  beginPassMonarch(player: LifeCounterPlayer): void {
    this.armed.toggleAction(player, 'passMonarch');
  }

  /**
   * Cleared when a touch begins and not when one ends, because the end of the swipe's own touch
   * still has to find the flag set.
   */
  touchStarted(): void {
    this.isSwiping = false;
  }

  swipedRight(): void {
    this.isSwiping = true;
    // With an action armed, the first swipe just cancels it; another one is needed to open the
    // window for minimizing.
    if (this.armed.current()) this.armed.clearAction();
    else this.minimize.triggerAllowClose();
  }

  swipedLeft(): void {
    this.isSwiping = true;
    this.minimize.cancelAllowClose();
  }

  private tap(player: LifeCounterPlayer, direction: Direction, event?: Event): void {
    // This also keeps the browser from following a touch with a click, which would count again.
    DomEvents.stopPropagation(event);
    // The flag can outlast the swipe until the next touch starts, so it blocks touch ends alone.
    // Mouse clicks and calls without an event still count.
    if (this.isSwiping && event?.type === 'touchend') return;
    this.minimize.cancelAllowClose();
    // Restarts the wait of 4600 ms before the action is read, so a series of commander damage taps
    // keeps it armed.
    this.armed.setActionTimeout();
    const armed = this.armed.current();
    if (armed && armed.action !== 'commanderDamage') return this.pass(armed, player);

    // The game that this tap belongs to. It goes along to updateGame and also supplies the life
    // before the tap.
    const seen = this.service.game();
    const isLinked = this.service.modes().commanderDamageLinked === 'life';
    const commander = armed ? { controller: armed.player, isLinked } : undefined;
    const changed = this.service.updateGame(seen, (game) =>
      applyLifeTap(game, { player, direction, commander }),
    );
    const [before, after] = [seen, changed].map((game) => game && getUpdatedPlayer(game, player));
    // A tap that leaves life as it was opens no running total, such as one up on commander damage
    // that is already 0. Without a game, both sides are null and nothing is reported.
    if (before && after && before.state.life !== after.state.life) {
      this.changes.updateChanges(before, after);
    }
  }

  private pass({ action }: LifeCounterAction, player: LifeCounterPlayer): void {
    const seen = this.service.game();
    const designate = action === 'passMonarch' ? updateMonarch : updateInitiative;
    // Not a timer of the page: the tap counts even if the counter is minimized meanwhile.
    setTimeout(() => {
      // The kind of pass was settled at the tap, so clearing the action first doesn't affect the
      // change below.
      this.armed.clearAction();
      this.service.updateGame(seen, (game) => designate(game, player));
    }, PASS_DELAY);
  }

  /**
   * Asks for the game when it runs, so a debounced call works on the game of that moment and not
   * of the press.
   */
  private change(player: LifeCounterPlayer, change: Parameters<typeof changePlayer>[2]): void {
    this.service.updateGame(this.service.game(), (game) => changePlayer(game, player, change));
  }
}
