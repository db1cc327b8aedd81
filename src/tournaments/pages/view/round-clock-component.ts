import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pause, play } from 'ionicons/icons';
import { TournamentRoundTimerComponent, TournamentRoundTimerModule } from '#tournaments/components';
import {
  getCurrentRound,
  type Tournament,
  TournamentsService,
  updateRoundEndTime,
} from '#tournaments/core';
import { Dates } from '#util';

/** The timer of the current round. A tap starts and pauses it; a long press or Delete resets it. */
@Component({
  selector: 'app-round-clock',
  imports: [IonIcon, TournamentRoundTimerModule],
  template: `
    <button
      type="button"
      aria-keyshortcuts="Delete"
      (tap)="toggleTimer()"
      (press)="resetTimer($event)"
      (keydown.delete)="resetTimer($event)"
      (keydown.backspace)="resetTimer($event)"
    >
      <span class="q-screen-reader">{{ timer.isRunning() ? 'Pause' : 'Start' }} timer</span>
      <qv-tournament-round-timer
        #timer
        [expires]="ends()"
        [autoStart]="!!ends()"
        (timerReset)="resetTourneyRoundEnd()"
      />
      <ion-icon
        aria-hidden="true"
        [name]="timer.isRunning() ? 'pause' : 'play'"
        [color]="timer.isOvertime() ? 'danger' : 'light'"
      />
    </button>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: 0.4em;
      min-height: var(--q-control-touch);
      padding: 0 var(--q-3);
      border: 0;
      border-radius: var(--q-round-m);
      background: none;
      font: inherit;
      cursor: pointer;
      user-select: none;
    }
  `,
})
export class RoundClockComponent {
  readonly tourney = input.required<Tournament>();

  private readonly tournaments = inject(TournamentsService);
  private readonly clock = viewChild.required(TournamentRoundTimerComponent);
  protected readonly ends = computed(() => getCurrentRound(this.tourney())?.ends ?? null);

  constructor() {
    addIcons({ pause, play });
    afterRenderEffect(() => {
      const ends = this.ends();
      untracked(() => this.follow(ends));
    });
  }

  /** A pause only holds the display: the round still ends at its stored time. */
  toggleTimer(): void {
    const timer = this.clock();
    if (timer.isRunning()) return timer.stop();
    const stored = Dates.ensureDate(this.ends());
    timer.start(stored ?? new Date(Date.now() + timer.duration()));
    // Only a new end is saved. Merely opening a round must not make an old copy the one that wins.
    if (!stored) this.updateTourneyRoundEnd(timer.getExpiresAt());
  }

  resetTimer(event: Event): void {
    event.stopPropagation();
    this.clock().reset();
  }

  /** Another device may have started the round, or reset its timer. */
  private follow(ends: string | null): void {
    const timer = this.clock();
    if (ends && !timer.isRunning()) timer.start(Dates.ensureDate(ends));
    else if (!ends && timer.canReset()) timer.reset();
  }

  protected resetTourneyRoundEnd(): void {
    this.updateTourneyRoundEnd(null);
  }

  private updateTourneyRoundEnd(ends: Date | null): void {
    this.tournaments.change(this.tourney(), (stored) => updateRoundEndTime(stored, ends));
  }
}
