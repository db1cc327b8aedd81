import { Directive, inject, TemplateRef } from '@angular/core';
import type { VirtualItemContext } from './virtual-item-directive';

/** Marks what a virtual list with `asyncRendering` shows until an item's view has been built. */
@Directive({ selector: '[qvVirtualPlaceholder]' })
export class VirtualPlaceholderDirective<T> {
  readonly templateRef = inject<TemplateRef<VirtualItemContext<T>>>(TemplateRef);
}
