/*
 * Stands in for several top-level pages at once, which differ by the title in their route data.
 * The page puts its own entries into the start and the end of the menu through portals, and shows
 * forty links in the master area of the frame. Those links and the Movers button open details in a
 * named outlet, while Deck 1 is an ordinary route change. The grid takes its sizes from CSS
 * variables, so the tiles follow the column width set elsewhere.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { libraryOutline, options } from 'ionicons/icons';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import { NavMenuItemComponent } from '#shell/menu';
import {
  NamedRouterLink,
  NamedRouterLinkActive,
  NamedRouterLinkWithHref,
  PortalContentComponent,
} from '#navigation';

/**
 * One count for all the routes that use this component. Since the cards, collection and decks
 * routes look alike, data-instance tells whether going back found the old page or built another.
 */
let built = 0;

/** A top-level page, as the cards page is one. */
@Component({
  selector: 'app-list',
  imports: [
    IonButton,
    IonIcon,
    IonSearchbar,
    IonTitle,
    IonToolbar,
    MasterDetailComponent,
    NamedRouterLink,
    NamedRouterLinkActive,
    NamedRouterLinkWithHref,
    NavHeaderComponent,
    NavMenuItemComponent,
    PortalContentComponent,
    RouterLink,
    ToolButtonsComponent,
  ],
  template: `
    <qv-portal-content slot="menu-start" autoAttach greedyAttach>
      <qv-nav-menu-item title="Sets" icon="library-outline" url="/decks/sets?s=date" />
    </qv-portal-content>
    <qv-portal-content slot="menu-end" autoAttach greedyAttach>
      <qv-nav-menu-item title="Options" icon="options" [detail]="['cards', 'options']" />
    </qv-portal-content>

    <qv-master-detail #frame name="Quivane" mobileTabs [globalFooter]="false">
      <qv-nav-header slot="header">
        <ion-icon slot="start" name="trending-up" aria-hidden="true" />
        <ion-title>{{ title }}</ion-title>
        @if (!frame.isMobile()) {
          <qv-tool-buttons slot="end" />
        }
      </qv-nav-header>
      <ion-searchbar slot="search" placeholder="Find cards" />
      <ion-toolbar slot="segments">
        <ion-button fill="clear" routerLink="/decks/1">Deck 1</ion-button>
        <ion-button fill="clear" [namedRouterLink]="['cards', 'movers']">Movers</ion-button>
      </ion-toolbar>
      <div slot="master" class="grid">
        @for (number of numbers; track number) {
          <a namedRouterLinkActive="active" [namedRouterLink]="['cards', number]">
            Card {{ number }}
          </a>
        }
      </div>
    </qv-master-detail>
  `,
  styles: `
    .grid {
      display: flex;
      flex-wrap: wrap;
      gap: var(--column-spacing);
      padding: var(--column-spacing) 0 0 var(--column-spacing);
    }
    a {
      display: grid;
      place-items: center;
      width: calc(var(--column-width) - 1px);
      height: var(--column-card-height);
      border-radius: var(--q-round-card);
      background: var(--q-raised);
      text-decoration: none;
    }
    a.active {
      box-shadow: var(--q-glow);
    }
  `,
  host: { '[attr.data-instance]': 'instance' },
})
export default class ListPage extends MasterDetailPage {
  protected readonly instance = ++built;
  /**
   * A snapshot is enough because the title is fixed in the route's definition. The annotation
   * gives a type to a value that the router hands over as any, and nothing checks it at run time:
   * a route without a title shows an empty heading.
   */
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'];
  /**
   * Counts from 1 to 40. The number is the tracking key, the label and the last part of the link,
   * so 7 shows "Card 7" and leads to ['cards', 7].
   */
  protected readonly numbers = Array.from({ length: 40 }, (_, index) => index + 1);

  constructor() {
    super();
    // Ionicons registers these under their kebab-case names, so libraryOutline becomes the
    // "library-outline" that the menu item asks for. Without this the two menu entries depend on
    // some other code having registered their icons.
    addIcons({ libraryOutline, options });
  }
}
