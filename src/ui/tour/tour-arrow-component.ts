/*
 * Draws a triangle from the borders of an empty div: the border on the side it points to has no
 * width, the opposite one is coloured and the other two stay transparent.
 */
import { Component, input } from '@angular/core';
import type { BoxSide } from '../geometry';

/** The triangle on a step's box. `position` is the way that it points. */
@Component({
  selector: 'tour-arrow',
  template: `
    <div class="tour-arrow" [class]="'tour-arrow__' + position()" [style.color]="color()"></div>
  `,
  styles: `
    .tour-arrow {
      border: 11px solid transparent;
    }
    .tour-arrow__top {
      border-top: 0;
      border-bottom-color: currentcolor;
    }
    .tour-arrow__bottom {
      border-top-color: currentcolor;
      border-bottom: 0;
    }
    .tour-arrow__left {
      border-right-color: currentcolor;
      border-left: 0;
    }
    .tour-arrow__right {
      border-right: 0;
      border-left-color: currentcolor;
    }
  `,
})
export class TourArrowComponent {
  readonly position = input<BoxSide>('top');
  /**
   * Reaches the border through `currentcolor`; when unset, the inherited text colour is used.
   */
  readonly color = input<string>();
}
