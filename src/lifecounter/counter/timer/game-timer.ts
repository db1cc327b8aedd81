/*
 * Keeps the countdown as stored data and not as a ticking clock: a running timer is an end date, a
 * paused one the milliseconds left. Toggling converts one into the other, and clearing empties
 * both. Since the state lives in LifeCounterService, a new page picks up the timer where it
 * stands, and its constructor drops one that ended too long ago. The menu, the length picker and
 * the vibrations build on these same steps.
 */
import { computed, DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { closeOutline, pauseOutline, playOutline, refreshOutline } from 'ionicons/icons';
import { interval, take } from 'rxjs';
import { Haptics, ModalFactory } from '#platform';
import { ActionMenuService, ScopedTimer } from '#ui';
import { Dates, DomEvents, Time } from '#util';
import { LifeCounterService } from '../../game/life-counter-service';
import type { LifeCounterTimer } from '../../game/records';
import { CounterOverlay } from '../state/counter-overlay';

/** A running timer clears itself this long after its end. */
export const TIMER_RESET_AT = -15 * Time.MINUTE;

const RESTART_DELAY = 200;

/** The end of the timer while it runs. */
export function runningUntil({ expires, paused }: LifeCounterTimer): Date | undefined {
  // Compares with null because 0 is a valid pause. The end may come back from storage as a string,
  // hence the conversion to a Date.
  return paused === null ? Dates.ensureDate(expires) : undefined;
}

/** Starts, pauses and clears the stored timer, which is the only truth: components just show it. */
@Injectable()
export class GameTimer {
  private readonly service = inject(LifeCounterService);
  private readonly overlay = inject(CounterOverlay);
  private readonly menus = inject(ActionMenuService);
  private readonly modals = inject(ModalFactory);
  private readonly haptics = inject(Haptics);
  private readonly life = inject(DestroyRef);
  private readonly restart = new ScopedTimer();

  readonly stored = this.service.timer;
  readonly isRunning = computed(() => !!runningUntil(this.stored()));
  /** Whether the timer runs or is paused. */
  readonly isSet = computed(() => this.isRunning() || this.stored().paused !== null);

  constructor() {
    addIcons({ closeOutline, pauseOutline, playOutline, refreshOutline });
    this.clearIfOverdue();
  }

  toggleTimer(event?: Event): void {
    DomEvents.stopPropagation(event);
    const timer = this.stored();
    const end = runningUntil(timer);
    if (end) {
      // In overtime this is negative: paused 3 minutes after the end, it holds -180,000, and
      // resuming sets an end 3 minutes in the past.
      this.service.saveTimer({ paused: end.getTime() - Date.now() });
    } else {
      this.overlay.close();
      // A pause of 0 must resume at 0, so ?? and not ||, which would start the full duration
      // again.
      const expires = new Date(Date.now() + (timer.paused ?? timer.duration));
      this.service.saveTimer({ expires, paused: null });
    }
  }

  resetTimers(fields: Partial<LifeCounterTimer> = {}, event?: Event): void {
    DomEvents.stopPropagation(event);
    this.service.track('reset-timer');
    this.clearTimerDate(fields);
  }

  clearIfOverdue(): void {
    const end = runningUntil(this.stored());
    // The limit is -900,000 ms. A timer 14 minutes over stands at -840,000 and stays; at 16
    // minutes it is -960,000 and is cleared.
    if (end && end.getTime() - Date.now() < TIMER_RESET_AT) this.clearTimerDate();
  }

  handleTimerWarning(): void {
    this.vibrateThrice(100, 200);
  }

  handleTimerExpired(): void {
    this.vibrateThrice(300, 500);
  }

  async editTimer(event?: Event): Promise<void> {
    DomEvents.stopPropagation(event);
    const { DurationPickerComponent } = await import('./duration-picker-component');
    const modal = await this.modals.create({
      component: DurationPickerComponent,
      cssClass: 'modal-fit',
      htmlAttributes: { 'aria-label': 'Timer' },
    });
    // Listens for the dismissal while the modal is still being presented, so an early close isn't
    // missed.
    const [{ data }] = await Promise.all([modal.onDidDismiss<number>(), modal.present()]);
    // A cancelled sheet has no data and leaves the timer alone. A new length also stops the
    // countdown and waits for a fresh start.
    if (data) this.resetTimers({ duration: data });
  }

  async showTimerActions(event?: Event): Promise<void> {
    const isRunning = this.isRunning();
    await this.menus.show({
      header: 'Timer Actions',
      subHeader: `Timer is ${isRunning ? 'running' : 'paused'}`,
      trigger: event,
      track: (name) => this.service.track(name),
      showEvent: 'life-timer-menu-show',
      entries: [
        {
          text: 'Clear timer',
          icon: 'close-outline',
          role: 'destructive',
          event: 'clear-timer',
          handler: () => this.resetTimers(),
        },
        {
          text: 'Restart timer',
          icon: 'refresh-outline',
          role: 'destructive',
          event: 'restart-timer',
          handler: () => {
            this.resetTimers();
            // The reset has to come first: toggling a running timer would pause it, and a paused
            // one would go on from its rest. Once cleared, it starts with the full duration.
            this.restart.start(RESTART_DELAY, () => this.toggleTimer());
          },
        },
        {
          text: isRunning ? 'Pause timer' : 'Start timer',
          icon: isRunning ? 'pause-outline' : 'play-outline',
          event: `timer-${isRunning ? 'paused' : 'started'}`,
          handler: () => this.toggleTimer(),
        },
      ],
      cancel: { event: 'life-menu-cancel' },
    });
  }

  private clearTimerDate(fields: Partial<LifeCounterTimer> = {}): void {
    // The order of the spread matters: fields may replace the pause, but the end is always
    // removed. Without a duration among them, none is passed on.
    this.service.saveTimer({ paused: null, ...fields, expires: null });
  }

  private vibrateThrice(duration: number, apart: number): void {
    // Checked once before the first pulse, so a warning for a paused or cleared timer stays
    // silent.
    if (!this.isRunning()) return;
    // The first pulse comes after one interval: a warning buzzes for 100 ms at 200, 400 and 600
    // ms. The DestroyRef is passed in because this runs outside an injection context, and it stops
    // the pulses when the page goes.
    interval(apart)
      .pipe(take(3), takeUntilDestroyed(this.life))
      .subscribe(() => this.haptics.vibrate(duration));
  }
}
