/*
 * Shows the code of the current currency on a small button and opens the preferences page for
 * cards on a tap. The code comes from the price context and is read in the template, so it follows
 * a change made on that page. The label for screen readers names it as a currency, since the bare
 * code says little.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { PriceContext } from '#cards/core';
import { CardsPreferencesLink } from '#shell/services';

/** Names the user's currency in a detail page's header, and leads to the page that changes it. */
@Component({
  selector: 'qv-currency-button',
  imports: [IonButton, IonIcon],
  template: `
    <ion-button
      size="small"
      fill="clear"
      [attr.aria-label]="'Currency: ' + prices.currency()"
      (click)="link.goToCardsPreferences()"
    >
      {{ prices.currency() }}
      <ion-icon slot="end" name="chevron-down" aria-hidden="true" />
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
    }
    ion-button {
      min-height: var(--q-control);
    }
  `,
})
export class CurrencyButtonComponent {
  protected readonly link = inject(CardsPreferencesLink);
  protected readonly prices = inject(PriceContext);

  constructor() {
    // The template finds the icon by its name, so it has to be registered before the button is
    // drawn.
    addIcons({ chevronDown });
  }
}
