import { computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, map, type Observable, of, startWith, switchMap } from 'rxjs';
import { DecksService, PLAYED_ZONES, type PopulatedDeck } from '#decks/core';
import { countUnloaded } from '#decks/sharing';

type Outcome = PopulatedDeck | 'loading' | 'failed';

/** The route's resolver may have fetched the deck a moment ago. */
const JUST_FETCHED_MS = 2000;

/** A deck by its id, populated, and followed through its edits. Make it in an injection context. */
export class FollowedDeck {
  private readonly decks = inject(DecksService);
  private readonly attempt = signal(0);
  private readonly outcome = toSignal(
    toObservable(this.attempt).pipe(
      switchMap(() => this.id$),
      switchMap((id) => this.load(id)),
    ),
    { initialValue: 'loading' },
  );

  readonly deck = computed(() => {
    const outcome = this.outcome();
    return typeof outcome === 'string' ? undefined : outcome;
  });
  /** There is no such deck, or it could not be fetched. */
  readonly hasFailed = computed(() => this.outcome() === 'failed');
  /** The copies of main deck and sideboard whose cards could not be loaded. */
  readonly unloaded = computed(() => countUnloaded(this.deck() ?? {}, PLAYED_ZONES));

  constructor(private readonly id$: Observable<string | null>) {}

  retry(): void {
    this.attempt.update((attempt) => attempt + 1);
  }

  private load(id: string | null): Observable<Outcome> {
    if (!id) return of('failed');
    return this.decks.loadDeck(id, { debounce: JUST_FETCHED_MS }).pipe(
      switchMap((deck) => this.decks.populateDeck$(deck, { allowPartial: true })),
      map((deck): Outcome => deck ?? 'failed'),
      catchError(() => of<Outcome>('failed')),
      startWith<Outcome>('loading'),
    );
  }
}
