import { computed, ErrorHandler, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  catchError,
  combineLatest,
  debounceTime,
  defer,
  distinctUntilChanged,
  EMPTY,
  filter,
  finalize,
  forkJoin,
  fromEvent,
  type Observable,
  startWith,
  switchMap,
  tap,
  timer,
  map,
} from 'rxjs';
import { AuthService } from '#core';
import {
  ActiveDeckService,
  ALL_ZONES,
  type Deck,
  DecksService,
  type DeckViolation,
  getViolations,
  isValidatedFormat,
  NOT_FOUND_DECK,
} from '#decks/core';
import { signalOf } from '#platform';
import { ScopedTimer } from '#ui';
import { equal } from '#util';
import { DeckView } from './deck-view';
import { OpenDeck } from './open-deck';

const SPINNER_QUIET_MS = 250;
const REQUEST_QUIET_MS = 1500;
const FLASH_MS = 4000;
/** Until then the stored violations may still be those of an earlier visit. */
const PANEL_DELAY_MS = 5000;

export type ValidationStatus =
  'validating' | 'illegal' | 'legal' | 'unsupported' | 'signed-out' | 'unchecked';

/** Has the back end check the open deck once it has settled, and holds the problems panel's state. */
@Injectable()
export class DeckValidation {
  private readonly open = inject(OpenDeck);
  private readonly view = inject(DeckView);
  private readonly auth = inject(AuthService);
  private readonly decks = inject(DecksService);
  private readonly errors = inject(ErrorHandler);
  private readonly flashing = new ScopedTimer();

  private readonly isSignedIn = toSignal(this.auth.isAuthenticated$);
  private readonly pending = signal(false);
  /** The `checkedContent` of the last check that the back end answered. */
  private readonly answered = signal<string | null>(null);
  /** The `checkedContent` that the stored violations are about, as far as this visit knows. */
  private judged = '';
  private readonly problemsHidden = signal(true);
  private readonly problemsEnabled = signalOf(this.decks.query.selectDisplayProblems$);
  private readonly ready = signal(false);

  readonly validating = this.pending.asReadonly();
  readonly validationReady = this.ready.asReadonly();
  /** The violations that are no single card's. */
  readonly problems = computed(() => getViolations(this.view.violations(), 'all'), { equal });
  readonly isPanelOpen = computed(() => this.problemsEnabled() || !this.problemsHidden());
  /** Whether the problems can be read at the bottom of the page. */
  readonly isTextShown = computed(
    () => this.ready() && this.problems().length > 0 && this.isPanelOpen(),
  );

  readonly status = computed((): ValidationStatus => {
    if (this.pending()) return 'validating';
    if (this.view.violations().length) return 'illegal';
    const deck = this.view.deck();
    if (!deck || !isValidatedFormat(deck.format)) return 'unsupported';
    if (!this.isSignedIn()) return 'signed-out';
    // Against the stored deck: a check that lacked a card whose record is missing says too little.
    return this.answered() === checkedContent(deck) ? 'legal' : 'unchecked';
  });

  constructor() {
    const populated$ = inject(ActiveDeckService).populatedDeck$;
    const checks$ = this.open.shownId$.pipe(
      switchMap((id) =>
        combineLatest([
          populated$.pipe(
            filter((deck) => deck.id === id && id !== NOT_FOUND_DECK.id),
            map((deck) => ({ deck, content: checkedContent(deck) })),
            distinctUntilChanged((a, b) => a.content === b.content),
          ),
          this.auth.isAuthenticated$.pipe(distinctUntilChanged()),
          fromEvent(window, 'online').pipe(startWith(null)),
        ]).pipe(
          debounceTime(SPINNER_QUIET_MS),
          switchMap(([{ deck, content }]) => this.check(deck, content)),
        ),
      ),
    );
    this.open.whileCurrent(checks$).pipe(takeUntilDestroyed()).subscribe();
    new ScopedTimer().start(PANEL_DELAY_MS, () => this.ready.set(true));
  }

  showProblems(): void {
    this.flashing.cancel();
    this.ready.set(true);
    this.problemsHidden.set(false);
  }

  /** Opens a collapsed panel for a few seconds. */
  flashViolations(): void {
    if (this.problemsHidden()) this.flashing.start(FLASH_MS, () => this.problemsHidden.set(true));
    this.problemsHidden.set(false);
  }

  handleProblemsTapped(): void {
    const wasOpen = this.isPanelOpen();
    this.flashing.cancel();
    this.problemsHidden.set(wasOpen);
    this.decks.toggleDisplayProblems(!wasOpen);
  }

  private check(deck: Deck, content: string): Observable<unknown> {
    this.pending.set(isValidatedFormat(deck.format));
    if (!this.judged.startsWith(deck.id)) this.judged = content;
    const ask$ = defer(() => {
      const known = this.problems();
      const isSignedIn = this.auth.isAuthenticated();
      return forkJoin([this.decks.validateDeck(deck), this.decks.validateDeckBracket(deck)]).pipe(
        tap(([violations, bracket]) => {
          if (isSignedIn && violations && bracket) this.answered.set(content);
          if (violations) this.judged = content;
          // Offline, say: what was wrong with the deck before its last edits may be right by now.
          else if (this.judged !== content) this.decks.updateDeckUI(deck.id, { violations: [] });
          this.announce([...(violations ?? []), ...(bracket?.violations ?? [])], known);
        }),
      );
    });
    return timer(REQUEST_QUIET_MS).pipe(
      switchMap(() => ask$),
      catchError((error: unknown) => {
        this.errors.handleError(error);
        return EMPTY;
      }),
      finalize(() => this.pending.set(false)),
    );
  }

  private announce(violations: DeckViolation[], known: DeckViolation[]): void {
    const problems = getViolations(violations, 'all');
    if (problems.length && !equal(problems, known)) this.flashViolations();
  }
}

/** Everything that a deck's legality depends on, as one text. */
function checkedContent(deck: Deck): string {
  const zones = ALL_ZONES.map((zone) => deck[zone].map(({ id, quantity }) => `${quantity} ${id}`));
  return [deck.id, deck.format, deck.details?.tier, ...zones].join('|');
}
