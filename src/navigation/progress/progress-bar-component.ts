import { Component, inject } from '@angular/core';
import { RequestProgress } from './request-progress';

/** A thin line along the top of the window that creeps on while requests are open. */
@Component({
  selector: 'qv-progress-bar',
  template: '',
  styleUrl: './progress-bar-component.css',
  host: {
    'aria-hidden': 'true',
    '[class.busy]': 'progress.isBusy()',
    '[class.measured]': 'progress.percent() !== null',
    '[style.width.%]': 'progress.percent()',
  },
})
export class ProgressBarComponent {
  protected readonly progress = inject(RequestProgress);
}
