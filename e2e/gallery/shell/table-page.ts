/*
 * Shows a frame in native mode with eighty links and a footer, and swaps the main menu for entries
 * of its own while it is in view. The swap follows Ionic's enter and leave hooks, which must stay
 * a pair. The Menu entry brings the main menu back on request.
 */
import { Component, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { chevronBackOutline, shuffle } from 'ionicons/icons';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { MenuService, NavMenuItemComponent } from '#shell/menu';
import { NamedRouterLinkWithHref, PortalContentComponent } from '#navigation';

/** A page that scrolls natively, and whose own controls take the place of the main menu. */
@Component({
  selector: 'app-table',
  imports: [
    MasterDetailComponent,
    NamedRouterLinkWithHref,
    NavMenuItemComponent,
    PortalContentComponent,
  ],
  template: `
    <qv-portal-content slot="menu-start" autoAttach greedyAttach>
      <qv-nav-menu-item
        title="Menu"
        icon="chevron-back-outline"
        [closeMenu]="false"
        (click)="menus.showPrimaryMenu(true)"
      />
    </qv-portal-content>
    <qv-portal-content slot="menu-end" autoAttach greedyAttach>
      <qv-nav-menu-item title="Shuffle" icon="shuffle" />
    </qv-portal-content>

    <qv-master-detail name="Table" native>
      <div slot="master" style="padding: 12px">
        @for (line of lines; track $index) {
          <p>
            <a [namedRouterLink]="['cards', $index]">Card {{ $index }}</a>
          </p>
        }
      </div>
      <div slot="footer" style="padding: 12px">Turn 1</div>
    </qv-master-detail>
  `,
})
export default class TablePage extends MasterDetailPage {
  protected readonly menus = inject(MenuService);
  protected readonly lines = Array.from({ length: 80 });

  constructor() {
    super();
    // Registered as "chevron-back-outline" and "shuffle", the names that the menu items use.
    addIcons({ chevronBackOutline, shuffle });
  }

  /**
   * Runs on each entry and not just the first, since Ionic can keep a page in its stack and show
   * it again without building it. Overriding replaces the base method, hence the call to super.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.menus.enablePrimaryMenuCollapse(true);
  }

  /**
   * Undoes the collapse here and not on destruction, because a page that stays in the stack is
   * left without being destroyed.
   */
  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.menus.enablePrimaryMenuCollapse(false);
  }
}
