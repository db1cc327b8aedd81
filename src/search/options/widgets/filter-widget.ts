import { computed, Directive, inject, input } from '@angular/core';
import { CardsService, type FilterCombinator, type SearchFilter } from '#cards/core';
import { TitleifyPipe } from '#ui';
import { type Nil, Strings } from '#util';
import { valuesOf, withCombinator } from '../filter-entries';
import type { FilterWidgetOptions } from '../filter-widgets';

const MAX_SHOWN = 10;

/** A dialog with more choices than this gets a search field. */
export const SEARCHABLE_ABOVE = 10;

/** "color_identity" reads "Color Identity". */
export function readable(text: string): string {
  return Strings.capitalize(new TitleifyPipe().transform(text));
}

/** The control of one search filter. It keeps no state: it shows the entry and writes the next. */
@Directive({ host: { role: 'group', '[attr.aria-label]': 'label()' } })
export abstract class FilterWidget {
  readonly options = input.required<FilterWidgetOptions>();
  readonly entry = input<SearchFilter | Nil>();

  private readonly catalogue = inject(CardsService);

  protected readonly group = computed(() => this.options().group);
  readonly label = computed(() => readable(this.options().title ?? this.options().filter));
  readonly count = computed(() => valuesOf(this.entry()).length);

  /** Whether a count stands for the chips. */
  isCollapsed(): boolean {
    return this.count() >= (this.options().maxShown ?? MAX_SHOWN);
  }

  filterCombinatorUpdated(combinator: FilterCombinator): void {
    this.write(withCombinator(this.group(), combinator, this.entry()));
  }

  clear(): void {
    this.write(null);
  }

  protected write(entry: SearchFilter | null): void {
    this.catalogue.updateSearchFilters({ [this.options().filter]: entry });
  }
}
