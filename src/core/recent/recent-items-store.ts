import { Service } from '@angular/core';
import { EntityStore } from '#platform';
import type { RecentItem } from './recent-item';

export interface RecentItemsState {
  /** The time of the last addition. */
  updated: Date;
}

@Service()
export class RecentItemsStore extends EntityStore<RecentItem, RecentItemsState> {
  constructor() {
    super(
      { updated: new Date() },
      // Local storage gives dates back as texts.
      { name: 'recent-items', revive: (saved) => ({ ...saved, updated: new Date(saved.updated) }) },
    );
  }
}
