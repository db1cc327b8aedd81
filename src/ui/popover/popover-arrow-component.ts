/*
 * Draws a triangle out of borders on an element without content: one solid border between two
 * transparent ones. The position input becomes the host's class, which picks the solid border; for
 * "top" that is the bottom one, so the tip points up. Scaling starts from the solid edge, which
 * therefore stays at the box while the tip shrinks towards it.
 */
import { Component, input } from '@angular/core';
import type { BoxSide } from '../geometry';

/** A triangle that points away from the side of the box on which it sits. */
@Component({
  selector: 'qv-popover-arrow',
  template: '',
  host: { '[class]': 'position()', '[style.--arrow-color]': 'color()' },
  styles: `
    :host {
      --solid: 11px solid var(--arrow-color, var(--popover-border-color));
      --clear: 11px solid transparent;
      position: absolute;
      /* Drawn smaller towards the box, in proportion to a line of text. */
      scale: 0.64;
    }
    :host(.top),
    :host(.bottom) {
      border-right: var(--clear);
      border-left: var(--clear);
    }
    :host(.left),
    :host(.right) {
      border-top: var(--clear);
      border-bottom: var(--clear);
    }
    :host(.top) {
      border-bottom: var(--solid);
      transform-origin: bottom;
    }
    :host(.bottom) {
      margin-top: -1px;
      border-top: var(--solid);
      transform-origin: top;
    }
    :host(.left) {
      border-right: var(--solid);
      transform-origin: right;
    }
    :host(.right) {
      margin-left: -1px;
      border-left: var(--solid);
      transform-origin: left;
    }
  `,
})
export class PopoverArrowComponent {
  readonly position = input<BoxSide>('top');
  /**
   * Left unset, no --arrow-color is written on the host, and the triangle falls back to
   * --popover-border-color.
   */
  readonly color = input<string>();
}
