import { Component } from '@angular/core';

/** The cross of a step's box, in the stroke colour that it inherits. */
@Component({
  selector: 'tour-close-button',
  template: `
    <button type="button" aria-label="Close the tour">
      <svg viewBox="0 0 25 25" width="12" height="12" stroke-width="4" aria-hidden="true">
        <path d="M1 24L24 1M1 1L24 24" />
      </svg>
    </button>
  `,
  styles: `
    button {
      width: var(--q-control-touch);
      height: var(--q-control-touch);
      border-radius: var(--q-round-l);
      outline-offset: -6px;
      background: none;
      cursor: pointer;
    }
    svg {
      display: block;
      margin: auto;
    }
    button:hover svg {
      opacity: 0.5;
    }
  `,
})
export class TourCloseButtonComponent {}
