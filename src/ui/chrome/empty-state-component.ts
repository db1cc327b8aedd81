import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircleOutline, searchOutline } from 'ionicons/icons';

/**
 * Stands in the place of content that is missing, could not be loaded or has ended. Its children are
 * the buttons that lead on.
 */
@Component({
  selector: 'qv-empty-state',
  imports: [IonIcon],
  template: `
    @if (icon(); as name) {
      <ion-icon aria-hidden="true" [name]="name" />
    }
    <div [attr.role]="role()">
      @if (heading(); as text) {
        <h2>{{ text }}</h2>
      }
      @if (text(); as text) {
        <p>{{ text }}</p>
      }
    </div>
    <div class="buttons"><ng-content /></div>
  `,
  styleUrl: './empty-state-component.css',
  // Only the text has the role, not the buttons; Angular leaves the attribute on the host as well.
  host: { '[attr.role]': 'null' },
})
export class EmptyStateComponent {
  /**
   * "search-outline" for what wasn't found, "alert-circle-outline" for what went wrong; the page
   * registers any other. None below something that did arrive.
   */
  readonly icon = input<string | null>();
  readonly heading = input<string>();
  readonly text = input<string>();
  /** Lets screen readers announce the text when it appears. */
  readonly role = input<'alert' | 'status'>();

  constructor() {
    addIcons({ alertCircleOutline, searchOutline });
  }
}
