/*
 * Renders three links: to the price movers by a named route, and to the sets and the
 * preconstructed decks by absolute paths. It takes no input and holds no state.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { NamedRouterLinkWithHref } from '#navigation';
import { MOVERS_ROUTE } from './movers';

/** Ways into the catalogue for somebody who has nothing to search for yet. */
@Component({
  selector: 'app-explore',
  imports: [IonIcon, NamedRouterLinkWithHref, RouterLink],
  template: `
    <a [namedRouterLink]="moversRoute">
      <span>Explore the latest price trends in detail, with Movers & Shakers.</span>
      <b>View</b>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </a>
    <a [routerLink]="['/', 'cards', 'sets']">
      <span>View all sets / expansions in Magic's long history.</span>
      <b>View</b>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </a>
    <a [routerLink]="['/', 'cards', 'precons']">
      <span>Explore preconstructed decks and find new ideas.</span>
      <b>View</b>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </a>
  `,
  styleUrl: './explore-component.css',
})
export class ExploreComponent {
  /**
   * A template sees only members of its class, so the imported route needs a field.
   */
  protected readonly moversRoute = MOVERS_ROUTE;

  constructor() {
    // The icon has to be registered before `ion-icon` can find it by name. The key
    // `chevronForward` also serves the template's `chevron-forward`.
    addIcons({ chevronForward });
  }
}
