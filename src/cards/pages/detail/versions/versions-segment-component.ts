/*
 * Connects the list of printings to the actions on them: a menu for each version and the loading
 * of further pages on scroll. The list, its status and the games mode live in the shared versions
 * service; this class derives the closing line from them and passes scroll events back as requests
 * for the next page.
 */
import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addOutline, cartOutline, ellipsisVertical, refresh } from 'ionicons/icons';
import {
  CardActionsService,
  CardImgComponent,
  CardViewerService,
  InfiniteScrollComponent,
  type InfiniteScrollEvent,
  SetImgComponent,
} from '#cards/components';
import { type Card, CardsService } from '#cards/core';
import { NamedOutletService } from '#navigation';
import { DebouncedClickDirective, LoadingSpinnerComponent, RequestFailedComponent } from '#ui';
import { AddToMenu } from '../../add-to-menu';
import { CardDetail } from '../card-detail';
import { VersionPricesComponent } from '../widgets/version-prices-component';
import { CardVersions } from './card-versions';

/** Every printing of the card with its prices, newest first. A tap on one shows it. */
@Component({
  selector: 'qv-versions-segment',
  imports: [
    CardImgComponent,
    DebouncedClickDirective,
    InfiniteScrollComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    RequestFailedComponent,
    RouterLink,
    SetImgComponent,
    VersionPricesComponent,
  ],
  templateUrl: './versions-segment-component.html',
  styleUrls: ['../section.css', './versions-segment-component.css'],
})
export class VersionsSegmentComponent {
  private readonly addTo = inject(AddToMenu);
  protected readonly detail = inject(CardDetail);
  protected readonly outlets = inject(NamedOutletService);
  protected readonly versions = inject(CardVersions);
  protected readonly actions = inject(CardActionsService);
  protected readonly viewer = inject(CardViewerService);
  protected readonly cards = inject(CardsService);

  /**
   * Names the games mode unless it is "all". Twelve printings under "all" give "End of results.",
   * while none under "paper" gives "No paper results."
   */
  protected readonly ending = computed(() => {
    const mode = this.versions.gamesMode();
    const hasResults = this.versions.list().visible.length > 0;
    if (mode === 'all') return hasResults ? 'End of results.' : 'No results available.';
    return `${hasResults ? 'End of' : 'No'} ${mode} results.`;
  });

  constructor() {
    // The menu below refers to addOutline by its kebab-case name, "add-outline", which Ionicons
    // derives from this key.
    addIcons({ addOutline, cartOutline, ellipsisVertical, refresh });
  }

  /**
   * The handler holds on to the version whose menu was opened, so that printing is added to the
   * deck or binder even if the page shows another one.
   */
  protected showCardMenu(version: Card, event: Event): Promise<void> {
    const handler = () => this.addTo.show(version);
    const buttons = [{ text: 'Add to Deck / Binder', icon: 'add-outline', handler }];
    return this.actions.showCardMenu(version, event, { buttons });
  }

  protected async loadMore({ target }: InfiniteScrollEvent): Promise<void> {
    // Awaited so that the scroll event stays pending until the page has been dealt with. At the
    // end of the list loadNextPage returns without a request, and the event is completed all the
    // same.
    await this.versions.loadNextPage();
    target.complete();
  }
}
