import { Directive, inject, input, TemplateRef } from '@angular/core';

export interface VirtualItemContext<T> {
  $implicit: T;
  /** The item's position in the whole list. */
  index: number;
  even: boolean;
  odd: boolean;
  first: boolean;
  last: boolean;
}

/** Marks the template of a virtual list's items: `*qvVirtualItem="let card of cards()"`. */
@Directive({ selector: '[qvVirtualItem]' })
export class VirtualItemDirective<T> {
  readonly templateRef = inject<TemplateRef<VirtualItemContext<T>>>(TemplateRef);

  /** Only tells the compiler the type of the items; the list has its own `items`. */
  readonly qvVirtualItemOf = input<readonly T[] | null>();

  static ngTemplateContextGuard<T>(
    _directive: VirtualItemDirective<T>,
    _context: unknown,
  ): _context is VirtualItemContext<T> {
    return true;
  }
}
