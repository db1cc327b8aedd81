/*
 * Tracks which items a virtual list shows and the views made for them, while a strategy makes and
 * removes those views. New data goes through takeItems first, since render decides by the keys
 * stored there which views may stay. A render publishes its slice, takes out views that no longer
 * belong and subscribes to the strategy's pass; rendering and idle$ tell others when that has
 * ended.
 */
import { computed, signal, type TrackByFunction, untracked } from '@angular/core';
import { defer, type Observable, of, Subject, Subscription, take } from 'rxjs';
import { ItemKeys } from './item-keys';
import type { ViewInfo, VirtualScrollState } from './virtual-scroll-state';
import type { VirtualScrollStrategy } from './virtual-scroll-strategy';

/** The views of a virtual list, and the render passes that bring them in line with its window. */
export class VirtualViews<T> {
  private readonly slice = signal({ items: [] as readonly T[], minIndex: 0, maxIndex: 0 });
  readonly items = computed(() => this.slice().items);
  readonly minIndex = computed(() => this.slice().minIndex);
  readonly maxIndex = computed(() => this.slice().maxIndex);

  readonly rendered = new Map<unknown, ViewInfo<T>>();
  readonly cached = new Map<unknown, ViewInfo<T>>();
  keys = new ItemKeys<T>([], (index) => index);

  readonly rendering = signal(false);
  private readonly passEnded = new Subject<void>();
  private pass = Subscription.EMPTY;
  /**
   * The signal is read on subscription, and untracked, so an effect that subscribes does not come
   * to depend on it.
   */
  readonly idle$: Observable<void> = defer(() =>
    untracked(this.rendering) ? this.passEnded.pipe(take(1)) : of(undefined),
  );

  constructor(
    private readonly list: VirtualScrollState<T>,
    private readonly strategy: VirtualScrollStrategy,
  ) {}

  /** Reads the list's items anew and drops the cached views of those that are gone. */
  takeItems(trackBy: TrackByFunction<T>): void {
    const items = this.list.items();
    this.keys = new ItemKeys(items, trackBy, this.keys);
    if (!this.cached.size) return;
    const present = this.keys.between(0, items.length);
    // Rendered views of vanished items are left to the next render, which finds their keys missing
    // from wanted.
    this.destroyWhere(this.cached, (view) => !present.has(view.key) || view.viewRef.destroyed);
  }

  render(minIndex: number, maxIndex: number, async: boolean): void {
    const { list, strategy } = this;
    // A window of -1 to -1, as computeWindow gives for an empty list, becomes slice(0, 0); a
    // negative start would count from the end.
    const start = Math.max(0, minIndex);
    const items = list.items().slice(start, maxIndex + 1);
    this.slice.set({ items, minIndex, maxIndex });
    // Read before any view is taken out: a list that showed nothing is filled without async.
    const hadViews = this.rendered.size > 0;

    const wanted = this.keys.between(start, maxIndex + 1);
    for (const view of this.rendered.values()) {
      if (!wanted.has(view.key)) strategy.unrenderView(list, view);
    }
    strategy.purgeViewCache(list);

    const pass = strategy.renderViewForItems(list, items, start, async && hadViews);
    this.rendering.set(true);
    this.pass = pass.pipe(take(1)).subscribe();
    // The clean-up also runs after a failure, which would otherwise freeze the list.
    this.pass.add(() => {
      // Reset before the waiters hear of it, so that one starting a new pass at once does not have
      // its true overwritten.
      this.rendering.set(false);
      this.passEnded.next();
    });
  }

  clear(): void {
    this.slice.update((slice) => ({ ...slice, items: [] }));
    this.keys = new ItemKeys<T>([], (index) => index);
    this.destroyWhere(this.rendered, () => true);
    this.clearCache();
  }

  clearCache(): void {
    this.destroyWhere(this.cached, () => true);
  }

  /** The live views go with the list; the detached ones would stay behind. */
  destroy(): void {
    // Completed first, so the clean-up set off by unsubscribing no longer emits to those waiting
    // on idle$.
    this.passEnded.complete();
    this.pass.unsubscribe();
    this.cached.forEach(({ viewRef }) => viewRef.destroy());
  }

  private destroyWhere(views: Map<unknown, ViewInfo<T>>, test: (view: ViewInfo<T>) => boolean) {
    for (const view of views.values()) {
      if (!test(view)) continue;
      views.delete(view.key);
      this.strategy.destroyViewRef(this.list, view.viewRef);
    }
  }
}
