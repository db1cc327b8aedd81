import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { EndOfResultsComponent, SearchEndButtonsComponent } from '#cards/components';
import { getZoneName } from '#decks/core';
import { DebouncedClickDirective, LoadingSpinnerComponent, NotificationBlockComponent } from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';
import type { DeckSearch } from '../search/deck-search';

/** What stands below the cards while a search is active. */
@Component({
  selector: 'qv-search-end',
  imports: [
    DebouncedClickDirective,
    EndOfResultsComponent,
    IonButton,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    SearchEndButtonsComponent,
  ],
  templateUrl: './search-end-component.html',
  styleUrl: './notices.css',
  styles: '.inspiration { margin-top: 0; animation: q-fade-in var(--q-slow) 500ms backwards }',
})
export class SearchEndComponent {
  readonly search = input.required<DeckSearch>();
  /** Whether the list above it shows any card. */
  readonly hasCards = input.required<boolean>();

  protected readonly commands = inject(DeckCommands);
  protected readonly view = inject(DeckView);

  /** The results and the recommendations show their own spinner and their own failure. */
  protected readonly state = computed(() => {
    const search = this.search();
    const list = search.visibleList();
    if (list === 'deck') return search.matches().state;
    // A search that hasn't begun yet has ended too, but knows no total.
    const isReady =
      list === 'recs'
        ? search.recommendations.state() === 'ready'
        : search.results.state() === 'ended' && search.results.total() !== undefined;
    return isReady ? 'ready' : 'silent';
  });
  protected readonly canUnlock = computed(() => this.view.mayEdit() && !this.view.editing());
  protected readonly subject = computed(() => {
    if (!this.view.editing()) return `results in ${getZoneName(this.view.zone())}`;
    return `search results${this.search().colors().length ? " in your commander's colors" : ''}`;
  });
  protected readonly offersIdeas = computed(
    () =>
      this.search().visibleList() !== 'recs' &&
      (this.view.editing() || this.view.zone() === 'maybe'),
  );

  protected unlock(): void {
    this.commands.unlock();
    this.search().restoreFocus();
  }

  protected viewRecommendations(): void {
    this.search().scrollToTop();
    this.view.setZone('maybe');
    this.view.ideasSegment.set('recommended');
    // The term would filter them too.
    this.search().resetSearch(false);
  }
}
