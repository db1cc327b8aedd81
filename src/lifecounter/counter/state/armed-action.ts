import { Injectable, signal } from '@angular/core';
import { ScopedTimer } from '#ui';
import type { LifeCounterPlayer } from '../../game/records';

const TIMEOUT = 4600;

/** What the next taps on the seats mean. A pass takes one tap; commander damage takes many. */
export interface LifeCounterAction {
  action: 'commanderDamage' | 'passInitiative' | 'passMonarch';
  /** The commander's controller, or the player who passes. */
  player: LifeCounterPlayer;
}

/** The seat action that is armed. It ends by itself a few seconds after its last use. */
@Injectable()
export class ArmedAction {
  private readonly timer = new ScopedTimer();

  readonly current = signal<LifeCounterAction | null>(null);
  /** Rises whenever the wait starts over, so that the countdown on the gear can too. */
  readonly restarts = signal(0);

  /** Arms the action, moves it to another player, or disarms it. Another kind is left alone. */
  toggleAction(player: LifeCounterPlayer, action: LifeCounterAction['action']): void {
    const armed = this.current();
    if (armed && armed.action !== action) return;
    if (armed?.player.id === player.id) return this.clearAction();
    this.current.set({ action, player });
    this.setActionTimeout();
  }

  setActionTimeout(): void {
    if (!this.current()) return;
    this.restarts.update((count) => count + 1);
    this.timer.start(TIMEOUT, () => this.clearAction());
  }

  clearAction(): void {
    this.timer.cancel();
    this.current.set(null);
  }
}
