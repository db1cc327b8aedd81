import type { CollectionSearchMode, SearchOptions } from '#cards/core';
import type { CollectionSearchPlace } from '#collection/components';
import type { EntryTest, QuantityFilterState } from '#collection/core';

/** Everything that decides which rows the binder view shows. */
export interface BinderEditState {
  binderId: string;
  editing: boolean;
  filterTerm: string;
  /** The parsed search filters; none while they are switched off. */
  filters: SearchOptions;
  /** The test of the finish filter, while one is set and the filters are switched on. */
  finishFilter?: EntryTest;
  finishFilterInSearchResults: boolean;
  /** It is `active` only while the filters are switched on. */
  filterQuantity: QuantityFilterState;
  collectionSearchMode: CollectionSearchMode;
  collectionSearchInMode: CollectionSearchPlace;
  /** There is a term, or a filter that is switched on. */
  searchActive: boolean;
}
