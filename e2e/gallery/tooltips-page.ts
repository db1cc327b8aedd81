/*
 * Hangs tooltips on a column of buttons: one for each side, then a click-triggered one with a
 * title, one built from a template, a colored one without autosizing, and one in the corner of the
 * window where room is short.
 */
import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TooltipModule } from '#ui';

/**
 * The template tooltip gets its count of 4 from the context bound on the button. The tooltip
 * variable is not part of that context, so the directive has to supply it for the "Got it" button
 * to dismiss it.
 */
@Component({
  imports: [IonButton, TooltipModule],
  template: `
    <main>
      @for (side of sides; track side) {
        <ion-button
          color="secondary"
          tooltip="You own 3, the deck needs 4"
          [tooltipPosition]="side"
        >
          {{ side }}
        </ion-button>
      }
      <ion-button
        color="secondary"
        tooltip="Long press to temporarily activate or deactivate filters."
        tooltipTitle="Advanced Search"
        tooltipEvent="click"
        tooltipInteractive
        [tooltipDuration]="600000"
      >
        Hint
      </ion-button>
      <ion-button
        color="secondary"
        tooltip
        tooltipTitle="Your collection"
        tooltipInteractive
        [tooltipTemplate]="copies"
        [tooltipTemplateContext]="{ count: 4 }"
      >
        Template
      </ion-button>
      <ng-template #copies let-count="count" let-tooltip="tooltip">
        <p>You have {{ count }} copies of <span class="q-name">Starling Pact</span>.</p>
        <ion-button size="small" (click)="tooltip.dismiss()">Got it</ion-button>
      </ng-template>
      <ion-button
        color="secondary"
        tooltip="Gone"
        tooltipColor="danger"
        [tooltipAutosize]="false"
        [tooltipDuration]="600000"
        >Golden</ion-button
      >
      <ion-button class="corner" color="secondary" tooltip="A tooltip that is wider than its room"
        >Corner</ion-button
      >
    </main>
  `,
  styles: `
    main {
      display: grid;
      height: 100vh;
      place-content: center;
      gap: 16px;
    }
    .corner {
      position: absolute;
      top: 8px;
      right: 8px;
    }
  `,
})
export default class TooltipsPage {
  /**
   * The const assertion keeps the four literal types. As a plain string array its items would not
   * fit an input typed as a union of sides.
   */
  protected readonly sides = ['top', 'right', 'bottom', 'left'] as const;
}
