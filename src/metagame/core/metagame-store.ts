import { Service } from '@angular/core';
import { EntityStoreWithUI, type EntityUI } from '#platform';
import type { TournamentResult } from './metagame-records';

export interface MetagamePrefs {
  /** The formats to which the list of results is narrowed. */
  filterFormats: readonly string[];
  selectedFormat: string;
  sortByMode: string;
}

export interface MetagameState {
  prefs: MetagamePrefs;
  /** `nextPage` is the page of results to load next. */
  ui: { nextPage: number };
}

export const METAGAME_DEFAULTS: MetagameState = {
  prefs: { filterFormats: [], selectedFormat: 'standard', sortByMode: 'percent' },
  ui: { nextPage: 0 },
};

/** The tournament results loaded so far, in the order in which they came, and the user's choices. */
@Service()
export class MetagameStore extends EntityStoreWithUI<TournamentResult, EntityUI, MetagameState> {
  constructor() {
    super(METAGAME_DEFAULTS, { name: 'metagame', uiDefaults: {} });
  }

  updatePrefs(prefs: Partial<MetagamePrefs>): void {
    this.update({ prefs: { ...this.getValue().prefs, ...prefs } });
  }

  updateUI(ui: Partial<MetagameState['ui']>): void {
    this.update({ ui: { ...this.getValue().ui, ...ui } });
  }
}
