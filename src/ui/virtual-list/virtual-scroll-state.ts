import {
  type EmbeddedViewRef,
  InjectionToken,
  type Signal,
  type TemplateRef,
  type ViewContainerRef,
} from '@angular/core';
import type { VirtualItemContext, VirtualItemDirective } from './virtual-item-directive';

export type VirtualItemView<T> = EmbeddedViewRef<VirtualItemContext<T>>;

export interface ViewInfo<T> {
  /** The key under which the state is stored. */
  readonly key: unknown;
  readonly viewRef: VirtualItemView<T>;
  readonly placeholder?: true;
  itemIndex: number;
  item: T;
}

/** What a virtual list shows of itself to its strategy and to the elements inside it. */
export interface VirtualScrollState<T> {
  readonly items: Signal<readonly T[]>;
  readonly renderedItems: Signal<readonly T[]>;
  readonly minIndex: Signal<number>;
  readonly maxIndex: Signal<number>;
  readonly renderingViews: Signal<boolean>;
  readonly viewCache: Signal<boolean | number>;
  /** The last step of scrolling; positive downwards and to the right. */
  readonly lastScrollOffset: Readonly<{ x: number; y: number }>;

  readonly viewContainerRef: Signal<ViewContainerRef>;
  readonly virtualItem: Signal<VirtualItemDirective<T>>;
  readonly placeholderTemplate: Signal<TemplateRef<VirtualItemContext<T>>>;

  /** The views in the window and those kept for later, by key, oldest first. */
  readonly renderedViews: Map<unknown, ViewInfo<T>>;
  readonly cachedViews: Map<unknown, ViewInfo<T>>;
  /** The key of the item at a position of `items`; no two positions have the same. */
  keyAt(index: number): unknown;
}

export const LI_VIRTUAL_SCROLL_STATE = new InjectionToken<VirtualScrollState<unknown>>(
  'LI_VIRTUAL_SCROLL_STATE',
);
