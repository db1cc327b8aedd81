import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import { DefaultVirtualScrollStrategy } from './default-virtual-scroll-strategy';
import type { ViewInfo, VirtualItemView, VirtualScrollState } from './virtual-scroll-state';

/** Makes, keeps and destroys the item views of a virtual list. */
export interface VirtualScrollStrategy {
  /** Gives the slice its views, in its order. Emits once, when all of them are in place. */
  renderViewForItems<T>(
    list: VirtualScrollState<T>,
    slice: readonly T[],
    firstIndex: number,
    async: boolean,
  ): Observable<unknown>;

  /** Takes a view out of the window. */
  unrenderView<T>(list: VirtualScrollState<T>, view: ViewInfo<T>): void;

  /** Trims the cache to its limit. */
  purgeViewCache<T>(list: VirtualScrollState<T>): void;

  destroyViewRef<T>(list: VirtualScrollState<T>, viewRef: VirtualItemView<T>): void;
}

export const LI_VIRTUAL_SCROLL_STRATEGY = new InjectionToken<VirtualScrollStrategy>(
  'LI_VIRTUAL_SCROLL_STRATEGY',
  { factory: () => new DefaultVirtualScrollStrategy() },
);
