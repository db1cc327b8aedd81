/*
 * Offers the settings of a search among the user's own cards: where to search and for which
 * collection mode. The page owns the settings and passes them in as streams, which are joined here
 * into one signal for the template. Whether the rows stand in a list decides which places are
 * offered, and whether access matters for the mode.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { combineLatest, switchMap } from 'rxjs';
import { COLLECTION_SEARCH_IN_MODES, COLLECTION_SEARCH_MODES } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { ChoiceComponent } from '#ui';
import type { CollectionSearchPlace, CollectionSearchSettings } from '../search/collection-search';

/** The rows of "Search my cards", which a page lends to the search options. */
@Component({
  selector: 'qv-collection-search-options',
  imports: [ChoiceComponent, IonItem, IonLabel, IonToggle],
  templateUrl: './collection-search-options-component.html',
  host: { class: 'q-option-rows' },
})
export class CollectionSearchOptionsComponent {
  readonly settings = input.required<CollectionSearchSettings>();
  /** For the page of a binder or deck: offers the place "current", and "Search for" to everybody. */
  readonly inList = input(false, { transform: booleanAttribute });
  readonly explanation = input(
    'Only show cards from your inventory in search results (decks & binders with collection tracking ON.)',
  );
  readonly typeExplanation = input(
    'Only show results for cards matching the collection mode selected (haves / wants / etc...)',
  );

  private readonly access = inject(AccessService);

  protected readonly modes = COLLECTION_SEARCH_MODES;
  /**
   * "current" comes first and exists only in a list, where there is a binder or deck for it to
   * mean.
   */
  protected readonly places = computed((): readonly CollectionSearchPlace[] =>
    this.inList() ? ['current', ...COLLECTION_SEARCH_IN_MODES] : COLLECTION_SEARCH_IN_MODES,
  );
  /**
   * Undefined until both streams have emitted, so the template must cope with no value at first.
   * When the page passes other settings, `switchMap` drops the streams of the old ones.
   */
  protected readonly chosen = toSignal(
    toObservable(this.settings).pipe(
      switchMap(({ mode$, place$ }) => combineLatest({ mode: mode$, place: place$ })),
    ),
  );
  /**
   * Outside a list the mode is offered only to users who may use decks as inventory.
   */
  protected readonly offersType = computed(
    () => this.inList() || this.access.can(ACCESS_ACTIONS.decks.USE_AS_INVENTORY),
  );
}
