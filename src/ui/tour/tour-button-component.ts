/*
 * Wraps a native button around the projected label, paints it with two optional colours and
 * reports clicks through an output.
 */
import { Component, input, output } from '@angular/core';

/** A button of a step's box. Without a background colour it is a quiet one. */
@Component({
  selector: 'tour-button',
  template: `
    <button
      type="button"
      class="tour-button"
      [style.color]="color()"
      [style.background-color]="backgroundColor()"
      (click)="clicked.emit()"
    >
      <ng-content />
    </button>
  `,
  styles: `
    .tour-button {
      min-width: 60px;
      height: var(--q-control);
      padding: 0 var(--q-3);
      border-radius: var(--q-round-m);
      background-color: var(--q-line);
      font: inherit;
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
      text-transform: capitalize;
      cursor: pointer;
      transition: opacity var(--q-fast);
    }
    @media (hover: hover) {
      .tour-button:hover {
        opacity: 0.9;
      }
    }
    @media (pointer: coarse) {
      .tour-button {
        height: var(--q-control-touch);
      }
    }
  `,
})
export class TourButtonComponent {
  readonly color = input<string>();
  /**
   * An inline style, so it wins over the stylesheet's `--q-line`, which shows while this is unset.
   */
  readonly backgroundColor = input<string>();
  /**
   * Carries no value. The native click bubbles through the host as well, so a parent that listens
   * to both acts twice.
   */
  readonly clicked = output();
}
