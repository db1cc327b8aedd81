/*
 * Shows the quick search in one of two forms. A blank term gives a hint and the way to the
 * advanced search; any other term gives the card rows, followed by the groups of decks and
 * binders. The rows come from `QuickResults`, which waits for typing to settle, so for a moment
 * they can still belong to the previous term.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CardGroupHeaderComponent } from '#cards/components';
import { QUICK_SEARCH_LIMIT } from '../global-search-state';
import { QuickResults } from '../quick-results';
import { CardRowComponent } from '../rows/card-row-component';
import { ItemRowsComponent } from '../rows/item-rows-component';
import { NoCardsComponent } from '../rows/no-cards-component';
import { SearchNavigation } from '../search-navigation';
import { SearchState } from '../search-state';

/** The cards, and the user's decks and binders, that the term finds. */
@Component({
  selector: 'app-cards-segment',
  imports: [
    CardGroupHeaderComponent,
    CardRowComponent,
    IonButton,
    ItemRowsComponent,
    NoCardsComponent,
  ],
  template: `
    @if (state.isTermEmpty()) {
      <qv-card-group-header label="Cards" />
      <p class="note">Enter terms to quickly search cards.</p>
      <ion-button
        class="more"
        size="small"
        fill="outline"
        (click)="navigation.viewAllSearchResults('/cards', true)"
      >
        Advanced search
      </ion-button>
    } @else {
      <qv-card-group-header label="Cards" aria-live="polite" [quantity]="results().matchCount" />
      @for (card of results().cards; track card.name) {
        <app-card-row [entry]="card" [last]="$last" (tap)="navigation.viewCard(card)" />
      }
      <app-no-cards />
      @if (results().cards.length === limit) {
        <ion-button
          class="more"
          size="small"
          fill="outline"
          (click)="navigation.viewAllSearchResults()"
        >
          See all results / Advanced search
        </ion-button>
      }

      @for (group of groups(); track group.title) {
        <qv-card-group-header [label]="group.title" />
        <app-item-rows [items]="group.items" />
        @if (!group.items.length) {
          <p class="note">{{ group.none }}</p>
        } @else if (group.items.length === limit) {
          <ion-button
            class="more"
            size="small"
            fill="outline"
            (click)="navigation.viewAllSearchResults(group.route)"
          >
            See all results
          </ion-button>
        }
      }
    }
  `,
  styleUrl: './segment.css',
})
export class CardsSegmentComponent {
  protected readonly state = inject(SearchState);
  protected readonly navigation = inject(SearchNavigation);
  /**
   * This is the signal itself and not its value, so the template and `groups` follow each new
   * result.
   */
  protected readonly results = inject(QuickResults).current;
  /**
   * A full list is the sign that there may be more. With a limit of 5, five decks bring up the
   * button to see all results and four do not. The template tests for equality, so the lists must
   * be cut to this same limit.
   */
  protected readonly limit = QUICK_SEARCH_LIMIT;

  /**
   * A group without items stays in the array, so that its `none` text can stand under the heading.
   * `title` is also the key by which the template tracks the groups and has to be unique. `route`
   * is the page that the group's button opens with the current term.
   */
  protected readonly groups = computed(() => {
    const { decks, binders } = this.results();
    return [
      { title: 'Your Decks', items: decks, none: 'No decks matched.', route: '/decks' },
      { title: 'Your Binders', items: binders, none: 'No binders matched.', route: '/collection' },
    ];
  });
}
