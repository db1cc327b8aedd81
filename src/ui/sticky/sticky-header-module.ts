/*
 * Offers the sticky header as a list for a component's `imports`.
 */
import { StickyHeaderComponent } from './sticky-header-component';

export const StickyHeaderModule = [StickyHeaderComponent] as const;
