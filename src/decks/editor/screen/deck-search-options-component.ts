/*
 * Shows two rows of search options: the collection options shared with other screens, and a choice
 * of sort mode. The collection settings come in through the input and are handed on as they are.
 * The sort mode makes a round trip instead: a choice goes to DecksService, and the new value comes
 * back through that service's query, so this component holds no copy of its own.
 */
import { Component, inject, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { sortModeText } from '#cards/components';
import { CARD_SORT_MODES } from '#cards/core';
import type { CollectionSearchSettings } from '#collection/components';
import { CollectionSearchOptionsComponent } from '#collection/components/filters';
import { DecksService } from '#decks/core';
import { signalOf } from '#platform';
import { ChoiceComponent } from '#ui';
import { DeckView } from '../page/deck-view';

/** The rows that a deck page lends to the search options. */
@Component({
  selector: 'qv-deck-search-options',
  imports: [ChoiceComponent, CollectionSearchOptionsComponent, IonItem, IonLabel],
  template: `
    <qv-collection-search-options
      inList
      explanation="Only show cards from your collection in search results (when editing / unlocked.)"
      typeExplanation="Limit results to cards matching the collection type selected (haves / wants / etc...)"
      [class.faded]="!view.editing()"
      [settings]="settings()"
    />
    <ion-item class="choosing" lines="none" (click)="sort.open($event)">
      <ion-label>
        Sort searches by
        <p>Choose how results are sorted when searching the database.</p>
      </ion-label>
      <qv-choice
        #sort
        slot="end"
        label="Sort searches by"
        placeholder="Sort by"
        [options]="sortModes"
        [textOf]="sortText"
        [value]="sortMode()"
        (chosen)="decks.updateSortByMode($event)"
      />
    </ion-item>
  `,
  styles: '.faded { --ion-item-color: var(--q-text-3) }',
  host: { class: 'q-option-rows' },
})
export class DeckSearchOptionsComponent {
  readonly settings = input.required<CollectionSearchSettings>();

  protected readonly decks = inject(DecksService);
  /**
   * Read only to fade the collection row while the deck is locked. Fading changes a colour and
   * nothing else, so the settings stay bound in either state.
   */
  protected readonly view = inject(DeckView);
  protected readonly sortModes = CARD_SORT_MODES;
  protected readonly sortText = sortModeText;
  /**
   * Needs `decks` from above, since field initialisers run from top to bottom.
   */
  protected readonly sortMode = signalOf(this.decks.query.selectSortByMode$);
}
