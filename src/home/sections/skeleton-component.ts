import { Component } from '@angular/core';

/** Four bars in the place of a section that is still loading. */
@Component({
  selector: 'app-skeleton',
  template: `
    @for (width of [60, 88, 60, 70]; track $index) {
      <div class="q-skeleton" [style.width.%]="width"></div>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-content: center;
      gap: var(--q-3);
      padding: var(--q-6);
    }
    div {
      height: 14px;
    }
  `,
  host: { role: 'img', 'aria-label': 'Loading' },
})
export class SkeletonComponent {}
