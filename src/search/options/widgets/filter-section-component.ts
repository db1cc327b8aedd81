/*
 * Draws one control for each widget description, in the order given, and picks the component by
 * kind. The filter key links the three inputs: under it a control finds its entry and, for lists
 * and yes-no controls, its allowed values. Data only flows down through here. There are no
 * outputs, because the controls write their changes to CardsService themselves.
 */
import { Component, input } from '@angular/core';
import type { AllowedValues, SearchFilters } from '#cards/core';
import type { FilterWidgetOptions } from '../filter-widgets';
import { ListFilterComponent } from './list-filter-component';
import { SetFilterComponent } from './set-filter-component';
import { SliderFilterComponent } from './slider-filter-component';
import { TextFilterComponent } from './text-filter-component';
import { YesNoFilterComponent } from './yes-no-filter-component';

/** The widgets of a section, each given its own entry and allowed values. */
@Component({
  selector: 'app-filter-section',
  imports: [
    ListFilterComponent,
    SetFilterComponent,
    SliderFilterComponent,
    TextFilterComponent,
    YesNoFilterComponent,
  ],
  template: `
    @for (options of widgets(); track options.filter) {
      @let entry = selected()[options.filter];
      @let values = allowed()[options.filter];
      @switch (options.kind) {
        @case ('sets') {
          <app-set-filter [options]="options" [entry]="entry" />
        }
        @case ('slider') {
          <app-slider-filter [options]="options" [entry]="entry" />
        }
        @case ('text') {
          <app-text-filter [options]="options" [entry]="entry" />
        }
        @case ('yes-no') {
          <app-yes-no-filter [options]="options" [entry]="entry" [allowed]="values" />
        }
        @default {
          <app-list-filter [options]="options" [entry]="entry" [allowed]="values" />
        }
      }
    }
  `,
  styles: ':host { display: block }',
})
export class FilterSectionComponent {
  /**
   * The loop tracks by filter key, so a key should occur once in a list.
   */
  readonly widgets = input.required<readonly FilterWidgetOptions[]>();
  readonly allowed = input.required<AllowedValues>();
  /**
   * A filter without an entry hands undefined to its control, which then shows nothing as chosen.
   */
  readonly selected = input.required<SearchFilters>();
}
