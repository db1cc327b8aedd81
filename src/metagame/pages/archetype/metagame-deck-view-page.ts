/*
 * Ties the archetype's state to the page's frame, menus and segments. The component provides its
 * own `ArchetypeView` and `ArchetypeCursor`, so each open page has separate state, which the
 * components inside it can inject and share. Title, art and back link are computed from the view
 * and have fallbacks for the time before it has loaded. The menus and the simulator are handed to
 * `DeckActionsService`, and a change of segment scrolls the page back to its top.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, ellipsisHorizontal, ellipsisVertical, logoBuffer } from 'ionicons/icons';
import { of } from 'rxjs';
import { DeckSummaryComponent, ShareEntries } from '#cards/components';
import { CardImageUrls } from '#core';
import { DeckActionsService } from '#decks/actions';
import { type Deck, getDeckName } from '#decks/core';
import { SampleNoticeComponent } from '#metagame/components';
import { NamedRouterLink, PortalContentComponent } from '#navigation';
import { ShortcutsComponent, signalOf } from '#platform';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
} from '#shell/frame';
import {
  DebouncedClickDirective,
  DelayPipe,
  EmptyStateComponent,
  FixedPipe,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersComponent,
  RequestFailedComponent,
  SegmentBarComponent,
  SegmentManagerService,
} from '#ui';
import { Urls } from '#util';
import { MetagameMenuItemsComponent } from '../shared/metagame-menu-items-component';
import { ArchetypeBreakdownComponent } from './archetype-breakdown-component';
import { ArchetypeChartsComponent } from './archetype-charts-component';
import { ArchetypeCursor } from './archetype-cursor';
import { ArchetypeView } from './archetype-view';
import { SampleDeckComponent } from './sample-deck-component';

/** One archetype: its sample deck, its average figures, and all the cards that its decks play. */
@Component({
  selector: 'app-metagame-deck-view',
  imports: [
    ArchetypeBreakdownComponent,
    ArchetypeChartsComponent,
    AsyncPipe,
    DebouncedClickDirective,
    DeckSummaryComponent,
    DelayPipe,
    EmptyStateComponent,
    FixedPipe,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    MetagameMenuItemsComponent,
    NamedRouterLink,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NgTemplateOutlet,
    PortalContentComponent,
    RequestFailedComponent,
    SampleDeckComponent,
    SampleNoticeComponent,
    SegmentBarComponent,
    ShortcutsComponent,
  ],
  providers: [ArchetypeCursor, ArchetypeView, SegmentManagerService],
  templateUrl: './metagame-deck-view-page.html',
  styleUrls: ['../shared/notices.css', './metagame-deck-view-page.css'],
})
export class MetagameDeckViewPage extends MasterDetailPage {
  private readonly actions = inject(DeckActionsService);
  private readonly router = inject(Router);

  protected readonly cursor = inject(ArchetypeCursor);
  protected readonly view = inject(ArchetypeView);
  /**
   * Has to stand before `segment`, whose initialiser reads it, as fields are set in the order of
   * their declaration.
   */
  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = signalOf(this.segments.current$);
  protected readonly shareIcon = inject(ShareEntries).icon;

  protected readonly isAboveLarge = mediaSignal('>lg');
  protected readonly isAboveExtraLarge = mediaSignal('>xl');
  protected readonly isHuge = mediaSignal('>xxl');

  /**
   * The general title stands until the archetype has arrived.
   */
  protected readonly name = computed(() => {
    const archetype = this.view.archetype();
    return archetype ? getDeckName({ name: archetype.name }) : 'Metagame';
  });
  /**
   * Null as long as there is no deck, or when its featured card has no id to build an image
   * address from.
   */
  protected readonly art = computed(() => {
    const card = this.view.deck()?.featuredCard;
    return card?.id ? CardImageUrls.getImageURL(card, 0, 'art_crop') : null;
  });
  /**
   * The format comes from the populated deck, so until that is there the link leads to the plain
   * `/metagame` page.
   */
  protected readonly backUrl = computed(() => {
    const format = this.view.deck()?.format;
    return format ? `/metagame/${Urls.urlify(format)}` : '/metagame';
  });

  constructor() {
    super();
    addIcons({ chevronDown, ellipsisHorizontal, ellipsisVertical, logoBuffer });
    this.segments.allow(['deck', 'stats', 'breakdown']);
    // `takeUntilDestroyed` without an argument works only in an injection context such as this
    // constructor. It ends the subscription together with the page.
    this.segments.current$.pipe(takeUntilDestroyed()).subscribe(() => this.scrollToTop());
  }

  /**
   * `of` hands over the cards as they are when the menu is opened, so a deck that loads later does
   * not reach the open menu.
   */
  showActionsMenu(deck: Deck, event: Event): Promise<void> {
    return this.actions.showActionsMenu(deck, { event, population$: of(this.view.deckCards()) });
  }

  async showShareMenu(deck: Deck, event: Event): Promise<void> {
    await this.actions.showShareMenu(deck, { event, population$: of(this.view.deckCards()) });
  }

  /**
   * The current address goes along as the way back from the simulator.
   */
  simulate(deck: Deck): Promise<void> {
    return this.actions.simulateDeck(deck, { backURL: this.router.url });
  }

  /**
   * Does nothing while the frame or its scroll element is not there, which can be so when a
   * segment is emitted during construction.
   */
  protected scrollToTop(): void {
    this.masterDetail()?.scrollElement()?.scrollTo(0, 0);
  }
}

/**
 * The parent route loads this list lazily, so both parameters follow its own path.
 */
export const MetagameDeckViewPageModule: Routes = [
  { path: ':name/:id', component: MetagameDeckViewPage },
];
