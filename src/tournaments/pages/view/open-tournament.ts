import { DestroyRef, DOCUMENT, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  filter,
  fromEvent,
  interval,
  merge,
  type Observable,
  skip,
  startWith,
  Subject,
  switchMap,
  tap,
} from 'rxjs';
import { AuthService } from '#core';
import {
  isHostOrParticipant,
  isSameCopy,
  isTournamentStarted,
  type Tournament,
  TournamentsService,
} from '#tournaments/core';
import { Time, Timer } from '#util';

const AUTOSAVE_MS = 1000;
const RENEWAL_MS = 15_000;
/** How long a slow line may hold up whoever waits for a renewed copy. */
const PATIENCE_MS = 3000;

/** Follows the tournament that a page shows, pushes the host's changes and takes those of others. */
export class OpenTournament {
  private readonly auth = inject(AuthService);
  private readonly tournaments = inject(TournamentsService);
  private readonly reloads = new Subject<void>();

  readonly tourney = signal<Tournament | undefined>(undefined);
  /** Why there is no tournament, while there is none. */
  readonly absence = signal<'loading' | 'missing' | 'failed'>('loading');

  /** While somebody waits for the `latest` copy. */
  readonly isWaiting = signal(false);

  /**
   * `onChange` hears of the opened copy and of each change. A cleared dirty mark is no change. While
   * `isOnScreen`, the round is kept in step with the host's other devices.
   */
  constructor(
    id$: Observable<string>,
    private readonly onChange: (tourney: Tournament) => void,
    isOnScreen = () => true,
  ) {
    id$
      .pipe(
        switchMap((id) =>
          this.reloads.pipe(
            startWith(null),
            switchMap(() => this.follow(id)),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((changed) => this.push(changed));

    const document = inject(DOCUMENT);
    const isSeenAgain$ = fromEvent(document, 'visibilitychange').pipe(
      filter(() => document.visibilityState === 'visible'),
    );
    merge(isSeenAgain$, fromEvent(window, 'online'))
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.renew());
    interval(RENEWAL_MS)
      .pipe(
        filter(() => this.isHost() || !this.hasViewersChanges()),
        filter(() => mayChangeElsewhere(this.tourney())),
        filter(() => isOnScreen() && !document.hidden && navigator.onLine),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.renew());
    inject(DestroyRef).onDestroy(() => this.push(this.tourney()));
  }

  /** Takes what was changed on another device, after sending what was changed on this one. */
  async renew(stored = this.tourney()): Promise<void> {
    if (!stored) return;
    await this.auth.ready();
    await this.tournaments.refreshTournament(stored).catch(console.warn);
  }

  /**
   * The copy that is shown, with what the host's other devices have saved unless that takes long.
   * Undefined if its round is over.
   */
  async latest(shown: Tournament): Promise<Tournament | undefined> {
    // Others would lose what they have changed here for themselves.
    if (this.isHost()) {
      this.isWaiting.set(true);
      await Promise.race([this.renew(shown), Timer.fn(() => undefined, PATIENCE_MS)]);
      this.isWaiting.set(false);
    }
    return this.tournaments.getStored(shown);
  }

  private isHost(): boolean {
    const userId = this.auth.getUserId();
    return !!userId && this.tourney()?.sourceId === userId;
  }

  /** Viewers would lose what they have changed here for themselves. A running round's timer stays. */
  private hasViewersChanges(): boolean {
    const tourney = this.tourney();
    const isTimerOnly =
      !!tourney?.sourceId &&
      isTournamentStarted(tourney) &&
      !isHostOrParticipant(tourney, this.auth.getUserId());
    return !!tourney?.dirty && !isTimerOnly;
  }

  reload(): void {
    this.reloads.next();
  }

  /** Emits when a burst of changes has ended. */
  private follow(id: string): Observable<Tournament> {
    this.push(this.tourney());
    this.tourney.set(undefined);
    this.absence.set('loading');
    void this.renew(this.tournaments.query.getEntity(id));
    return this.tournaments.loadTournamentById(id).pipe(
      distinctUntilChanged(isSameCopy),
      tap((stored) => this.show(stored?.deleted ? undefined : stored)),
      skip(1),
      debounceTime(AUTOSAVE_MS),
      filter((stored): stored is Tournament => !!stored && !stored.deleted),
      catchError(() => {
        this.absence.set('failed');
        return EMPTY;
      }),
    );
  }

  /** Nothing is sent unless this is the host's unsent copy. It stays so if this fails. */
  private push(tourney: Tournament | undefined): void {
    if (tourney) this.tournaments.saveTournamentRemote(tourney).catch(console.warn);
  }

  private show(tourney: Tournament | undefined): void {
    this.tourney.set(tourney);
    this.absence.set('missing');
    if (tourney) this.onChange(tourney);
  }
}

/** A device that was offline may send a result after the tournament has ended. */
function mayChangeElsewhere(tourney: Tournament | undefined): boolean {
  const age = Date.now() - Date.parse(tourney?.updated ?? '');
  return isTournamentStarted(tourney) || age < Time.DAY;
}
