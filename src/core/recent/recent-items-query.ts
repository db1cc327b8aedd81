import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { EntityQuery } from '#platform';
import type { RecentItem, RecentItemType } from './recent-item';
import { type RecentItemsState, RecentItemsStore } from './recent-items-store';

@Service()
export class RecentItemsQuery extends EntityQuery<RecentItem, RecentItemsState> {
  constructor() {
    super(inject(RecentItemsStore));
  }

  /** The recent items of one kind, in the order in which they were first added. */
  selectOfType<Type extends RecentItemType>(type: Type): Observable<RecentItem<Type>[]> {
    const items$ = this.selectAll({ filterBy: (item) => item.type === type });
    return items$ as Observable<RecentItem<Type>[]>;
  }
}
