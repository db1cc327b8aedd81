/*
 * Gets the violations and the bracket of a deck and keeps them in its UI state. Both methods
 * choose between a request and a fixed answer, then hand it to `assess`, which deals with failure
 * and storage alike for the two.
 */
import { ErrorHandler, inject, Service } from '@angular/core';
import { catchError, firstValueFrom, from, map, type Observable, of, tap } from 'rxjs';
import { AuthService } from '#core';
import { Numbers } from '#util';
import { type AssessedDeck, DecksClient } from '../client';
import {
  type Deck,
  type DeckBracket,
  type DeckViolation,
  DEFAULT_BRACKET,
  zoneOf,
} from '../records';
import {
  FORMATS,
  getCommanders,
  getCompanions,
  getNonToken,
  isCommanderDeck,
  isCurrentCompanion,
} from '../rules';
import { DecksStore, type DeckUI } from '../store';

const BRACKETED_FORMATS: readonly unknown[] = [
  FORMATS.COMMANDER.value,
  FORMATS.OTHER_COMMANDER.value,
];

/**
 * The part of `DecksService` that has the back ends judge a populated deck. A result is stored when
 * it reaches a subscriber. A failure gives null and leaves the stored result as it is: not knowing
 * of a problem is not the same as there being none.
 */
@Service()
export class DeckAssessor {
  private readonly auth = inject(AuthService);
  private readonly client = inject(DecksClient);
  private readonly errors = inject(ErrorHandler);
  private readonly store = inject(DecksStore);

  readonly validateDeck = (deck: Deck): Observable<DeckViolation[] | null> => {
    // Signed out, the answer is an empty list. That is truthy, so it is stored and replaces
    // earlier violations, unlike null.
    const request$ = this.auth.isAuthenticated()
      ? this.client.validateOnServer(toAssessedDeck(deck), [deck.format])
      : of([]);
    return this.assess(
      deck,
      'violations',
      request$.pipe(map((reply) => (Array.isArray(reply) ? reply : null))),
    );
  };

  readonly validateDeckBracket = (
    deck: Deck,
    options?: { tier?: number | string | null },
  ): Observable<DeckBracket | null> => {
    // The tier in the options goes before the deck's own, which is the fallback.
    const tier = Numbers.ensureInteger(options?.tier, Numbers.ensureInteger(deck.details?.tier));
    const isAssessed = this.auth.isAuthenticated() && BRACKETED_FORMATS.includes(deck.format);
    const request$ = isAssessed
      ? this.client.validateBracketOnServer(toAssessedDeck(deck), { tier })
      : of(DEFAULT_BRACKET);
    return this.assess(deck, 'bracket', request$);
  };

  private assess<Key extends 'violations' | 'bracket'>(
    { id }: Deck,
    key: Key,
    request$: Observable<DeckUI[Key] | null>,
  ): Observable<DeckUI[Key] | null> {
    const reported$ = request$.pipe(
      catchError((error: unknown) => {
        this.errors.handleError(error);
        return of(null);
      }),
    );
    // `firstValueFrom` subscribes at once, so the request starts with the call and is sent once,
    // however many subscribe. The `tap` runs for each subscriber. A request that ends without a
    // value gives null.
    return from(firstValueFrom(reported$, { defaultValue: null })).pipe(
      tap((result) => result && this.store.updateDeckUI(id, { [key]: result })),
    );
  }
}

function toAssessedDeck(deck: Deck): AssessedDeck {
  // For other decks this is false, which spreads to nothing and leaves their zones as they are. A
  // commander deck's companion is taken out of the main deck and sent as `companion` alone.
  const commanderZones = isCommanderDeck(deck) && {
    command: getCommanders(deck),
    main: zoneOf(deck, 'main').filter((entry) => !isCurrentCompanion(deck, entry)),
    sb: [],
  };
  return getNonToken({ ...deck, ...commanderZones, companion: getCompanions(deck) });
}
