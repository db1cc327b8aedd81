import { type AfterContentInit, DestroyRef, Directive, inject, signal } from '@angular/core';
import { hostElement } from '#ui';

/** Wraps the children that a page gave for one slot, and knows whether there are any. */
@Directive({ selector: '[qvSlotHolder]', exportAs: 'qvSlotHolder' })
export class SlotHolderDirective implements AfterContentInit {
  private readonly element = hostElement();

  readonly isFilled = signal(false);

  constructor() {
    const observer = new MutationObserver(() => this.look());
    observer.observe(this.element, { childList: true });
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  ngAfterContentInit(): void {
    this.look();
  }

  private look(): void {
    this.isFilled.set(this.element.childElementCount > 0);
  }
}
