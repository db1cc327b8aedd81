/*
 * Binds a search bar, the filters button and the sort order to the controller that the page passes
 * in. The controller keeps the search state, while the sort order comes from a query shared
 * through injection. In return the component hands its search bar to the controller, which needs
 * it to focus and empty the field.
 */
import { Component, effect, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { swapVertical } from 'ionicons/icons';
import { CARD_SORT_MODES, CardsQuery, CardsService } from '#cards/core';
import { ChoiceComponent, NavFiltersComponent, SearchBarComponent } from '#ui';
import { FiltersButtonComponent } from './filters-button-component';
import { SearchPageController } from './search-page-controller';
import { sortModeText } from './sort-mode-text';

/** The bar above a searched list: its term, the filters and the order. Children follow those. */
@Component({
  selector: 'qv-search-controls',
  imports: [ChoiceComponent, FiltersButtonComponent, NavFiltersComponent, SearchBarComponent],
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

  private readonly bar = viewChild(SearchBarComponent);

  protected readonly catalogue = inject(CardsService);
  protected readonly sortModes = CARD_SORT_MODES;
  protected readonly sortText = sortModeText;
  /**
   * Undefined until the query first emits, as no initial value is given.
   */
  protected readonly sortMode = toSignal(inject(CardsQuery).selectSortByMode$);

  constructor() {
    addIcons({ swapVertical });
    // An effect, because neither the required input nor the view child can be read yet in the
    // constructor. It runs again when either changes.
    effect(() => this.search().searchbar.set(this.bar()));
  }
}
