/*
 * Supplies the header's template with the featured card's art, the screen size and the moment from
 * which the stats may be drawn. The art follows the active deck, while the loaded state comes from
 * this page's `DeckView`.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, logoBuffer, share, shareSocial } from 'ionicons/icons';
import { CardImageUrls } from '#core';
import { ActiveDeckService } from '#decks/core';
import { NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import { DebouncedClickDirective, mediaSignal, ScopedTimer, TourStepDirective } from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';
import { DeckStatsComponent } from './deck-stats-component';
import { DeckTitleComponent } from './deck-title-component';

/** Adding up the prices waits until the first cards have been drawn. */
const STATS_DELAY_MS = 500;

/** The page header, over the art of the deck's featured card. */
@Component({
  selector: 'qv-deck-header',
  imports: [
    DebouncedClickDirective,
    DeckStatsComponent,
    DeckTitleComponent,
    IonButton,
    IonIcon,
    NavHeaderComponent,
    NavHeaderIconComponent,
    TourStepDirective,
  ],
  templateUrl: './deck-header-component.html',
  styleUrl: './deck-header-component.css',
})
export class DeckHeaderComponent {
  readonly backURL = input.required<string>();

  protected readonly commands = inject(DeckCommands);
  protected readonly view = inject(DeckView);
  protected readonly largerDevice = mediaSignal('>=sm');
  /**
   * Stays false until the timer started in the constructor fires.
   */
  protected readonly hasStats = signal(false);

  /**
   * Undefined until the stream has given its first card.
   */
  private readonly featuredCard = toSignal(inject(ActiveDeckService).populatedFeaturedCard$);
  /**
   * The card belongs to the active deck, whose streams can still replay the deck before. The art
   * is therefore null until this page's view reports its deck as loaded.
   */
  protected readonly art = computed(() =>
    this.view.isLoaded() ? CardImageUrls.getImageURL(this.featuredCard(), 0, 'art_crop') : null,
  );

  constructor() {
    // Icons are looked up by name, so one that the template uses must be registered here first.
    addIcons({ chevronDown, logoBuffer, share, shareSocial });
    new ScopedTimer().start(STATS_DELAY_MS, () => this.hasStats.set(true));
  }
}
