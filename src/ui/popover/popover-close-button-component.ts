/*
 * Draws a cross as a button, named by its aria-label because the icon is hidden from screen
 * readers. It has no output of its own; a click bubbles up to the host element, where a parent can
 * listen. The negative margin lets the touch area reach beyond the room that it takes up.
 */
import { Component } from '@angular/core';

@Component({
  selector: 'qv-popover-close-button',
  template: `
    <button type="button" aria-label="Close">
      <svg viewBox="0 0 12 12" aria-hidden="true"><path d="M1 1l10 10M11 1L1 11" /></svg>
    </button>
  `,
  styles: `
    button {
      display: grid;
      width: var(--q-control-touch);
      height: var(--q-control-touch);
      margin: -12px;
      padding: 0;
      place-items: center;
      border-radius: var(--q-round-m);
      outline-offset: -8px;
      background: none;
      color: inherit;
      cursor: pointer;
    }
    button:hover {
      opacity: 0.5;
    }
    svg {
      width: 11px;
      stroke: currentcolor;
      stroke-linecap: round;
      stroke-width: 1.6;
    }
  `,
})
export class PopoverCloseButtonComponent {}
