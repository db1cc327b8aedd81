/*
 * Presents one listed deck from its inputs alone; the class injects no service. Conflict mark,
 * tags, count label and link are computed signals, so they follow when the parent hands in a new
 * deck, UI state or tag list. A request for the menu goes back to the parent as an event.
 */
import { Component, computed, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircleOutline, ellipsisVertical, listCircleOutline } from 'ionicons/icons';
import { DeckSummaryComponent } from '#cards/components';
import type { Card } from '#cards/core';
import { SyncState } from '#core';
import { ListThumbnailComponent, MatchExcerptComponent, TagComponent } from '#decks/components';
import {
  DecknamePipe,
  type DeckUI,
  getDeckNameURL,
  getKnownCounts,
  getZoneCountLabel,
  PrecacheDeckPipe,
  type TagPref,
  tagIn,
} from '#decks/core';
import { StarRatingComponent } from '#ui';
import type { ListedDeck } from './deck-list';

/** One deck of the overview. */
@Component({
  selector: 'app-deck-row',
  imports: [
    DecknamePipe,
    DeckSummaryComponent,
    IonIcon,
    ListThumbnailComponent,
    MatchExcerptComponent,
    PrecacheDeckPipe,
    RouterLink,
    StarRatingComponent,
    TagComponent,
  ],
  templateUrl: './deck-row-component.html',
  styleUrl: './deck-row-component.css',
  host: { '[class.inventory]': 'deck().inventoryEnabled', '[class.conflict]': 'isInConflict()' },
})
export class DeckRowComponent {
  readonly deck = input.required<ListedDeck>();
  /**
   * May be undefined, in which case the row does not count as in conflict.
   */
  readonly ui = input<DeckUI>();
  readonly featuredCard = input<Card>();
  readonly tagPrefs = input<readonly TagPref[]>([]);
  readonly pricePoint = input<string>();
  readonly cached = input(false);
  readonly showStats = input(false);
  /** Whether the deck's tools open beside it. */
  readonly opensTools = input(false);

  readonly menuRequested = output<Event>();

  protected readonly isInConflict = computed(() => this.ui()?.syncState === SyncState.Obsolete);
  protected readonly tags = computed(() =>
    this.deck().tags?.map((name) => tagIn(this.tagPrefs(), name)),
  );
  protected readonly countLabel = computed(() =>
    getZoneCountLabel(this.deck(), { counts: getKnownCounts(this.deck(), this.ui()) }),
  );
  /**
   * Fills two router outlets at once. For a deck with id "x" and URL name "burn", primary is
   * decks/burn/x. With opensTools, detail becomes decks/decklist-tools/x; otherwise null clears
   * that outlet.
   */
  protected readonly link = computed(() => {
    const deck = this.deck();
    // The fallback "deck" keeps the middle segment filled, so the id stays in third place for a
    // deck whose name yields no URL text.
    const primary = ['decks', getDeckNameURL(deck) || 'deck', deck.id];
    const detail = this.opensTools() ? ['decks', 'decklist-tools', deck.id] : null;
    return ['/', { outlets: { primary, detail } }];
  });

  constructor() {
    addIcons({ alertCircleOutline, ellipsisVertical, listCircleOutline });
  }
}
