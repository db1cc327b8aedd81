import { Component, inject, input, output } from '@angular/core';
import { AuthService, StorageService } from '#core';
import { RELOAD_PAGE } from '#platform';
import { SignInExpiredComponent } from '#shell/services';
import { RequestFailedComponent } from '#ui';

/** Says why an overview can't show the user's decks or binders, or else shows its content. */
@Component({
  selector: 'qv-lists-notice',
  imports: [RequestFailedComponent, SignInExpiredComponent],
  template: `
    @if (hasExpired()) {
      <qv-sign-in-expired [things]="things()" />
    } @else if (databaseState() !== 'usual') {
      <qv-request-failed
        [heading]="'The ' + things() + ' on this device could not be read.'"
        text="Nothing is lost. Close other tabs of Quivane, then try again."
        (retry)="reloadPage()"
      />
    } @else if (hasFailed()) {
      <qv-request-failed
        [heading]="'Your ' + things() + ' could not be loaded.'"
        (retry)="retry.emit()"
      />
    } @else {
      <ng-content />
    }
  `,
  styles: ':host { display: block }',
})
export class ListsNoticeComponent {
  readonly things = input.required<'decks' | 'binders'>();
  /** There are none on the device, and they could not be loaded either. */
  readonly hasFailed = input(false);

  readonly retry = output();

  protected readonly hasExpired = inject(AuthService).hasExpired;
  protected readonly databaseState = inject(StorageService).databaseState;
  protected readonly reloadPage = inject(RELOAD_PAGE);
}
