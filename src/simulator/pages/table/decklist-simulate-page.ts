/*
 * Ties the game table to the lifecycle of an Ionic page. Route parameters tell the session what to
 * open, while entering and leaving the view decide when it is active. The side menu hooks live
 * from the end of entering to the next leaving, and the collapse of the primary menu lasts until
 * the route is deactivated. The remaining fields hand state to the template.
 */
import { Component, computed, inject, type OnDestroy } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import type { Subscription } from 'rxjs';
import { getDeckURL } from '#decks/core';
import { type CanComponentDeactivate, PortalContentComponent } from '#navigation';
import { ShortcutsComponent } from '#platform';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { MenuService } from '#shell/menu';
import { EmptyStateComponent } from '#ui';
import { Strings } from '#util';
import { DragObserver } from './grid/drag-observer';
import { addTableIcons } from './screen/add-table-icons';
import { FloatingControlsComponent } from './screen/floating-controls-component';
import { ImagePreloaderComponent } from './screen/image-preloader-component';
import { NoClickFocusDirective } from './screen/no-click-focus-directive';
import { TableBoardComponent } from './screen/table-board-component';
import { TableMenuItemsComponent } from './screen/table-menu-items-component';
import { TableToolbarComponent } from './screen/table-toolbar-component';
import { SideMenuHooks } from './session/side-menu-hooks';
import { TableOpener } from './session/table-opener';
import { TableSession } from './session/table-session';
import { TABLE_PROVIDERS } from './table-providers';
import { TableStatus } from './table-status';
import { initShortcuts } from './turns/table-shortcuts';

/** The game table, for a deck (`id`), a saved table or an invite code (`code`). */
@Component({
  selector: 'qv-decklist-simulate',
  imports: [
    EmptyStateComponent,
    FloatingControlsComponent,
    ImagePreloaderComponent,
    IonButton,
    MasterDetailComponent,
    NoClickFocusDirective,
    PortalContentComponent,
    ShortcutsComponent,
    TableBoardComponent,
    TableMenuItemsComponent,
    TableToolbarComponent,
  ],
  providers: TABLE_PROVIDERS,
  templateUrl: './decklist-simulate-page.html',
  styleUrl: './decklist-simulate-page.css',
})
export class DecklistSimulatePage
  extends MasterDetailPage
  implements CanComponentDeactivate, OnDestroy
{
  private readonly menu = inject(MenuService);
  private readonly menuHooks = inject(SideMenuHooks);
  private readonly status = inject(TableStatus);
  protected readonly nav = inject(NavController);
  protected readonly session = inject(TableSession);
  protected readonly drags = inject(DragObserver);
  protected readonly deck = inject(TableOpener).deck;
  protected readonly shortcuts = initShortcuts();
  /**
   * Set only while the view is shown; undefined means that nothing is followed.
   */
  private hooks?: Subscription;

  protected readonly name = computed(
    () => `Simulator - ${Strings.capitalizeFirst(this.status.activeZone())}`,
  );
  protected readonly defaultBackURL = computed(() =>
    this.deck() ? getDeckURL(this.deck()) : '/simulate',
  );

  constructor() {
    super();
    addTableIcons();
    // Angular may keep this page and change its parameters alone, so the session follows the
    // stream instead of reading them once.
    inject(ActivatedRoute)
      .params.pipe(takeUntilDestroyed())
      .subscribe(({ id, code }) => this.session.follow({ id, code }));
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.menu.enablePrimaryMenuCollapse(true);
    this.session.enter();
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    // Entering again without a leave keeps the existing subscription instead of adding a second.
    this.hooks ??= this.menuHooks.follow();
  }

  override ionViewWillLeave(): void {
    // Leaving in the middle of a drag would otherwise keep scrolling locked, as the lock is
    // normally lifted a moment after the card's release.
    this.drags.unlockScrolling();
    super.ionViewWillLeave();
    this.session.leave();
    this.hooks?.unsubscribe();
    // Cleared so that the `??=` subscribes anew when the view comes back.
    this.hooks = undefined;
  }

  /**
   * Covers a page destroyed before it was left; after a leave there is nothing to unsubscribe.
   */
  ngOnDestroy(): void {
    this.hooks?.unsubscribe();
  }

  /**
   * Never holds the navigation up: the guard's call serves to undo the menu collapse that entering
   * switched on.
   */
  canDeactivate(): boolean {
    this.menu.enablePrimaryMenuCollapse(false);
    return true;
  }
}
