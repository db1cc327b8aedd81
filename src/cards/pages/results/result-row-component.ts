/*
 * Turns one card into a list row through inputs that the parent binds. The details route, the
 * Arena check, the owned counts and the type line are computed from the card input, so they follow
 * when another card is bound to the same row. The row changes no state of its own, and the narrow
 * input both sets the host's class and decides whether finishes are marked.
 */
import { Component, computed, input } from '@angular/core';
import { NamedRouterLink } from '#navigation';
import {
  CARD_ASSETS,
  CardIndicatorsComponent,
  CardListItemComponent,
  CardListItemPricesComponent,
  CardNameComponent,
  CardSymbolComponent,
  detailsRoute,
  type SearchPageController,
  SetImgComponent,
} from '#cards/components';
import { type Card, type Finish, isArenaOnly } from '#cards/core';
import { IndexFilterPipe } from '#collection/core';
import { StopClickDirective, TooltipDirective } from '#ui';
import {
  QuantityExplanationComponent,
  QuantityIndicatorComponent,
  type OwnedCopies,
} from '#collection/components';

/** A card of the catalogue as one row, with its prices and the copies that the user owns. */
@Component({
  selector: 'app-result-row',
  imports: [
    CardIndicatorsComponent,
    CardListItemComponent,
    CardListItemPricesComponent,
    CardNameComponent,
    CardSymbolComponent,
    IndexFilterPipe,
    NamedRouterLink,
    QuantityExplanationComponent,
    QuantityIndicatorComponent,
    SetImgComponent,
    StopClickDirective,
    TooltipDirective,
  ],
  templateUrl: './result-row-component.html',
  styleUrl: './result-row-component.css',
  host: { '[class.narrow]': 'narrow()' },
})
export class ResultRowComponent {
  readonly card = input.required<Card>();
  readonly search = input.required<SearchPageController>();
  readonly owned = input.required<OwnedCopies>();
  readonly narrow = input(false);
  readonly last = input(false);
  readonly showPrices = input(true);
  readonly mixedSets = input(false);

  protected readonly arenaLogo = CARD_ASSETS.arenaLogo;
  protected readonly route = computed(() => detailsRoute(this.card()));
  protected readonly isDigital = computed(() => isArenaOnly(this.card()));
  protected readonly copies = computed(() => this.owned().countsOf(this.card()));

  protected readonly details = computed(() => {
    // Only the first face is read. A card without faces falls back to an empty object and so gets
    // an empty line.
    const { type_line = '', power, toughness } = this.card().card_faces?.[0] ?? {};
    // The comparison with null keeps a power of 0, so a 0/4 creature still ends in [0/4].
    const hasBody = type_line.includes('Creature') && power != null;
    return hasBody ? `${type_line} [${power}/${toughness}]` : type_line;
  });

  /** A wide row shows the finishes with their prices instead. */
  protected isMarked(finish: Finish): boolean {
    const { finishes = [] } = this.card();
    // With finishes of just 'foil' the foil mark applies; with 'foil' and 'nonfoil' neither does,
    // and a card without a list of finishes gets no mark.
    const lacksPlain = finishes.includes(finish) && !finishes.includes('nonfoil');
    return lacksPlain && this.mixedSets() && this.narrow();
  }
}
