/*
 * Holds the catalogue's state and offers one narrow method for each kind of change. They all pass
 * through updatePart(), which patches a single top-level part.
 */
import { Service } from '@angular/core';
import { applyPatch, type Patch, Store } from '#platform';
import type { SearchFilters } from '../query';
import {
  CARDS_INITIAL_STATE,
  type CardsState,
  type CardsUI,
  type SearchFiltersScope,
} from './cards-state';
import { mergeFilters } from './filter-maps';

/** The search filters and the display settings of the catalogue. */
@Service()
export class CardsStore extends Store<CardsState> {
  constructor() {
    super(CARDS_INITIAL_STATE, { name: 'cards' });
  }

  updateUI(fields: Partial<CardsUI>): void {
    this.updatePart('ui', fields);
  }

  /** A null entry removes its filter. */
  updateSearchFilters(changes: SearchFilters): void {
    // The patch is a function because the new filters depend on the current ones: they are merged,
    // not replaced.
    this.updatePart('search', ({ filtersActive }) => ({
      filtersActive: mergeFilters(filtersActive, changes),
    }));
  }

  resetSearchFilters(): void {
    this.updatePart('search', { filtersActive: {} });
  }

  updateSearchFiltersScope(filtersScope: SearchFiltersScope): void {
    this.updatePart('search', { filtersScope });
  }

  updateMotion(fields: Partial<CardsState['motion']>): void {
    this.updatePart('motion', fields);
  }

  private updatePart<Part extends keyof CardsState>(part: Part, patch: Patch<CardsState[Part]>) {
    // Only the changed part is returned, computed from the state at the time of the update.
    this.update((state) => ({ [part]: applyPatch(state[part], patch) }));
  }
}
