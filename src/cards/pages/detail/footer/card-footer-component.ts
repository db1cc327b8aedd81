/*
 * Provides the state and handlers behind the footer's buttons for the card it is given. What the
 * user may do comes from the access service, and the menus come from the shared card actions. The
 * segment shown on the page decides what sharing includes.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, cartOutline, shareOutline, swapHorizontal } from 'ionicons/icons';
import { PortalOutletComponent } from '#navigation';
import { CardActionsService } from '#cards/components';
import { type Card, isMultiFaced } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { DayPipe, mediaSignal } from '#ui';
import { Dates } from '#util';
import { AddToMenu } from '../../add-to-menu';
import { CardDetail } from '../card-detail';
import { CardSegments } from '../card-segments';

/** Shops open some hours into the day of a release. */
const RELEASE_GRACE = 2 * 60 * 60 * 1000;

/** The card page's footer, with the actions for the printing shown. */
@Component({
  selector: 'qv-card-footer',
  imports: [DayPipe, IonButton, IonIcon, PortalOutletComponent],
  templateUrl: './card-footer-component.html',
  styleUrl: './card-footer-component.css',
})
export class CardFooterComponent {
  private readonly access = inject(AccessService);
  private readonly segments = inject(CardSegments);
  protected readonly actions = inject(CardActionsService);
  protected readonly addTo = inject(AddToMenu);
  protected readonly detail = inject(CardDetail);

  readonly card = input.required<Card>();
  /** A sheet hides the deck or binder below it, which therefore lends it its controls. */
  readonly isModal = input(false);

  protected readonly hasRoomForAll = mediaSignal('>=405px');
  protected readonly isMultiFaced = computed(() => isMultiFaced(this.card()));
  /**
   * Sharing is tied to the right to download card data; there is no separate right for it here.
   */
  protected readonly canShare = computed(() => this.access.can(ACCESS_ACTIONS.cards.DATA.DOWNLOAD));
  /**
   * A card released at midnight counts as unreleased until just before two o'clock, and as
   * released from two o'clock on. A card without a usable date counts as released. The clock is
   * read when the value is computed, not as time passes.
   */
  protected readonly isUnreleased = computed(() => {
    const release = Dates.ensureDate(this.card().released_at);
    return !!release && release.getTime() > Date.now() - RELEASE_GRACE;
  });

  constructor() {
    addIcons({ add, cartOutline, shareOutline, swapHorizontal });
  }

  /**
   * The segment is read at the click, so rulings are included only if they are on screen at that
   * moment.
   */
  protected share(event: Event): Promise<void> {
    const includeRulings = this.segments.segment() === 'rulings';
    return this.actions.showCardMenu(this.card(), event, { share: { includeRulings } });
  }
}
