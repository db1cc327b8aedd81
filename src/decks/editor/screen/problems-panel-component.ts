/*
 * Lists the deck-wide problems that DeckValidation holds and lets a tap fold or unfold them.
 * Whether the panel is open is the service's state, not this component's, so other parts of the
 * page can open it as well.
 */
import { Component, inject, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, close } from 'ionicons/icons';
import { CardSymbolComponent } from '#cards/components';
import { DeckValidation } from '../page/deck-validation';

/** The violations of the deck as a whole, at the bottom edge. It folds away into a tab. */
@Component({
  selector: 'qv-problems-panel',
  imports: [CardSymbolComponent, IonIcon],
  template: `
    @let isOpen = validation.isPanelOpen();
    <!-- eslint-disable-next-line @angular-eslint/template/click-events-have-key-events, @angular-eslint/template/interactive-supports-focus -- The button's clicks bubble up to it. -->
    <div class="panel" [class.collapsed]="!isOpen" (click)="toggle()">
      <ul aria-live="polite" [attr.aria-hidden]="!isOpen || null">
        @for (problem of validation.problems(); track $index) {
          <li><qv-card-symbol wrap [interpolate]="problem.message" /></li>
        }
      </ul>
      <button type="button" aria-label="Problems" [attr.aria-expanded]="isOpen">
        <ion-icon aria-hidden="true" [name]="isOpen ? 'close' : 'alert-circle'" />
      </button>
    </div>
  `,
  styleUrl: './problems-panel-component.css',
})
export class ProblemsPanelComponent {
  readonly tapped = output();

  protected readonly validation = inject(DeckValidation);

  constructor() {
    addIcons({ alertCircle, close });
    // Put off until the running synchronous work is done, so the violations don't flash in the
    // middle of this component's construction.
    queueMicrotask(() => this.validation.flashViolations());
  }

  /**
   * The panel listens, not the button, whose clicks bubble up to it. A second listener on the
   * button would run this twice for one tap. Listeners of `tapped` run before the service reacts.
   */
  protected toggle(): void {
    this.tapped.emit();
    this.validation.handleProblemsTapped();
  }
}
