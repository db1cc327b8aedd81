/*
 * Bundles the parts of a virtual list into one constant for import, and lets a caller swap the
 * strategy behind its token.
 */
import type { Provider, Type } from '@angular/core';
import { VirtualItemDirective } from './virtual-item-directive';
import { VirtualPlaceholderDirective } from './virtual-placeholder-directive';
import { LI_VIRTUAL_SCROLL_STRATEGY, type VirtualScrollStrategy } from './virtual-scroll-strategy';
import { VirtualScrollComponent } from './virtual-scroll-component';

export const VirtualScrollModule = [
  VirtualScrollComponent,
  VirtualItemDirective,
  VirtualPlaceholderDirective,
] as const;

/** Providers that give the virtual lists below them another render strategy. */
export function withVirtualScrollOptions({
  scrollStrategy,
}: {
  scrollStrategy?: Type<VirtualScrollStrategy>;
}): Provider[] {
  // Without a strategy nothing is provided, so injection falls back to an outer provider or the
  // token's own factory.
  return scrollStrategy ? [{ provide: LI_VIRTUAL_SCROLL_STRATEGY, useClass: scrollStrategy }] : [];
}
