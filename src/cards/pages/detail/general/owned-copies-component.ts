/*
 * Looks up the copies of a card that the user holds in binders and in decks, and opens the list
 * behind an entry that is clicked. The card input is turned into a stream, each new card starts
 * both lookups, and the results return to the template as one signal. A click navigates the main
 * outlet with a search for the card's name and then uncovers it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import {
  combineLatest,
  distinctUntilKeyChanged,
  type Observable,
  startWith,
  switchMap,
} from 'rxjs';
import type { Card } from '#cards/core';
import { type ExplainedEntry, QuantityExplanationComponent } from '#collection/components';
import { type CollectionIndexResult, NeedsService } from '#collection/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { getDeckNameURL } from '#decks/core';
import { NamedOutletService } from '#navigation';

/** Where the user keeps a card, in any of its printings. */
@Component({
  selector: 'qv-owned-copies',
  imports: [QuantityExplanationComponent],
  template: `
    <h3 class="divider">Your Collection:</h3>
    <h4>Binders:</h4>
    @if (owned()?.binders; as binders) {
      @if (binders.total) {
        <qv-quantity-explanation
          align="left"
          [card]="card()"
          [description]="false"
          [headers]="false"
          [quantitiesCollected]="binders"
          (entryClicked)="goToBinder($event)"
        />
      } @else {
        <p>This card is not in your binders.</p>
      }
    }
    @if (canUseDeckInventory()) {
      <h4>Decks:</h4>
      @if (owned()?.decks; as decks) {
        @if (decks.total) {
          <qv-quantity-explanation
            align="left"
            indicatorColor="tertiary"
            [card]="card()"
            [description]="false"
            [headers]="false"
            [quantitiesCollected]="decks"
            (entryClicked)="goToDeck($event)"
          />
        } @else {
          <p>This card is not in your constructed decks.</p>
        }
      }
    }
  `,
  styleUrl: '../section.css',
  styles: `
    h4 {
      margin: var(--q-3) 0 var(--q-1);
      color: var(--q-text-2);
      font-size: var(--q-type-small);
      font-weight: 560;
    }
    p {
      margin: 0;
      color: var(--q-text-3);
      font-size: var(--q-type-control);
    }
  `,
})
export class OwnedCopiesComponent {
  private readonly needs = inject(NeedsService);
  private readonly outlets = inject(NamedOutletService);
  private readonly router = inject(Router);
  private readonly access = inject(AccessService);

  readonly card = input.required<Card>();

  /**
   * Governs only what the template shows; the lookup below covers decks either way.
   */
  protected readonly canUseDeckInventory = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.USE_AS_INVENTORY),
  );
  /**
   * Changing to another printing with the same `oracle_id` keeps the running lookup, since the
   * result covers the card and not one printing. A different card makes `switchMap` drop the old
   * lookup, so a late answer can't overwrite the new one. `combineLatest` waits for both parts, so
   * binders and decks appear together; until then the value is undefined and neither a list nor a
   * "not in your" message shows.
   */
  protected readonly owned = toSignal(
    toObservable(this.card).pipe(
      distinctUntilKeyChanged('oracle_id'),
      switchMap((card) =>
        combineLatest({
          binders: this.totalsOf(this.needs.getOwnedCards([card]), card),
          decks: this.totalsOf(this.needs.getOwnedDeckCards([card]), card),
          // Another card's copies must not stand under this one while its own are looked up.
        }).pipe(startWith(undefined)),
      ),
    ),
  );

  /**
   * An entry without an id has no list to open, so the click does nothing.
   */
  protected goToBinder({ binderId, name }: ExplainedEntry): void {
    if (binderId) this.search(['collection', binderId], name);
  }

  /**
   * The deck's route has a name part before the id, built here from the deck's name.
   */
  protected goToDeck({ deckId, deckName, name }: ExplainedEntry): void {
    if (deckId) this.search(['decks', getDeckNameURL({ name: deckName }), deckId], name);
  }

  /**
   * The leading slash makes the route absolute, so it doesn't depend on where the detail outlet
   * stands. Uncovering doesn't wait for the navigation to finish.
   */
  private search(list: string[], q: string | undefined): void {
    void this.router.navigate(['/', ...list], { queryParams: { q } });
    this.outlets.uncoverMain();
  }

  /**
   * Each new index result replaces the populating of the one before. Filtering for the card comes
   * last, as it works on the populated result.
   */
  private totalsOf(found$: Observable<CollectionIndexResult>, card: Card) {
    const populated$ = found$.pipe(switchMap((found) => this.needs.populateIndexResult$(found)));
    return this.needs.filterIndexResult$(populated$, card);
  }
}
