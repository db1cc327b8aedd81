/*
 * Lays out fixed help texts as three bordered boxes, with no inputs and no logic. Gaps, padding
 * and the smaller type are in em, so the tips scale with the font size of the place that shows
 * them. The commander sign stands in for a word in its sentence, which is why it has a label for
 * screen readers.
 */
import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { COMMANDER_ICON } from '../../life-counter-assets';

/** The tips, for the help panel and for the hint on the first seat. */
@Component({
  selector: 'app-life-counter-help',
  imports: [IonIcon],
  template: `
    <div>
      Press <ion-icon role="img" aria-label="the commander sign" [src]="icon" /> to deal commander
      damage.
      <small>Mode will deactivate automatically after 5 seconds.</small>
      <small>Link or unlink from life-total via Settings -> Tools menu.</small>
    </div>
    <div>
      Long press each player to edit details:
      <ul>
        <li>Change background color</li>
        <li>Begin storm count</li>
        <li>Track poison / infect</li>
        <li>Set monarch, and more</li>
      </ul>
    </div>
    <div>
      <small>
        TIP: Once player details are active, tap or long press to increase / edit values,
        respectively.
      </small>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.7em;
      text-align: start;
    }

    div {
      padding: 0.7em;
      border: 1px solid color-mix(in srgb, currentColor 30%, transparent);
      border-radius: var(--q-round-m);
    }

    ion-icon {
      font-size: 1.3em;
      vertical-align: middle;
    }

    small {
      display: block;
      font-size: 0.85em;
    }

    ul {
      margin: 0.3em 0 0;
      padding-inline-start: 1.2em;
    }
  `,
})
export class HelpComponent {
  /**
   * Passed to ion-icon as src, not as a name, so this component needs no addIcons call.
   */
  protected readonly icon = COMMANDER_ICON;
}
