/*
 * Holds the state of the start menu and answers presses on its logo. Streams of `MenuService` are
 * read as signals, two writable signals tell whether the page has attached content at the start or
 * the end, and computed values combine both sources. Control also flows back: attached start
 * content makes the menu service put its primary menu away.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { addIcons } from 'ionicons';
import { chevronForwardOutline } from 'ionicons/icons';
import { LogoComponent, MenuService, NavMenuItemComponent } from '#shell/menu';
import { PortalOutletComponent } from '#navigation';
import { AccessService, AuthService, PlatformService } from '#core';
import { ContentElementDirective, DebouncedClickDirective, FOOTER_ACTIONS } from '#ui';
import { GlobalTools } from './global-tools';

/** What the start menu shows: the logo, the entries, and the page's own controls. */
@Component({
  selector: 'qv-side-menu',
  imports: [
    AsyncPipe,
    ContentElementDirective,
    DebouncedClickDirective,
    IonContent,
    IonRouterLinkWithHref,
    LogoComponent,
    NavMenuItemComponent,
    PortalOutletComponent,
    RouterLink,
  ],
  templateUrl: './side-menu-component.html',
  styleUrl: './side-menu-component.css',
  host: { '[class.condensed]': 'condensed()' },
})
export class SideMenuComponent {
  /** The menu stands beside the page as a rail. */
  readonly condensed = input(false);

  protected readonly menus = inject(MenuService);
  private readonly tools = inject(GlobalTools);
  private readonly access = inject(AccessService);
  private readonly auth = inject(AuthService);
  private readonly platform = inject(PlatformService);
  private readonly actions = inject(FOOTER_ACTIONS);

  /**
   * Without an initial value these signals are `undefined` until their streams emit. An unknown
   * `isCollapsible` therefore counts as false, and `showsPageContent` is true.
   */
  private readonly items = toSignal(this.menus.menuItems$);
  protected readonly hasHeader = toSignal(this.menus.hasHeader$);
  protected readonly isCollapsible = toSignal(this.menus.isPrimaryMenuCollapsible$);
  protected readonly isCollapsed = toSignal(this.menus.isPrimaryMenuCollapsed$);
  protected readonly hasStartContent = signal(false);
  protected readonly hasEndContent = signal(false);

  /**
   * Attached end content is enough by itself; otherwise the menu service decides from the current
   * items.
   */
  protected readonly hasContextMenu = computed(
    () => this.hasEndContent() || this.menus.hasContextualMenu(this.items()),
  );
  /** While the menu can collapse, it shows either its own entries or the page's. */
  protected readonly showsPageContent = computed(() => !this.isCollapsible() || this.isCollapsed());

  constructor() {
    // Registered by name, the icon is drawn from the bundle; for an unknown name `ion-icon` would
    // try to fetch an SVG file.
    addIcons({ chevronForwardOutline });
  }

  /**
   * The two are opposites: attaching content hides the primary menu, and detaching it brings the
   * menu back.
   */
  protected onStartContent(isAttached: boolean): void {
    this.hasStartContent.set(isAttached);
    this.menus.showPrimaryMenu(!isAttached);
  }

  protected onLogoPressed(): void {
    // Asked at the press and not stored, so a change of rights counts from the next press on.
    const isAdmin = this.access.can(this.access.actions.admin.USE_ADMIN_TOOLS);
    if (isAdmin) void this.tools.openAdminTools();
    else this.showVersion();
  }

  /**
   * A missing user id is shown as "N/A", and the platforms become one string, as in "ios,mobile".
   */
  protected showVersion(): void {
    this.actions.showVersionAlert({
      U: this.auth.getUserId() ?? 'N/A',
      P: this.platform.platforms().join(','),
    });
  }
}
