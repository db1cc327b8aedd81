/*
 * Writes display settings to the collection store, mostly through setters that take just the new
 * value. Those setters are fields, built during construction by three private helpers that bind a
 * key and pass an object with that key alone to the matching update method of the store. Sort
 * order, tags and a binder's own UI record go through ordinary methods. No setting is kept here;
 * the injected store is the only shared state.
 */
import { inject } from '@angular/core';
import type { SearchFilters } from '#cards/core';
import type { TagPref } from '#decks/core';
import type { BinderCardSortMode } from '../records';
import {
  type BinderUIState,
  CollectionStore,
  type CollectionUI,
  type FinishFilterSettings,
  type QuantityFilterSettings,
} from '../store';

/** Lets the menu that chose the order close before a long list is sorted. */
const SORT_DELAY = 300;

/** The part of `CollectionService` that writes display settings. */
export abstract class CollectionSettings {
  /**
   * Injected in a field, so an instance has to be created within an injection context.
   */
  readonly store = inject(CollectionStore);

  readonly updateBinderSortMode = this.setterOf('binderSortMode');
  readonly updateCollectionSearchMode = this.setterOf('collectionSearchMode');
  readonly updateCollectionSearchInMode = this.setterOf('collectionSearchInMode');
  readonly updateDefaultType = this.setterOf('defaultType');
  readonly updateDisplayMode = this.setterOf('displayMode');
  readonly updateGroupByMode = this.setterOf('groupByMode');
  readonly updateInventoryMatchMode = this.setterOf('inventoryMatchMode');

  readonly updateBinderFinishFilter = this.finishSetterOf('mode');
  readonly updateBinderFinishFilterInSearchResults = this.finishSetterOf('results');
  readonly updateBinderFinishOperator = this.finishSetterOf('operator');

  readonly updateBinderQuantityFilter = this.quantitySetterOf('mode');
  readonly updateBinderQuantityFilterInSearchResults = this.quantitySetterOf('results');
  readonly updateBinderQuantityFilterMerged = this.quantitySetterOf('merged');
  readonly updateBinderQuantityOperator = this.quantitySetterOf('operator');
  readonly updateBinderQuantityValue = this.quantitySetterOf('value');

  /** Any `delay` above 0 is the same short wait. */
  updateSortByMode(sortByMode: BinderCardSortMode, { delay = 0 } = {}): void {
    // With the default delay of 0, the write happens before the method returns.
    const update = () => this.store.updateUI({ sortByMode });
    if (delay > 0) setTimeout(update, SORT_DELAY);
    else update();
  }

  updateTags(tags: TagPref[]): void {
    this.store.updatePrefs({ tags });
  }

  updateSearchFilters(binderId: string, searchFilters: SearchFilters): void {
    this.store.updateBinderUI(binderId, { searchFilters });
  }

  updateBinderUI(binderId: string, fields: Partial<BinderUIState>): void {
    this.store.updateBinderUI(binderId, fields);
  }

  /**
   * The key fixes the type of the value: `updateDisplayMode('visual')` passes `{ displayMode:
   * 'visual' }`, while `updateDefaultType` also accepts null. The arrow function keeps `this`, so
   * a setter can be handed on as a plain callback.
   */
  private setterOf<K extends keyof CollectionUI>(key: K) {
    return (value: CollectionUI[K]) => this.store.updateUI({ [key]: value });
  }

  private finishSetterOf<K extends keyof FinishFilterSettings>(key: K) {
    return (value: FinishFilterSettings[K]) => this.store.updateFinishFilter({ [key]: value });
  }

  private quantitySetterOf<K extends keyof QuantityFilterSettings>(key: K) {
    return (value: QuantityFilterSettings[K]) => this.store.updateQuantityFilter({ [key]: value });
  }
}
