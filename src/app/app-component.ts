/*
 * Sets up the root of the application and connects window events, menus and keyboard shortcuts to
 * the services behind them. The fields come first, then the constructor hands the renderer, root
 * container and root element to DynamicComponentService, and only then does startup begin. After
 * that the handlers react to page activations, menu openings and changes of the split pane. They
 * share `isMenuBuilt`, which several of them set to true and none sets back, so a menu once built
 * stays.
 */
import {
  Component,
  ElementRef,
  inject,
  type OnDestroy,
  Renderer2,
  signal,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { filter, map } from 'rxjs';
import { MenuService, SwipeGestureService } from '#shell/menu';
import {
  DETAIL_OUTLET_PORTAL,
  GLOBAL_MODAL_PORTAL,
  GLOBAL_TOOLS_PORTAL,
  NamedOutletService,
  OverlaysService,
  PageStackDirective,
  PortalsModule,
  ProgressBarComponent,
} from '#navigation';
import { PlatformService } from '#core';
import {
  DynamicComponentService,
  type Shortcut,
  ShortcutsComponent,
  ShortcutsHelpComponent,
  signalOf,
} from '#platform';
import { FocusHelper, LastInput, ScopedTimer } from '#ui';
import { Booleans, DomEvents } from '#util';
import { AppStartup } from './app-startup';
import { GlobalTools } from './global-tools';
import { getInitializationOptions } from './initialization-options';
import { SideMenuComponent } from './side-menu-component';
import { wrapTabKey } from './wrap-tab-key';

const SECONDARY_BUTTON = 2;
/**
 * Used both for the split pane and for the first value of `isMenuBuilt`, so that a window wide
 * enough to show the menu at once also builds it at once.
 */
const SPLIT_PANE_QUERY = '(min-width: 768px)';
const BUILD_MENU_AFTER_MS = 2000;

/** There the browser's menu is how people paste and correct their spelling. */
function isInTextField(event: Event): boolean {
  // The first entry of the path is the innermost element. Inside an open shadow root
  // `event.target` would name only the host at this level, and a field within it would be missed.
  // `:read-write` also covers editable elements that are not inputs.
  const [target] = event.composedPath();
  return target instanceof Element && target.matches('input, textarea, :read-write');
}

/** The frame around every page: the side menus and the five outlets. */
@Component({
  selector: 'app-root',
  imports: [
    IonApp,
    IonMenu,
    IonRouterOutlet,
    IonSplitPane,
    PageStackDirective,
    PortalsModule,
    ProgressBarComponent,
    RouterOutlet,
    ShortcutsComponent,
    ShortcutsHelpComponent,
    SideMenuComponent,
  ],
  templateUrl: './app-component.html',
  styleUrl: './app-component.css',
  host: {
    '(window:popstate)': 'onHistoryMove()',
    '(window:contextmenu)': 'preventTouchMenu($event)',
  },
})
export class AppComponent implements OnDestroy {
  protected readonly startup = inject(AppStartup);
  protected readonly menus = inject(MenuService);
  protected readonly outlets = inject(NamedOutletService);
  protected readonly tools = inject(GlobalTools);
  private readonly overlays = inject(OverlaysService);
  private readonly platform = inject(PlatformService);
  private readonly router = inject(Router);
  private readonly menuTimer = new ScopedTimer();
  /**
   * Can't be read before the view exists, where a required query throws. The shortcut command
   * therefore reads it when a key is pressed, not while the list is made.
   */
  private readonly help = viewChild.required(ShortcutsHelpComponent);

  protected readonly options = getInitializationOptions();
  protected readonly isSplitPaneVisible = signal(false);
  protected readonly splitPaneQuery = SPLIT_PANE_QUERY;
  /** A phone builds its menu when it opens, or once the first page has been drawn. */
  protected readonly isMenuBuilt = signal(matchMedia(SPLIT_PANE_QUERY).matches);
  protected readonly wrapTabKey = wrapTabKey;
  protected readonly portalSlots = {
    detail: DETAIL_OUTLET_PORTAL,
    tools: GLOBAL_TOOLS_PORTAL,
    modal: GLOBAL_MODAL_PORTAL,
  };
  protected readonly swipes = signalOf(inject(SwipeGestureService).swipeGesture$);
  /**
   * Starts from the initialization options, since no navigation has ended yet. Each NavigationEnd
   * then replaces the value with what the root's query parameters say.
   */
  protected readonly isEmbedded = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(() => this.router.routerState.snapshot.root.queryParamMap.get('embedded')),
      map(Booleans.isTrueProperty),
    ),
    { initialValue: this.options.embedded },
  );
  /**
   * Has to stay below `platform`, which `initHelp` reads right away; field initializers run from
   * top to bottom.
   */
  protected readonly shortcuts = this.initHelp();

  constructor() {
    // Menus ask it where the press was that opens them.
    inject(LastInput);
    // These three calls come before `start`, so that whatever startup does finds the service ready
    // to place components.
    const dynamicComponents = inject(DynamicComponentService);
    dynamicComponents.setRenderer(inject(Renderer2));
    dynamicComponents.setRootViewContainerRef(inject(ViewContainerRef));
    dynamicComponents.setRootElement(inject(ElementRef));
    this.startup.start(this.options);
  }

  ngOnDestroy(): void {
    console.warn('App shutting down.');
  }

  protected onPageActivated(): void {
    void this.startup.qvAppReady();
    // On a narrow screen the side menu waits another 2000 ms after a page is activated, which
    // leaves the first drawing undisturbed. Opening the menu sooner builds it without waiting for
    // the timer.
    if (!this.isMenuBuilt()) {
      this.menuTimer.start(BUILD_MENU_AFTER_MS, () => this.isMenuBuilt.set(true));
    }
  }

  protected onStartMenuOpening(): void {
    // Set before the service hears of the opening, so the menu has its content when it slides in.
    this.isMenuBuilt.set(true);
    this.menus._menuWillOpen('start');
  }

  protected onSplitPaneVisible(isVisible: boolean): void {
    // A window that is widened from 700 to 800 pixels crosses the query and needs its menu now.
    // Narrowing it again leaves the menu built.
    if (isVisible) this.isMenuBuilt.set(true);
    this.isSplitPaneVisible.set(isVisible);
    this.menus._splitScreenVisible(isVisible);
  }

  /** The detail sheet follows the URL: closing it here would close the page we arrive at. */
  protected onHistoryMove(): void {
    void this.overlays.closeModals({ except: this.outlets.getModalElement() });
  }

  protected preventBrowserMenu(event: MouseEvent): void {
    if (!isInTextField(event)) DomEvents.stopPropagation(event);
  }

  protected preventTouchMenu(event: MouseEvent): void {
    // A right click reports button 2 and keeps the browser's menu. Other ways to ask for it, such
    // as a long press, lose it outside text fields.
    if (event.button !== SECONDARY_BUTTON && !isInTextField(event)) event.preventDefault();
  }

  private initHelp(): Shortcut[] {
    // `allowInInputs` keeps the shortcuts working while the user types, and `preventDefault` holds
    // back what the browser itself does on these keys.
    const everywhere = { preventDefault: true, allowInInputs: true };
    const tool = { ...everywhere, label: 'Global Search & Tools' };
    const help: Shortcut = {
      ...everywhere,
      key: ['f1', this.platform.is('ios') ? 'cmd + hold' : 'cmd + h'],
      label: 'Help & Tips',
      description: 'Show this help dialog',
      // Both keys share this command, so it tells them apart by the event: F1 toggles the dialog,
      // while the other combination only reveals it. The event spells the key `F1`, unlike the
      // lower-case `f1` of the binding.
      command: ({ key }) => {
        FocusHelper.blur();
        return key === 'F1' ? this.help().toggle() : this.help().reveal();
      },
    };
    const search: Shortcut = {
      ...tool,
      key: 'cmd + shift + f',
      description: 'Show global search overlay',
      command: () => this.tools.open({ focus: true }),
    };
    // Opens the same tools as the search, but names a route so that they start at the life
    // counter.
    const life: Shortcut = {
      ...tool,
      key: 'cmd + shift + g',
      description: 'Display life counter',
      command: () => this.tools.open({ focus: true, route: ['tools', 'life'] }),
    };
    return [help, search, life];
  }
}
