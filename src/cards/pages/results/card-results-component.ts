import { Component, computed, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { cartOutline } from 'ionicons/icons';
import type { MasterDetailComponent } from '#shell/frame';
import { NamedRouterLinkWithHref } from '#navigation';
import {
  CardActionsService,
  CardBlockComponent,
  CardBlockPricesComponent,
  CardGridComponent,
  DetailsRoutePipe,
  ListTemplateDirective,
  oncePerPress,
  type SearchPageController,
  VisualTemplateDirective,
  type ResultsDisplayMode,
} from '#cards/components';
import type { Card } from '#cards/core';
import { UserQuery } from '#core';
import { DomEvents } from '#util';
import { type OwnedCopies } from '#collection/components';
import { AddToMenu } from '../add-to-menu';
import { ResultRowComponent } from './result-row-component';

const LONG_LIST = 1000;

/** Cards of the catalogue as tiles or as rows, each a link to its details. */
@Component({
  selector: 'app-card-results',
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardGridComponent,
    DetailsRoutePipe,
    ListTemplateDirective,
    NamedRouterLinkWithHref,
    ResultRowComponent,
    VisualTemplateDirective,
  ],
  templateUrl: './card-results-component.html',
  styleUrl: './card-results-component.css',
  host: { class: 'search-results', '[class]': '"search-results--" + displayMode()' },
})
export class CardResultsComponent {
  readonly cards = input.required<readonly Card[]>();
  readonly displayMode = input.required<ResultsDisplayMode>();
  readonly search = input.required<SearchPageController>();
  readonly frame = input.required<MasterDetailComponent>();
  readonly owned = input.required<OwnedCopies>();
  /** An image that is missing gives way to the card back, and otherwise to the card's name. */
  readonly fallbackImage = input(true);
  readonly showPrices = input(true);
  /** The cards are of many sets, so rows name theirs and mark those that exist only in foil. */
  readonly mixedSets = input(false);

  private readonly addTo = inject(AddToMenu);
  private readonly actions = inject(CardActionsService);
  private readonly grid = viewChild.required(CardGridComponent);

  protected readonly cached = toSignal(inject(UserQuery).selectImageCacheEnabled('cards'), {
    initialValue: false,
  });
  protected readonly gridOptions = { heightAdjust: { visual: 32 } };
  protected readonly trackById = (_index: number, card: Card) => card.id;
  protected readonly quantityPause = computed(() => (this.cards().length > LONG_LIST ? 500 : 0));

  private readonly openMenu = oncePerPress((card: Card) => {
    const handler = () => this.actions.showPurchaseMenu(card);
    const entries = [{ text: 'Buy / Purchase', icon: 'cart-outline', handler }];
    void this.addTo.show(card, undefined, entries);
  });

  constructor() {
    addIcons({ cartOutline });
  }

  /** The scroll offset of a card's row within the frame's content. */
  offsetOf(index: number): number | undefined {
    return this.grid().offsetOf(index);
  }

  protected isFoilOnly({ finishes, foil, nonfoil }: Card): boolean {
    return (!!finishes?.length && !finishes.includes('nonfoil')) || (!!foil && !nonfoil);
  }

  protected showCardMenu(card: Card, event: Event): void {
    DomEvents.stopPropagation(event);
    this.openMenu(card);
  }
}
