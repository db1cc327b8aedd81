import { Component, effect, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { options, swapVertical } from 'ionicons/icons';
import { CARD_SORT_MODES, CardsQuery, CardsService } from '#cards/core';
import {
  ChoiceComponent,
  HintsService,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  SearchBarComponent,
  TooltipDirective,
  TourStepDirective,
} from '#ui';
import type { SearchPageController } from './search-page-controller';
import { sortModeText } from './sort-mode-text';

const FILTERS_HINT = 'searchbar_filters_toggle_0';
const HINT_DELAY_MS = 500;

/** The bar above a searched list: its term, the filters and the order. Children follow those. */
@Component({
  selector: 'qv-search-controls',
  imports: [
    ChoiceComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    SearchBarComponent,
    TooltipDirective,
    TourStepDirective,
  ],
  templateUrl: './search-controls-component.html',
  styles: `
    :host {
      display: block;
    }
    qv-search-bar {
      flex: 1;
      min-width: 0;
    }
    .end {
      display: contents;
    }
  `,
})
export class SearchControlsComponent {
  readonly search = input.required<SearchPageController>();
  readonly placeholder = input.required<string>();
  readonly narrow = input(false);

  private readonly hints = inject(HintsService);
  private readonly bar = viewChild(SearchBarComponent);

  protected readonly catalogue = inject(CardsService);
  protected readonly sortModes = CARD_SORT_MODES;
  protected readonly sortText = sortModeText;
  protected readonly sortMode = toSignal(inject(CardsQuery).selectSortByMode$);

  constructor() {
    addIcons({ options, swapVertical });
    effect(() => this.search().searchbar.set(this.bar()));
  }

  protected showHint(tooltip: TooltipDirective): void {
    if (tooltip.enabled())
      void this.hints.show(FILTERS_HINT, tooltip.getTriggerFn(), HINT_DELAY_MS);
  }

  protected dismissHint(): void {
    void this.hints.dismiss(FILTERS_HINT);
  }
}
