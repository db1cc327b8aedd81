/*
 * Fills the window of a virtual list with views, reusing them by item key. For each item it looks
 * for a live view, then a cached one, and only then creates one, as a placeholder when rendering
 * is async; placeholders are swapped for real views in a later task. Views that leave are detached
 * into the cache or destroyed. The container and the two maps of the list have to agree, so a
 * change to one usually needs a change to another.
 */
import { equal } from '#util';
import { map, type Observable, of, timer } from 'rxjs';
import type { VirtualItemContext } from './virtual-item-directive';
import type { ViewInfo, VirtualItemView, VirtualScrollState } from './virtual-scroll-state';
import type { VirtualScrollStrategy } from './virtual-scroll-strategy';

/** Keeps the view of an item for as long as it can. All its state belongs to the list. */
export class DefaultVirtualScrollStrategy implements VirtualScrollStrategy {
  renderViewForItems<T>(
    list: VirtualScrollState<T>,
    slice: readonly T[],
    firstIndex: number,
    async: boolean,
  ): Observable<void> {
    const placeholders = slice
      .map((item, place) => this.renderViewForItem(list, item, place, firstIndex + place, async))
      .filter((view) => view.placeholder);
    if (!placeholders.length) return of(undefined);
    // The timer starts on subscription, so without a subscriber the placeholders would stay.
    return timer(0).pipe(map(() => placeholders.forEach((view) => this.finish(list, view))));
  }

  /** Puts a view of the item at `place` of the window; with `async` a new one is a placeholder. */
  renderViewForItem<T>(
    list: VirtualScrollState<T>,
    item: T,
    place: number,
    index: number,
    async: boolean,
  ): ViewInfo<T> {
    const key = list.keyAt(index);
    const container = list.viewContainerRef();
    // Inserting beyond the end is not allowed: place 5 with three views present becomes 3.
    const position = Math.min(place, container.length);
    const live = list.renderedViews.get(key);
    const known = live ?? list.cachedViews.get(key);

    if (!known) {
      const viewRef = this.createViewRefForItem(list, item, index, position, async);
      return this.show(list, {
        key,
        viewRef,
        item,
        itemIndex: index,
        placeholder: async || undefined,
      });
    }

    if (container.get(position) !== known.viewRef) container.insert(known.viewRef, position);
    // A cached view does not count as the same item, because change detection passed it by while
    // it was detached.
    const sameItem = !!live && equal(live.item, item);
    const context = this.createViewContext(list, sameItem ? known.item : item, index);
    // Even, odd and first follow from the index, but last can change alone: after an item is
    // appended to a list of three, index 2 stays and its last turns false.
    if (sameItem && known.itemIndex === index && known.viewRef.context.last === context.last) {
      return known;
    }
    known.item = context.$implicit;
    known.itemIndex = index;
    Object.assign(known.viewRef.context, context);
    // A key left in both maps would let a purge of the cache destroy a view that is live again.
    list.cachedViews.delete(key);
    return this.show(list, known);
  }

  createViewRefForItem<T>(
    list: VirtualScrollState<T>,
    item: T,
    index: number,
    position?: number,
    placeholder = false,
  ): VirtualItemView<T> {
    const template = placeholder ? list.placeholderTemplate() : list.virtualItem().templateRef;
    const context = this.createViewContext(list, item, index);
    return list.viewContainerRef().createEmbeddedView(template, context, position);
  }

  createViewContext<T>(list: VirtualScrollState<T>, item: T, index: number): VirtualItemContext<T> {
    const even = index % 2 === 0;
    const last = index === list.items().length - 1;
    return { $implicit: item, index, even, odd: !even, first: index === 0, last };
  }

  unrenderView<T>(list: VirtualScrollState<T>, view: ViewInfo<T>): void {
    if (this.viewCacheLimit(list) > 0) this.cacheView(list, view);
    else this.destroyView(list, view);
  }

  cacheView<T>(list: VirtualScrollState<T>, view: ViewInfo<T>): void {
    list.renderedViews.delete(view.key);
    list.cachedViews.set(view.key, view);
    const position = list.viewContainerRef().indexOf(view.viewRef);
    if (position >= 0) list.viewContainerRef().detach(position);
  }

  destroyView<T>(list: VirtualScrollState<T>, view: ViewInfo<T>): void {
    list.renderedViews.delete(view.key);
    list.cachedViews.delete(view.key);
    this.destroyViewRef(list, view.viewRef);
  }

  destroyViewRef<T>(list: VirtualScrollState<T>, viewRef: VirtualItemView<T>): void {
    const position = list.viewContainerRef().indexOf(viewRef);
    // Removing destroys a view that is in the container; a detached one has no position there and
    // has to be destroyed directly.
    if (position >= 0) list.viewContainerRef().remove(position);
    else viewRef.destroy();
  }

  purgeViewCache<T>(list: VirtualScrollState<T>): void {
    if (!this.cacheFull(list)) return;
    const views = [...list.cachedViews.values()];
    // The map lists the earliest cached views first; after an upward scroll the latest go first
    // instead.
    if (list.lastScrollOffset.y < 0) views.reverse();

    for (const view of views) {
      const place = view.itemIndex - list.minIndex();
      // With minIndex 40 and 31 rendered items, views for indices 40 to 70 are spared unless
      // already destroyed, so the cache can stay above its limit.
      const wanted = place >= 0 && place < list.renderedItems().length;
      if (!wanted || view.viewRef.destroyed) this.destroyView(list, view);
      if (!this.cacheFull(list)) return;
    }
  }

  viewCacheLimit<T>(list: VirtualScrollState<T>): number {
    const setting = list.viewCache();
    return setting === true ? Infinity : Number(setting);
  }

  cacheFull<T>(list: VirtualScrollState<T>): boolean {
    return list.cachedViews.size > this.viewCacheLimit(list);
  }

  private finish<T>(list: VirtualScrollState<T>, { key, item, itemIndex, viewRef }: ViewInfo<T>) {
    // The position has to be read before the placeholder goes, since afterwards it is no longer in
    // the container.
    const position = list.viewContainerRef().indexOf(viewRef);
    this.destroyViewRef(list, viewRef);
    const real = this.createViewRefForItem(list, item, itemIndex, position);
    this.show(list, { key, item, itemIndex, viewRef: real });
  }

  private show<T>(list: VirtualScrollState<T>, view: ViewInfo<T>): ViewInfo<T> {
    // Recorded first, so that a view whose rendering throws can still be found and destroyed.
    list.renderedViews.set(view.key, view);
    view.viewRef.detectChanges();
    return view;
  }
}
