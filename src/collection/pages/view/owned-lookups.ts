/*
 * Looks up which cards are held in binders and decks, and narrows the binders to the open one, the
 * others or all. One lookup feeds all the results, which follow the display mode, the search
 * setting and the routed binder.
 */
import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, map, of, switchMap } from 'rxjs';
import {
  CollectionIndexAnalyzer,
  CollectionQuery,
  createIndexResult,
  DeckIndexAnalyzer,
  filterIndexResult,
} from '#collection/core';
import { signalOf } from '#platform';
import { RoutedBinder } from '../routed-binder';

const BINDERS_PAUSE_MS = 1000;

/** Where else the cards of a binder's list are kept. Nothing is looked up while it shows tiles. */
@Injectable()
export class OwnedLookups {
  private readonly binders = inject(CollectionIndexAnalyzer);
  private readonly decks = inject(DeckIndexAnalyzer);
  private readonly settings = inject(CollectionQuery);
  private readonly binderId = inject(RoutedBinder).id;
  private readonly place = signalOf(this.settings.selectCollectionSearchInMode$);
  /**
   * Undefined in any mode but "list" and until both lookups have answered. Switching the mode
   * drops a lookup under way.
   */
  private readonly found = toSignal(
    this.settings.selectDisplayMode$.pipe(
      switchMap((mode) =>
        mode === 'list'
          ? combineLatest({
              inBinders: this.binders.findAllCollected$('all', { debounceTime: BINDERS_PAUSE_MS }),
              inDecks: this.decks.findAllCollected$('all'),
            })
          : of(undefined),
      ),
    ),
  );

  readonly exact = signalOf(
    this.settings.selectInventoryMatchMode$.pipe(map((mode) => mode === 'exact')),
  );
  readonly ownedDeckCards = computed(() => this.found()?.inDecks ?? createIndexResult());
  readonly ownedCardsOther = computed(() => this.inBinders((id) => id !== this.binderId()));
  /** The binders in which "Search my cards" looks. */
  readonly ownedCards = computed(() => {
    // Gives undefined, not an empty index, while nothing has been found.
    if (this.place() === 'any') return this.found()?.inBinders;
    // Any other setting means the other binders. With b1 open and cards in b1 and b2, "current"
    // leaves b1 and the rest leave b2.
    return this.place() === 'current'
      ? this.inBinders((id) => id === this.binderId())
      : this.ownedCardsOther();
  });

  private inBinders(counts: (binderId: string | undefined) => boolean) {
    return filterIndexResult(this.found()?.inBinders, {
      predicate: ({ binderId }) => counts(binderId),
    });
  }
}
