/*
 * Turns three streams of counts into signals that a page and its badges share. Each signal starts
 * with an empty result, so readers need no check for a count that has yet to come.
 */
import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, type Observable, tap } from 'rxjs';
import {
  type CollectionIndexResult,
  createIndexResult,
  createNeedsResult,
  type NeedsResult,
} from '#collection/core';
import { debugLog, equal } from '#util';

export const METAGAME_DEBUG = false;

/** What the user has of a page's cards. Each part is empty until it has been counted. */
export interface Ownership {
  /** In binders. */
  ownedCards: Signal<CollectionIndexResult>;
  /** In the user's own decks. */
  deckInventory: Signal<CollectionIndexResult>;
  missingCards: Signal<NeedsResult>;
}

/**
 * Call it in an injection context: toSignal subscribes at once and ends the subscription with the
 * caller.
 */
export function followOwnership(
  ownedCards$: Observable<CollectionIndexResult>,
  deckCards$: Observable<CollectionIndexResult>,
  missingCards$: Observable<NeedsResult>,
): Ownership {
  const follow = <T>(prefix: string, source$: Observable<T>, initialValue: T) =>
    toSignal(source$.pipe(tap((value) => debugLog(METAGAME_DEBUG, prefix)(value))), {
      initialValue,
    });
  // Needs equal to the previous ones are dropped, so the signal keeps its object and whatever
  // depends on it is not computed again.
  return {
    ownedCards: follow('MTC ownedCards$', ownedCards$, createIndexResult()),
    deckInventory: follow('MTC deckCards$', deckCards$, createIndexResult()),
    missingCards: follow(
      'MTC missingCards$',
      missingCards$.pipe(distinctUntilChanged<NeedsResult>(equal)),
      createNeedsResult(),
    ),
  };
}
