/*
 * Holds the binders together with the collection's preferences, its screen state and a UI state
 * for each binder. The updaters take partial fields and lay them over the current values, so
 * callers pass only what changes.
 */
import { Service } from '@angular/core';
import { EntityStoreWithUI } from '#platform';
import type { Binder } from '../records';
import {
  BINDER_UI_DEFAULTS,
  type BinderUIState,
  COLLECTION_STATE_DEFAULTS,
  type CollectionState,
  type CollectionUI,
  type FinishFilterSettings,
  type QuantityFilterSettings,
} from './collection-state';

/** Every binder that this device knows. Screens set the active one; the service writes the rest. */
@Service()
export class CollectionStore extends EntityStoreWithUI<Binder, BinderUIState, CollectionState> {
  constructor() {
    super(COLLECTION_STATE_DEFAULTS, {
      name: 'collection',
      uiDefaults: BINDER_UI_DEFAULTS,
      shared: ['prefs'],
    });
  }

  /** The sides of a trade, which stay on this device. */
  override sharesEntity({ source }: Binder): boolean {
    return source === 'trade';
  }

  updatePrefs(fields: Partial<CollectionState['prefs']>): void {
    this.update(({ prefs }) => ({ prefs: { ...prefs, ...fields } }));
  }

  /**
   * Merges one level deep: a filter passed here replaces the whole filter. To change one field of
   * a filter, use the filter updaters below, which spread the current filter first and then come
   * through here.
   */
  updateUI(fields: Partial<CollectionUI>): void {
    this.update(({ ui }) => ({ ui: { ...ui, ...fields } }));
  }

  updateFinishFilter(fields: Partial<FinishFilterSettings>): void {
    this.updateUI({ finishFilter: { ...this.getValue().ui.finishFilter, ...fields } });
  }

  updateQuantityFilter(fields: Partial<QuantityFilterSettings>): void {
    this.updateUI({ quantityFilter: { ...this.getValue().ui.quantityFilter, ...fields } });
  }

  /**
   * Writes to the separate UI store for single binders, not to the `ui` object that `updateUI`
   * changes.
   */
  updateBinderUI(id: string, fields: Partial<BinderUIState>): void {
    this.ui.update(id, fields);
  }
}
