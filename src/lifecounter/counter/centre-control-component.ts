/*
 * Draws the gear in the middle of the table and, while a timer is set, a pill that shows it. A
 * click on either opens the matching overlay, and a long press or a context menu opens its actions
 * instead. The state lives in services that the counter page provides, so the gear, the seats and
 * the overlay work on the same instances. The timer display reports its warning, expiry and reset
 * back to GameTimer.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { settingsOutline } from 'ionicons/icons';
import { TournamentRoundTimerComponent } from '#tournaments/components/timer';
import { ArmedAction } from './state/armed-action';
import { CounterOverlay } from './state/counter-overlay';
import { GameControls } from './state/game-controls';
import { MinimizeWindow } from './state/minimize-window';
import { GameTimer, TIMER_RESET_AT } from './timer/game-timer';
import { ShowGameTimerDirective } from './timer/show-game-timer-directive';

/** The gear between the seats, and beside it the timer while that is set. */
@Component({
  selector: 'app-life-counter-centre',
  imports: [IonIcon, ShowGameTimerDirective, TournamentRoundTimerComponent],
  template: `
    <button
      type="button"
      class="gear"
      aria-label="Game menu"
      (click)="overlay.displayOverlay('default', $event)"
      (press)="game.showLifeCounterActions($event)"
      (contextmenu)="game.showLifeCounterActions($event)"
    >
      @for (run of countdown(); track run) {
        <span class="timeout"></span>
      }
      <ion-icon name="settings-outline" aria-hidden="true" />
    </button>
    @if (timer.isSet()) {
      <button
        type="button"
        class="pill"
        title="Timer"
        [style.--characters]="display.length()"
        (click)="overlay.displayOverlay('timer', $event)"
        (press)="timer.showTimerActions($event)"
        (contextmenu)="timer.showTimerActions($event)"
      >
        <qv-tournament-round-timer
          #display
          showGameTimer
          signed
          truncate
          [autoReset]="timerResetAt"
          [warningAt]="timer.stored().duration / 5"
          (timerWarning)="timer.handleTimerWarning()"
          (timerExpired)="timer.handleTimerExpired()"
          (timerReset)="timer.clearIfOverdue()"
        />
      </button>
    }
  `,
  styleUrl: './centre-control-component.css',
  host: { '[class.paused]': "overlay.name() !== 'off'" },
})
export class CentreControlComponent {
  protected readonly overlay = inject(CounterOverlay);
  protected readonly game = inject(GameControls);
  /**
   * The template asks for the warning at a fifth of the stored duration, so a duration of 3000
   * warns at 600.
   */
  protected readonly timer = inject(GameTimer);
  /**
   * An armed action and an open minimize window share one sweep around the gear. While either
   * holds, countdown is a list with the value of restarts(), otherwise it is empty and the sweep's
   * element goes away. If restarts() moves from 2 to 3, the list changes from [2] to [3] and the
   * loop builds a new element.
   */
  private readonly armed = inject(ArmedAction);
  private readonly minimize = inject(MinimizeWindow);

  /**
   * A field, because a template can reach members of its class but not the module's imports.
   */
  protected readonly timerResetAt = TIMER_RESET_AT;
  /** At most one key. A new key makes the sweep's element anew, which restarts its animation. */
  protected readonly countdown = computed(() =>
    this.armed.current() || this.minimize.isOpen() ? [this.armed.restarts()] : [],
  );

  constructor() {
    addIcons({ settingsOutline });
  }
}
