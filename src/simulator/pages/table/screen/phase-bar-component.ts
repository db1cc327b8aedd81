/*
 * Shows the current phase between two arrows and derives from it which buttons can be used. One
 * condition, a locked table or a turn that cannot be passed, disables all three. Beyond that the
 * back arrow stops at untap and the forward arrow at end, so the arrows stay within one turn. The
 * component stores nothing; a press changes the game, and the new phase comes back through
 * TableStatus.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SimulatorService } from '#simulator/core';
import { TableStatus } from '../table-status';
import { TableTurns } from '../turns/table-turns';

/** The phase of the player whose turn it is. The middle button plays the step, the arrows skip it. */
@Component({
  selector: 'qv-phase-bar',
  imports: [IonIcon],
  template: `
    @let phase = status.currentTurnPhase();
    @let waits = status.isLocked() || !status.canPassTurn();
    <button
      type="button"
      aria-label="Previous phase"
      [disabled]="waits || phase === 'untap'"
      (click)="simulator.setPrevPhase()"
    >
      <span><ion-icon name="chevron-back-outline" aria-hidden="true" /></span>
    </button>
    <button type="button" class="step" [disabled]="waits" (click)="turns.nextPhase()">
      <span aria-live="polite" [class.animate-pulse-out]="phase === 'end' && !waits">
        {{ simulator.phaseConfig(phase).short }}
      </span>
    </button>
    <button
      type="button"
      aria-label="Next phase"
      [disabled]="waits || phase === 'end'"
      (click)="simulator.setNextPhase()"
    >
      <span><ion-icon name="chevron-forward-outline" aria-hidden="true" /></span>
    </button>
  `,
  host: { role: 'group', 'aria-label': 'Phase' },
  styles: `
    :host {
      display: flex;
    }
    button {
      display: flex;
      align-items: flex-end;
      width: 34px;
      height: 45px;
      padding: 0 2px 4px;
      outline: none;
      background: none;
      box-shadow: none;
      color: var(--q-text-2);
      font: inherit;
      font-size: var(--q-type-mark);
      font-weight: var(--q-weight-strong);
      cursor: pointer;
      pointer-events: auto;
      touch-action: manipulation;
    }
    span {
      display: grid;
      flex: 1;
      place-items: center;
      height: 20px;
      border-radius: var(--q-round-s);
      box-shadow: inset 0 0 0 1px var(--q-line-strong);
    }
    .step {
      width: 100px;
    }
    .step:enabled span {
      background: var(--q-lamp-wash);
      box-shadow: inset 0 0 0 1px var(--q-lamp);
      color: var(--q-lamp-text);
    }
    button:disabled {
      cursor: default;
      pointer-events: none;
    }
    button:disabled:not(.step) {
      color: var(--q-text-off);
    }
    button:focus-visible span {
      outline: 2px solid var(--q-lamp);
    }
  `,
})
export class PhaseBarComponent {
  /**
   * The arrows call it directly, past TableTurns, so whatever nextPhase does besides moving on is
   * left out. It also supplies the short label of the phase.
   */
  protected readonly simulator = inject(SimulatorService);
  /**
   * Its phase alone decides the limits: at end the forward arrow is off, but the middle button
   * stays enabled and its label pulses.
   */
  protected readonly status = inject(TableStatus);
  /**
   * Serves the middle button, which is the one way on from the end phase here.
   */
  protected readonly turns = inject(TableTurns);
}
