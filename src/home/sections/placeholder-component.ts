/*
 * Chooses one of three views from two flags: the failure with its retry button, the note that
 * there is nothing, or the loading bars. It holds no state and loads nothing, so the section
 * around it has to set the flags and act on the retry.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { RequestFailedComponent } from '#ui';
import { SkeletonComponent } from './skeleton-component';

/** Fills the place of a section's content while that loads, when it failed or when there is none. */
@Component({
  selector: 'app-placeholder',
  imports: [RequestFailedComponent, SkeletonComponent],
  template: `
    @if (failed()) {
      <qv-request-failed compact (retry)="retry.emit()" />
    } @else if (empty()) {
      <p>Nothing to show yet.</p>
    } @else {
      <app-skeleton />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      align-items: center;
      border-radius: var(--q-round-l);
      background: var(--q-panel);
    }
    p {
      color: var(--q-text-2);
      font-size: var(--q-type-control);
      text-align: center;
    }
    /* Several sections fail together, and the accent is for one action in view. */
    qv-request-failed {
      --ion-color-primary: var(--q-lifted);
      --ion-color-primary-shade: var(--q-high);
      --ion-color-primary-tint: var(--q-high);
      --ion-color-primary-contrast: var(--q-text);
    }
  `,
})
export class PlaceholderComponent {
  /**
   * Checked before `empty`, so a section may set both after a failure, as the latest articles do.
   */
  readonly failed = input(false, { transform: booleanAttribute });
  /**
   * Has to stay false during loading, since the bars show only while both flags are false.
   */
  readonly empty = input(false, { transform: booleanAttribute });
  readonly retry = output();
}
