/*
 * Shows where the decks of an archetype finished, with a plain list of its decks for when there
 * are no such events. Everything is computed from the one routed archetype, so the lists are empty
 * until it has a value and follow it when it changes. The links to decks take the screen width
 * into account and can carry the way back.
 */
import { Component, computed } from '@angular/core';
import { RouterLink, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { search } from 'ionicons/icons';
import { injectDeckSearch } from '#decks/components';
import { getDeckName } from '#decks/core';
import {
  archetypeUrl,
  MetagameCardsImportsModule,
  SampleNoticeComponent,
} from '#metagame/components';
import { TemplateDetailComponent } from '#shell/frame';
import {
  DayPipe,
  ElapsedPipe,
  EmptyStateComponent,
  LoadingSpinnerComponent,
  mediaSignal,
  RequestFailedComponent,
  UrlifyPipe,
} from '#ui';
import { routedArchetype } from '../shared/routed-archetype';
import { hasRecord, RECENT_LIMIT, recentEvents } from './result-rules';

/** The events in which decks of one archetype finished, or else just its decks. */
@Component({
  selector: 'app-metagame-recent-events',
  imports: [
    DayPipe,
    ElapsedPipe,
    EmptyStateComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    MetagameCardsImportsModule,
    RequestFailedComponent,
    RouterLink,
    SampleNoticeComponent,
    TemplateDetailComponent,
    UrlifyPipe,
  ],
  templateUrl: './metagame-recent-events-page.html',
  styleUrls: ['../shared/notices.css', './result-table.css', './metagame-recent-events-page.css'],
})
export class MetagameRecentEventsPage {
  private readonly hasRoomForPanel = mediaSignal('>=md');
  protected readonly source = routedArchetype();

  private readonly allDecks = computed(() => this.source.value()?.decks ?? []);
  /**
   * Built from all decks and not just the first RECENT_LIMIT, since recentEvents also accepts
   * finishers whose deck comes later in the list, and their prices are looked up here too.
   */
  private readonly decksById = computed(
    () => new Map(this.allDecks().map((deck) => [deck.id, deck])),
  );

  /**
   * Cut in the order in which the archetype holds them: of 40 decks the first 25 are shown.
   */
  protected readonly decks = computed(() => this.allDecks().slice(0, RECENT_LIMIT));
  /**
   * Newest first. Events without a finisher from this archetype's decks are dropped before the
   * limit is applied, so they take up no place.
   */
  protected readonly events = computed(() => {
    const archetype = this.source.value();
    return archetype ? recentEvents(archetype) : [];
  });
  /** Leads from a deck's page back to the archetype's. */
  protected readonly backQuery = computed(() => {
    const archetype = this.source.value();
    // Undefined until the archetype is there, so that no link is built from a missing one.
    return archetype && { backURL: archetypeUrl(archetype) };
  });

  protected readonly getDeckName = getDeckName;
  protected readonly goToGlobalDeckSearch = injectDeckSearch();
  protected readonly hasRecord = hasRecord;

  constructor() {
    addIcons({ search });
  }

  /** On a narrow screen this page is a sheet, which must close or it would cover the deck. */
  protected deckLink(name: string, id: string | undefined) {
    const primary = ['decks', name, id];
    // For the name "burn" and the id "7", a wide screen gets only the primary outlet,
    // decks/burn/7, and the detail outlet keeps its page. Naming that outlet with null is what
    // empties it.
    return ['/', { outlets: this.hasRoomForPanel() ? { primary } : { primary, detail: null } }];
  }

  /** In US dollars. */
  getDeckPrice(deckId: string | undefined, point: string): number | undefined {
    // A gap at any step, be it an unknown deck, absent details or a price point without a value,
    // gives undefined and not 0, so a missing price can't pass for a free deck.
    return this.decksById().get(deckId ?? '')?.details?.prices?.[point]?.usd;
  }
}

export const MetagameRecentEventsPageModule: Routes = [
  { path: '', component: MetagameRecentEventsPage },
  { path: ':id', component: MetagameRecentEventsPage },
];
