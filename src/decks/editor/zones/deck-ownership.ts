/*
 * Works out how many copies of a card the user has in binders and other decks, and how many are
 * still missing or wanted. The provider's streams become signals that every row shares, while
 * found cards have lookups of their own that run again when foundCards is replaced. The
 * `searching` flag chooses between these two sources. countsOf builds on shortfallOf, and both
 * read signals, so a caller has to run them in a computed or a template to be kept up to date.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { of, switchMap } from 'rxjs';
import type { CardLike } from '#cards/core';
import {
  calculateMissingWanted,
  type CollectedEntry,
  DeckNeedsProvider,
  filterResultToCard,
  getNeededQuantity,
  NeedsService,
} from '#collection/core';
import type { DeckZone } from '#decks/core';
import { signalOf } from '#platform';
import { DeckView } from '../page/deck-view';
import type { EntryCollectionCounts } from './collection-counts';

/** What the user owns of a page's cards, looked up once for all rows. Its operations are reactive. */
@Injectable()
export class DeckOwnership {
  private readonly view = inject(DeckView);
  private readonly provider = inject(DeckNeedsProvider);
  private readonly needs = inject(NeedsService);

  /** The search results or recommendations on screen. */
  readonly foundCards = signal<readonly CardLike[]>([]);

  private readonly enabled = signalOf(this.provider.missingCardsEnabled$);
  /**
   * An inventory has no needs of its own, so there the shortfall and the used count are zero even
   * when the feature is enabled.
   */
  private readonly countsNeeds = computed(() => this.enabled() && !this.view.isInventory());
  private readonly binders = toSignal(this.provider.inventory$);
  private readonly deckNeeds = toSignal(this.provider.missingCards$);
  private readonly ideasNeeds = toSignal(this.provider.missingCardsIdeas$);
  private readonly inBinders = toSignal(this.provider.ownedCards$);
  private readonly inDecks = toSignal(this.provider.ownedCardsInDecks$);

  private readonly found$ = toObservable(this.foundCards);
  /**
   * A new list of results drops a lookup that is still running for the earlier one. An empty list
   * gives null without asking the service.
   */
  private readonly foundInBinders = toSignal(
    this.found$.pipe(
      switchMap((cards) => (cards.length ? this.needs.getOwnedCards(cards) : of(null))),
    ),
  );
  private readonly foundInDecks = toSignal(
    this.found$.pipe(
      switchMap((cards) => (cards.length ? this.needs.getOwnedDeckCards(cards) : of(null))),
    ),
  );

  /** A result that the deck doesn't hold counts as one copy. */
  shortfallOf(
    card: CardLike,
    zone: DeckZone,
    searching: boolean,
  ): { missing: number; wanted: number } {
    if (!this.countsNeeds()) return { missing: 0, wanted: 0 };
    const ofZone = zone === 'maybe' ? this.ideasNeeds : this.deckNeeds;
    const counted = { oracle_id: card.oracle_id, quantity: card.quantity || 1 };
    // A search result is compared with the binders on the spot, as a list of one. A card of the
    // deck is looked up in needs that are already worked out.
    const needs = searching ? calculateMissingWanted(this.binders(), [counted]) : ofZone();
    return {
      missing: getNeededQuantity(needs, card, 'missing'),
      wanted: getNeededQuantity(needs, card, 'wanted'),
    };
  }

  countsOf(card: CardLike, zone: DeckZone, searching: boolean): EntryCollectionCounts {
    const [enabled, isInventory, deckId] = [
      this.enabled(),
      this.view.isInventory(),
      this.view.id(),
    ];
    // A search result belongs to no zone yet, so entries of every zone count. Otherwise only those
    // of the same zone do.
    const isForZone = (entry: CollectedEntry) => searching || entry.zone === zone;
    const collected = filterResultToCard(
      searching ? this.foundInBinders() : this.inBinders(),
      card,
      {
        predicate: isForZone,
      },
    );
    // The open deck is left out, or its own copies would look like copies held elsewhere.
    const decks = filterResultToCard(searching ? this.foundInDecks() : this.inDecks(), card, {
      predicate: (entry) => isForZone(entry) && entry.deckId !== deckId,
    });
    const { missing, wanted } = this.shortfallOf(card, zone, searching);
    // This also decides `inventory` below: with 1 missing and 2 used it is true, with 1 missing
    // and 0 used it is true only in an inventory.
    const used = this.countsNeeds() ? decks.havesTotal : 0;
    return {
      enabled,
      missing,
      wanted,
      used,
      collected: enabled || isInventory ? collected : null,
      decks,
      inventory: isInventory || (missing + wanted > 0 && used > 0),
    };
  }
}
