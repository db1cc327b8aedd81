/*
 * Gives the side menu a link to the search options and, while a filter is active, an entry that
 * clears the filters. Both follow the controller's signals, so colour and entry change without
 * further calls.
 */
import { Component, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { close, options } from 'ionicons/icons';
import { NavMenuItemComponent } from '#shell/menu';
import { SEARCH_OPTIONS_ROUTE } from './search-field';
import type { SearchPageController } from './search-page-controller';

/** The entries that a page with a search lends to the side menu. */
@Component({
  selector: 'qv-search-menu-items',
  imports: [NavMenuItemComponent],
  template: `
    <qv-nav-menu-item
      title="Options"
      icon="options"
      [color]="search().filtersActive() ? 'secondary' : 'light'"
      [detail]="optionsRoute"
    />
    @if (search().filtersActive()) {
      <qv-nav-menu-item title="Clear filters" icon="close" color="danger" [action]="clearFilters" />
    }
  `,
  styles: ':host { display: contents }',
})
export class SearchMenuItemsComponent {
  readonly search = input.required<SearchPageController>();

  protected readonly optionsRoute = SEARCH_OPTIONS_ROUTE;
  /**
   * An arrow function, so that `this` survives being passed as a value and the input is read only
   * on use, when it has been set.
   */
  protected readonly clearFilters = () => this.search().resetSearchFilters();

  constructor() {
    addIcons({ close, options });
  }
}
