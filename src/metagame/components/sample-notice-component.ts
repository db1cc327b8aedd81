import { Component } from '@angular/core';

/** Stands wherever records with the mark `sample` are shown, so that they never pass for real. */
@Component({
  selector: 'qv-sample-notice',
  template: 'Sample data: these results are made up.',
  styles: `
    :host {
      display: block;
      margin: var(--q-2) var(--q-3);
      padding: 6px var(--q-3);
      border-radius: var(--q-round-m);
      background: var(--q-warn-wash);
      color: var(--q-text);
      font-size: var(--q-type-body);
    }
  `,
  host: { role: 'note' },
})
export class SampleNoticeComponent {}
