import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  take,
} from 'rxjs';
import { AccessService, ACCESS_ACTIONS, errorResponseOf, RecentItemsService } from '#core';
import {
  ActiveDeckService,
  type Deck,
  DecksService,
  isFromArena,
  NOT_FOUND_DECK,
} from '#decks/core';
import { signalOf, transaction } from '#platform';
import { Booleans, derive, equal, shareDistinct, Uuids } from '#util';

/** The resolver has just asked for the same deck, and one request serves both. */
const LOAD_WINDOW_MS = 2000;
const WIN_RATE_QUIET_MS = 500;

interface LoadedDeck {
  id: string | null;
  /** Undefined while it loads or when that has failed, and null if there is no such deck. */
  deck?: Deck | null;
  hasFailed?: boolean;
}

/**
 * The deck that one page's URL names. A page that was left stays alive, so it makes its deck the
 * active one only while it is on screen: edits go to the active deck.
 */
@Injectable()
export class OpenDeck {
  private readonly access = inject(AccessService);
  private readonly active = inject(ActiveDeckService);
  private readonly decks = inject(DecksService);
  private readonly recent = inject(RecentItemsService);
  private readonly route = inject(ActivatedRoute);

  private readonly current = new BehaviorSubject(true);
  /** Whether the page is the primary outlet's current one. */
  readonly isCurrent$ = this.current.pipe(distinctUntilChanged());

  // Ionic connects a page's route streams only after the page has been built.
  readonly deckId$ = derive(
    this.route.paramMap.pipe(startWith(this.route.snapshot.paramMap)),
    // The short URL "/decks/:id" stays when its deck couldn't be loaded.
    (params) => params.get('id') ?? [params.get('name')].find(Uuids.isUUID) ?? null,
  );

  private readonly retries = new BehaviorSubject(null);
  private readonly loaded$ = combineLatest([this.deckId$, this.retries]).pipe(
    switchMap(([id]) => this.load(id)),
    shareDistinct(),
  );
  /** Whether the deck's request failed, so that there may well be such a deck. */
  readonly hasFailed = signalOf(derive(this.loaded$, ({ hasFailed }) => !!hasFailed));
  readonly deckNotFound$ = derive(this.loaded$, ({ deck }) => deck === null);
  readonly deckNotFound = signalOf(this.deckNotFound$);

  /** The URL's id, or that of the placeholder which stands in for a missing deck. */
  readonly shownId$ = derive(this.loaded$, ({ id, deck }) =>
    id && deck !== null ? id : NOT_FOUND_DECK.id,
  );
  readonly shownId = signalOf(this.shownId$);

  /** The real right to edit this page's deck, whichever deck is active. Silent until it is stored. */
  readonly right$ = this.deckId$.pipe(
    switchMap((id) => this.decks.query.selectEntity(id)),
    filter(Boolean),
    distinctUntilChanged((a, b) => a.id === b.id && a.sourceId === b.sourceId),
    switchMap(({ id, sourceId }) =>
      this.access
        .can$(ACCESS_ACTIONS.decks.EDIT_DECK, { userId: sourceId })
        .pipe(map((mayEdit) => ({ id, mayEdit }))),
    ),
    // A first save gives the deck its owner. That is no new right, and must not unlock it again.
    shareDistinct(equal),
  );

  constructor() {
    this.shownId$
      .pipe(
        switchMap((id) =>
          this.isCurrent$.pipe(
            filter(Boolean),
            map((_, entering) => ({ id, isNew: entering === 0 })),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(({ id, isNew }) => this.activate(id, isNew));

    this.right$.pipe(debounceTime(0), takeUntilDestroyed()).subscribe(({ id, mayEdit }) => {
      const wanted = this.route.snapshot.queryParamMap.get('edit');
      const editing = (mayEdit || this.isTouring()) && Booleans.isTrueProperty(wanted);
      if (this.decks.query.hasEntity(id)) this.decks.updateDeckUI(id, { editing });
    });

    this.oncePerDeck(this.active.populatedDeck$, (deck) => {
      if (!this.isTouring()) this.recent.addRecentlyViewedDeck(deck);
    });
    this.oncePerDeck(this.active.deck$.pipe(debounceTime(WIN_RATE_QUIET_MS)), (deck) => {
      // The record is an extra, and the failed request has been logged.
      if (isFromArena(deck)) this.decks.loadDeckWinRate(deck.id).catch(() => undefined);
    });
  }

  setCurrent(isCurrent: boolean): void {
    this.current.next(isCurrent);
  }

  /** Follows a stream only while the page is on screen. */
  whileCurrent<T>(source$: Observable<T>): Observable<T> {
    return this.isCurrent$.pipe(switchMap((isCurrent) => (isCurrent ? source$ : EMPTY)));
  }

  /** A guided tour shows the editing controls on any deck. */
  isTouring(): boolean {
    return !!this.route.snapshot.queryParamMap.get('tour');
  }

  retry(): void {
    this.retries.next(null);
  }

  private load(id: string | null): Observable<LoadedDeck> {
    if (!id) return of({ id, deck: null });
    return this.decks.loadDeck(id, { debounce: LOAD_WINDOW_MS, errorOnFail: true }).pipe(
      map((deck) => ({ id, deck: deck ?? null })),
      catchError((error: unknown) => {
        const absent = errorResponseOf(error) ? { id, hasFailed: true } : { id, deck: null };
        // A sync, or the page beside this one, may still bring it.
        return this.decks.query
          .selectEntity(id)
          .pipe(map((deck) => (deck ? { id, deck } : absent)));
      }),
      startWith({ id }),
    );
  }

  private activate(id: string, isNew: boolean): void {
    transaction(() => {
      if (id === NOT_FOUND_DECK.id) this.decks.storeDecks([NOT_FOUND_DECK]);
      if (isNew) this.active.activeZoneKey$.next('main');
      this.active.activate(id);
    });
  }

  /** The active deck's streams replay the deck before, which is not the one to act on. */
  private oncePerDeck<D extends Deck>(deck$: Observable<D>, act: (deck: D) => void): void {
    this.deckId$
      .pipe(
        switchMap((id) =>
          deck$.pipe(
            filter((deck) => deck.id === id && id !== NOT_FOUND_DECK.id),
            take(1),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(act);
  }
}
