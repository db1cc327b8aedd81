/*
 * Places three navigation entries into the menu's portal, and does so just by being present in a
 * page's template. It takes no input and keeps no state; its host has no box of its own in the
 * layout.
 */
import { Component } from '@angular/core';
import { addIcons } from 'ionicons';
import { libraryOutline, listOutline, trendingUp } from 'ionicons/icons';
import { PortalContentComponent } from '#navigation';
import { NavMenuItemComponent } from '#shell/menu';

/** The entries that the overviews of sets and of precons lend to the side menu. */
@Component({
  selector: 'app-catalogue-menu',
  imports: [NavMenuItemComponent, PortalContentComponent],
  template: `
    <qv-portal-content slot="menu-start" autoAttach greedyAttach>
      <qv-nav-menu-item
        title="Sets"
        icon="library-outline"
        urlDirection="forward"
        url="/cards/sets"
      />
      <qv-nav-menu-item title="Movers" icon="trending-up" [detail]="['cards', 'price-motion']" />
      <qv-nav-menu-item
        title="Precons"
        icon="list-outline"
        urlDirection="forward"
        url="/cards/precons"
      />
    </qv-portal-content>
  `,
  styles: ':host { display: contents }',
})
export class CatalogueMenuComponent {
  /**
   * The template names icons in kebab case; addIcons registers libraryOutline as "library-outline"
   * too.
   */
  constructor() {
    addIcons({ libraryOutline, listOutline, trendingUp });
  }
}
