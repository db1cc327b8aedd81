import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
  type OnInit,
  output,
  signal,
  type SimpleChanges,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { SOUND_PLAYER } from '#platform';
import { ScopedTimer } from '#ui';
import { Dates, Numbers, Time } from '#util';
import { truncateTime } from './truncate-time';

const DURATION = 50 * Time.MINUTE;
const INTERVAL = 50;
const EXPIRY_THROTTLE = 2000;
const EXPIRY_SOUND = '/assets/audio/timer-expired.mp3';

const integerOr = (fallback: number) => (value: unknown) => Numbers.ensureInteger(value, fallback);

/**
 * Counts down to an expiry, and then counts the overtime up. The time is read from the clock at
 * every tick, so a throttled tab lags but never drifts. All inputs are in milliseconds.
 */
@Component({
  selector: 'qv-tournament-round-timer',
  template: `
    <span [class.negative]="negative()" [class.running]="running()" [class.warning]="warning()"
      >{{ negative() && signed() ? '+' : '' }}{{ time() }}</span
    >
  `,
  styleUrl: './tournament-round-timer-component.css',
  host: {
    role: 'timer',
    '[class.negative]': 'negative()',
    '[class.running]': 'running()',
    '[class.warning]': 'warning()',
  },
})
export class TournamentRoundTimerComponent implements OnChanges, OnInit, OnDestroy {
  readonly duration = input(DURATION, { transform: integerOr(DURATION) });
  /** A date or its text. Anything else pauses the timer. */
  readonly expires = input<unknown>();
  readonly interval = input(INTERVAL, { transform: integerOr(INTERVAL) });
  readonly warningAt = input(5 * Time.MINUTE, { transform: integerOr(0) });
  /** Resets the timer once less than this remains; -60000 allows one minute of overtime. */
  readonly autoReset = input(null, {
    transform: (value: unknown) => (value == null ? null : Numbers.ensureInteger(value, 0)),
  });
  /** Read once, on initialisation. */
  readonly autoStart = input(false, { transform: booleanAttribute });
  /** Shows overtime with a leading "+". */
  readonly signed = input(false, { transform: booleanAttribute });
  readonly truncate = input(false, { transform: booleanAttribute });
  readonly sound = input(false, { transform: booleanAttribute });

  readonly timerStarted = output<TournamentRoundTimerComponent>();
  readonly timerStopped = output<TournamentRoundTimerComponent>();
  readonly timerReset = output<TournamentRoundTimerComponent>();
  /** Fires at every tick: a listener in a template redraws its page 20 times a second. */
  readonly timerUpdated = output<TournamentRoundTimerComponent>();
  readonly timerWarning = output<TournamentRoundTimerComponent>();
  readonly timerExpired = output<TournamentRoundTimerComponent>();

  private readonly player = inject(SOUND_PLAYER);
  private readonly warningCheck = new ScopedTimer();
  private readonly seconds = signal(DURATION / 1000);
  private expiry = new Date(Date.now() + DURATION);
  private appliedDuration = DURATION;
  /** The time that was left at the last stop; 0 while not paused. */
  private pausedRemaining = 0;
  private ticks?: ReturnType<typeof setInterval>;
  private hasWarned = false;
  private expiredAt = -Infinity;

  protected readonly running = signal(false);
  protected readonly negative = signal(false);
  readonly isOvertime = this.negative.asReadonly();
  protected readonly time = signal(Time.dhms(this.seconds()));
  protected readonly warning = computed(() => this.remaining() <= this.warningAt());
  private readonly remaining = computed(() => this.seconds() * 1000);
  /** The number of characters of the time text. */
  readonly length = computed(() => this.time().length);

  readonly running$ = toObservable(this.running);
  readonly time$ = toObservable(this.time);
  readonly length$ = toObservable(this.length);
  readonly negative$ = toObservable(this.negative);
  readonly remaining$ = toObservable(this.remaining);
  readonly warning$ = toObservable(this.warning);

  ngOnChanges(changes: SimpleChanges): void {
    // The duration comes first, so that an expiry given with it wins.
    if (this.duration() !== this.appliedDuration) {
      this.appliedDuration = this.duration();
      this.rewind();
    }
    if (changes['expires']) {
      const expiry = Dates.ensureDate(this.expires());
      if (expiry) this.setExpiry(expiry);
      else this.stop();
    }
    if (changes['interval']) this.setRunning(this.running());
  }

  ngOnInit(): void {
    if (this.autoStart()) this.start(this.expiry);
  }

  ngOnDestroy(): void {
    clearInterval(this.ticks);
  }

  /** Runs toward `expiry`. Without one it resumes a pause, or else begins a full duration. */
  start(expiry?: Date | null): void {
    const { pausedRemaining } = this;
    this.pausedRemaining = 0;
    if (pausedRemaining) this.setExpiry(expiry ?? new Date(Date.now() + pausedRemaining));
    else this.rewind(expiry);
    this.setRunning(true);
    this.hasWarned = false;
    this.warningCheck.start(0, () => this.checkWarning());
    this.timerStarted.emit(this);
  }

  stop(): void {
    this.setRunning(false);
    this.pausedRemaining = this.remaining();
    this.timerUpdated.emit(this);
    this.timerStopped.emit(this);
  }

  toggle(): void {
    if (this.pausedRemaining) this.start();
    else this.stop();
  }

  /** Stands still at `expiry`, or at a full duration. */
  reset(expiry?: Date | null): void {
    this.pausedRemaining = 0;
    this.setRunning(false);
    this.rewind(expiry);
    this.timerReset.emit(this);
    this.timerUpdated.emit(this);
  }

  canReset(): boolean {
    return this.remaining() !== this.duration();
  }

  isRunning(): boolean {
    return this.running();
  }

  getExpiresAt(): Date {
    return this.expiry;
  }

  /** As of the last tick; negative in overtime. */
  getRemainingSeconds(): number {
    return this.seconds();
  }

  /** The seconds from now to the expiry. */
  getTimeDifference(): number {
    return Time.getElapsedSeconds(this.expiry, new Date()) || 0;
  }

  /** Shows `seconds` and returns the text. */
  update(seconds: number): string {
    if (seconds === 0) this.expire();
    else this.negative.set(seconds < 0);
    const text = Time.dhms(seconds);
    this.time.set(this.truncate() ? truncateTime(text) : text);
    return this.time();
  }

  private setExpiry(expiry: Date): void {
    this.expiry = expiry;
    this.seconds.set(this.getTimeDifference());
    this.update(this.seconds());
  }

  private rewind(expiry?: Date | null): void {
    this.setExpiry(expiry ?? new Date(Date.now() + this.duration()));
    this.time.set(Time.dhms(this.seconds()));
  }

  private setRunning(running: boolean): void {
    clearInterval(this.ticks);
    this.running.set(running);
    if (running) this.ticks = setInterval(() => this.tick(), this.interval());
  }

  private tick(): void {
    const before = this.seconds();
    this.seconds.set(this.getTimeDifference());
    const threshold = this.autoReset();
    if (threshold !== null && this.duration() && this.remaining() < threshold) this.reset();
    // A throttled tab may tick too seldom to see the second of the expiry itself.
    if (before > 0 && this.seconds() < 0) this.expire();
    this.update(this.seconds());
    this.timerUpdated.emit(this);
    this.checkWarning();
  }

  private checkWarning(): void {
    const warns = this.running() && this.warning();
    const isNew = warns && !this.hasWarned;
    this.hasWarned = warns;
    if (isNew) this.timerWarning.emit(this);
  }

  private expire(): void {
    if (Date.now() - this.expiredAt < EXPIRY_THROTTLE) return;
    this.expiredAt = Date.now();
    this.timerExpired.emit(this);
    if (this.sound()) void this.player.play(EXPIRY_SOUND);
  }
}
