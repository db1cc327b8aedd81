/*
 * Lists the cards, decks and binders viewed last, in that order, with a button to clear them once
 * there is at least one. A single stream of groups from RecentItemsService feeds the three
 * computed lists, which are cut to the quick-search limit; decks and binders are also turned into
 * row entries. A tap on a card goes to SearchNavigation, while clearing goes to the service, and
 * the stream lets emptied groups through.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { scan } from 'rxjs';
import { CardGroupHeaderComponent } from '#cards/components';
import { type RecentItemGroups, RecentItemsService } from '#core';
import { signalOf } from '#platform';
import { QUICK_SEARCH_LIMIT } from '../global-search-state';
import { binderEntry, deckEntry } from '../item-entries';
import { CardRowComponent } from '../rows/card-row-component';
import { ItemRowsComponent } from '../rows/item-rows-component';
import { SearchNavigation } from '../search-navigation';

/** The cards, decks and binders that the user looked at last. */
@Component({
  selector: 'app-recent-segment',
  imports: [CardGroupHeaderComponent, CardRowComponent, IonButton, ItemRowsComponent],
  template: `
    <qv-card-group-header label="Recent Cards" />
    @for (card of cards(); track card.id) {
      <app-card-row [entry]="card" [last]="$last" (tap)="navigation.viewCard(card)" />
    } @empty {
      <p class="note">You have not viewed any cards. Search for something to get started!</p>
    }

    <qv-card-group-header label="Recent Decks" />
    <app-item-rows [items]="decks()" />
    @if (!decks().length) {
      <p class="note">You have not viewed any decks.</p>
    }

    <qv-card-group-header label="Recent Binders" />
    <app-item-rows [items]="binders()" />
    @if (!binders().length) {
      <p class="note">You have not viewed any binders.</p>
    }

    @if (cards().length || decks().length || binders().length) {
      <ion-button class="more" size="small" fill="outline" (click)="items.clearRecentItems()">
        Clear recent items
      </ion-button>
    }
  `,
  styleUrl: './segment.css',
})
export class RecentSegmentComponent {
  protected readonly navigation = inject(SearchNavigation);
  protected readonly items = inject(RecentItemsService);

  /** Viewing an image must not reorder the rows behind it, but an emptied list must show. */
  private readonly recent = signalOf(
    this.items
      .getRecentItems()
      .pipe(scan((shown: RecentItemGroups, now) => (Object.keys(now).length ? shown : now))),
  );

  /**
   * A group that is absent, as after clearing, falls back to the default list in latest(), so the
   * note shows instead of rows.
   */
  protected readonly cards = computed(() => latest(this.recent().card));
  protected readonly binders = computed(() =>
    latest(this.recent().binder).map((binder) => binderEntry(binder)),
  );
  /**
   * A recent deck may lack its name or source, so both are filled in before the entry is built.
   */
  protected readonly decks = computed(() =>
    latest(this.recent().deck).map(({ id, name, source }) =>
      deckEntry({ id, name: name ?? '', source: source ?? '' }),
    ),
  );
}

/**
 * Cuts before it unwraps, so items beyond the limit are not touched. The order is the one the
 * service gives.
 */
function latest<Item>(items: readonly { item: Item }[] = []): Item[] {
  return items.slice(0, QUICK_SEARCH_LIMIT).map(({ item }) => item);
}
