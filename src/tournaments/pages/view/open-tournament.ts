import { inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  filter,
  type Observable,
  skip,
  startWith,
  Subject,
  switchMap,
  tap,
} from 'rxjs';
import { AuthService } from '#core';
import { isSameCopy, type Tournament, TournamentsService } from '#tournaments/core';

const AUTOSAVE_MS = 1000;

/** Follows the tournament that a page shows, and pushes the host's changes. */
export class OpenTournament {
  private readonly auth = inject(AuthService);
  private readonly tournaments = inject(TournamentsService);
  private readonly reloads = new Subject<void>();

  readonly tourney = signal<Tournament | undefined>(undefined);
  /** Why there is no tournament, while there is none. */
  readonly absence = signal<'loading' | 'missing' | 'failed'>('loading');

  /** `onChange` hears of the opened copy and of each change. A cleared dirty mark is no change. */
  constructor(
    id$: Observable<string>,
    private readonly onChange: (tourney: Tournament) => void,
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
      // After a failure the copy stays dirty, and goes with the next change or sync.
      .subscribe(
        (changed) => void this.tournaments.saveTournamentRemote(changed).catch(console.warn),
      );
  }

  reload(): void {
    this.reloads.next();
  }

  /** Emits when a burst of changes has ended. */
  private follow(id: string): Observable<Tournament> {
    this.tourney.set(undefined);
    this.absence.set('loading');
    this.renewForVisitor(id).catch(console.warn);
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

  /** A mouse can't pull to refresh, so a visitor's stored copy would stay at its round for good. */
  private async renewForVisitor(id: string): Promise<void> {
    const stored = this.tournaments.query.getEntity(id);
    if (!stored) return;
    await this.auth.ready();
    if (stored.sourceId !== this.auth.getUserId()) await this.tournaments.refreshTournament(stored);
  }

  private show(tourney: Tournament | undefined): void {
    this.tourney.set(tourney);
    this.absence.set('missing');
    if (tourney) this.onChange(tourney);
  }
}
