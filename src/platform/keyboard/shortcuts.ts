import { booleanAttribute, Component, DestroyRef, ElementRef, inject, input } from '@angular/core';
import type { Shortcut } from './shortcut';
import { ShortcutService } from './shortcut-service';

/** Binds keys for as long as the page that holds this element is the one in view. */
@Component({ selector: 'qv-shortcuts', template: '', host: { hidden: '' } })
export class ShortcutsComponent {
  readonly shortcuts = input<readonly Shortcut[]>([]);
  /** Holds on every page and under every overlay, after the keys of the pages. */
  readonly global = input(false, { transform: booleanAttribute });

  constructor() {
    const { nativeElement } = inject<ElementRef<Element>>(ElementRef);
    const remove = inject(ShortcutService).register({
      element: () => (this.global() ? undefined : nativeElement),
      shortcuts: this.shortcuts,
    });
    inject(DestroyRef).onDestroy(remove);
  }
}
