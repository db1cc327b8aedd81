import { Component, inject, input, viewChild } from '@angular/core';
import { addIcons } from 'ionicons';
import { options } from 'ionicons/icons';
import { HintsService, NavFiltersButtonComponent, TooltipDirective, TourStepDirective } from '#ui';
import type { SearchField } from './search-field';

const HINT_DELAY_MS = 500;

/** Opens the search options, and on a long press switches the filters on or off. */
@Component({
  selector: 'qv-filters-button',
  imports: [NavFiltersButtonComponent, TooltipDirective, TourStepDirective],
  template: `
    <qv-nav-filters-button
      label="Filters"
      icon="options"
      [tourStep]="step()"
      tooltip="Long press to temporarily activate or deactivate filters."
      [tooltipTitle]="hintTitle()"
      tooltipEvent="none"
      [tooltipDuration]="hintDuration()"
      [tooltipInteractive]="true"
      [tooltipClickOutside]="true"
      [class.active]="search().filtersActive()"
      [strikethrough]="!search().filtersEnabled()"
      [aria-label]="search().filtersEnabled() ? 'Filters, on' : 'Filters, off'"
      (click)="search().filtersTapped($event)"
      (press)="search().filtersPressed($event)"
      (contextmenu)="search().filtersPressed($event)"
      (tooltipDismissed)="dismissHint()"
    />
  `,
  styles: ':host { display: contents }',
})
export class FiltersButtonComponent {
  readonly search = input.required<SearchField>();
  /** The tour step that points at the button. */
  readonly step = input('cards_search_filters');
  /** The id under which the hint's showings are counted. */
  readonly hint = input('searchbar_filters_toggle_0');
  readonly hintTitle = input('Advanced Search');
  readonly hintDuration = input(5000);

  private readonly hints = inject(HintsService);
  private readonly tooltip = viewChild.required(TooltipDirective);

  constructor() {
    addIcons({ options });
  }

  /** Tells of the long press, unless the user has seen that often enough. */
  showHint(): void {
    const tooltip = this.tooltip();
    if (!tooltip.enabled()) return;
    // Beside the button it would cover the text that is being typed.
    const { top } = tooltip.host.getBoundingClientRect();
    tooltip.tooltipPosition = top > innerHeight / 2 ? 'top' : 'bottom';
    void this.hints.showTooltip(this.hint(), tooltip, HINT_DELAY_MS);
  }

  protected dismissHint(): void {
    void this.hints.dismiss(this.hint());
  }
}
