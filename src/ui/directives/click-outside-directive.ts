import { booleanAttribute, Directive, effect, inject, input, output } from '@angular/core';
import { merge } from 'rxjs';
import { DomEvents } from '#util';
import { DocumentEvents, hostElement } from '../events';

/** Reports clicks and touches anywhere but on its element. */
@Directive({ selector: '[clickOutside]' })
export class ClickOutsideDirective {
  /** React when the press begins, not when it ends. */
  readonly clickOutsideEager = input(false, { transform: booleanAttribute });
  readonly clickOutsideEnabled = input(true, { transform: booleanAttribute });
  /** Presses inside an action sheet count as outside too. */
  readonly clickOverlayEnabled = input(false, { transform: booleanAttribute });
  readonly clickOutsideBubble = input(false, { transform: booleanAttribute });

  readonly clickOutside = output<MouseEvent | TouchEvent>();

  private readonly host = hostElement();

  constructor() {
    const events = inject(DocumentEvents);
    effect((onCleanup) => {
      if (!this.clickOutsideEnabled()) return;
      const presses = this.clickOutsideEager()
        ? merge(events.on('mousedown'), events.on('touchstart'))
        : merge(events.on('click'), events.on('touchend'));
      const subscription = presses.subscribe((event) => this.onPress(event));
      onCleanup(() => subscription.unsubscribe());
    });
  }

  private onPress(event: MouseEvent | TouchEvent): void {
    // The path still knows where a target stood that its own click has removed.
    const path = event.composedPath();
    const inSheet = path.some((node) => (node as Element).localName === 'ion-action-sheet');
    if (path.includes(this.host) || (inSheet && !this.clickOverlayEnabled())) return;
    if (!this.clickOutsideBubble()) DomEvents.stopPropagation(event);
    this.clickOutside.emit(event);
  }
}
