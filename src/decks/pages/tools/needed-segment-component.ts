/*
 * Presents what a deck still needs: a summary for Arena, the counts of missing and wanted copies,
 * their cost, and a row for each card. Everything is derived from the needed lists in
 * DeckToolsState, and a spinner stands in until they exist. The rows write selections to that same
 * state, so this component passes them inputs and listens to no output of theirs. The notices that
 * everything is collected are held back while some cards could not be loaded, because the lists
 * are then incomplete.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DeckSummaryComponent, PriceComponent } from '#cards/components';
import { PriceContext } from '#cards/core';
import { UserQuery } from '#core';
import { UnloadedCardsComponent } from '#decks/components';
import { countZone, isArenaDeck } from '#decks/core';
import { signalOf } from '#platform';
import { LoadingSpinnerComponent, NotificationBlockComponent } from '#ui';
import { DeckToolsState } from './deck-tools-state';
import { costOf, NEED_LISTS } from './needed-cards';
import { NeededRowComponent } from './needed-row-component';

/** The copies of a deck's cards that the user's binders lack. */
@Component({
  selector: 'app-needed-segment',
  imports: [
    DeckSummaryComponent,
    LoadingSpinnerComponent,
    NeededRowComponent,
    NotificationBlockComponent,
    PriceComponent,
    UnloadedCardsComponent,
  ],
  template: `
    @if (state.needed(); as needed) {
      @if (needed.unloaded) {
        <qv-unloaded-cards [count]="needed.unloaded" (retry)="state.routed.retry()" />
      }

      @if (needed.arena?.length) {
        <div class="total">
          <b>Arena</b>
          <qv-deck-summary showZeroValues [rarities]="wildcards()" />
        </div>
      } @else if (needed.arena && !needed.unloaded) {
        <qv-notification-block>{{ allCollected }} in arena.</qv-notification-block>
      }

      <div id="decklist_tools_needed_cards">
        @if (needed.missing.length || needed.wanted.length) {
          <div class="total">
            <b>{{ isForArena() ? 'Paper' : 'Total' }}</b>
            <span>
              Missing: <b>{{ count(needed.missing) }}</b>, Wanted: <b>{{ count(needed.wanted) }}</b>
            </span>
          </div>
          @if (cost(); as cost) {
            <div class="total">
              <b>Cost</b>
              <span>
                @if (cost.unpriced) {
                  {{ cost.unpriced }} without a price,
                }
                <b
                  ><qv-price
                    default="N/A"
                    [price]="cost.amount || null"
                    [sourceCode]="prices.pointCurrency()"
                /></b>
              </span>
            </div>
          }
          <p class="note">
            Select cards to add to your collection. Tap images to change set & printing.
          </p>
          @for (list of lists; track list) {
            @if (list === 'wanted' && needed.wanted.length) {
              <qv-notification-block>
                Your wish lists contain additional cards required to complete this deck:
              </qv-notification-block>
            }
            @for (card of needed[list]; track card.oracle_id) {
              <app-needed-row
                [needed]="card"
                [list]="list"
                [deckInventory]="deckInventory()"
                [cached]="cached()"
              />
            }
          }
        } @else if (!needed.unloaded) {
          <qv-notification-block>
            {{ allCollected }}{{ needed.arena?.length ? ' in paper' : '' }}.
          </qv-notification-block>
        }
      </div>
    } @else {
      <qv-loading-spinner />
    }
  `,
  styleUrl: '../side-page.css',
  styles: `
    .total {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: var(--q-control-touch);
      margin: var(--q-2) var(--q-3);
      padding-inline: var(--q-3);
      border-radius: var(--q-round-m);
      background: var(--q-raised);
      font-size: var(--q-type-control);
    }
  `,
})
export class NeededSegmentComponent {
  protected readonly state = inject(DeckToolsState);
  protected readonly prices = inject(PriceContext);
  protected readonly cached = signalOf(inject(UserQuery).selectImageCacheEnabled('decks'));
  /**
   * Has no value until the observable emits, which is why the row's input for it is optional.
   */
  protected readonly deckInventory = toSignal(this.state.deckInventory$);

  /**
   * Has no full stop, since the template completes the sentence with the place, such as "in
   * arena.", or with the stop alone.
   */
  protected readonly allCollected = 'You have collected all the cards required to play this deck';
  /**
   * The order matters: the template puts the notice about wish lists right before the wanted rows,
   * after the missing ones.
   */
  protected readonly lists = NEED_LISTS;
  protected readonly count = countZone;
  /**
   * Depends on the deck alone, so the heading reads "Paper" for an Arena deck even if the user has
   * no Arena collection.
   */
  protected readonly isForArena = computed(() => isArenaDeck(this.state.routed.deck()));
  /**
   * Undefined until the needed lists exist. After that it is an object and so passes the
   * template's check even with an amount of 0, which the template hands to the price as null. Two
   * missing copies at 1.5 and one wanted copy at 0 give an amount of 3 with 1 unpriced.
   */
  protected readonly cost = computed(() => {
    const needed = this.state.needed();
    return needed && costOf(needed, (card) => this.prices.priceOf(card).price);
  });
  protected readonly wildcards = computed(() => {
    const counts: Record<string, number> = {};
    // Without an Arena list the loop has nothing to visit and the record stays empty.
    for (const { rarity } of this.state.needed()?.arena ?? []) {
      if (rarity) counts[rarity] = (counts[rarity] ?? 0) + 1;
    }
    return counts;
  });
}
