import { Component } from '@angular/core';

/** Three bars that pulse in turn, in the colour `--color`. */
@Component({
  selector: 'qv-loading-spinner',
  template: '<div class="lds-qv"><div></div><div></div><div></div></div>',
  styleUrl: './loading-spinner-component.css',
  host: { role: 'progressbar', 'aria-label': 'Loading' },
})
export class LoadingSpinnerComponent {}
