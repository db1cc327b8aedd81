/*
 * Gathers the entries of registered providers into one merged list, gives it out as streams per
 * slot, and relays the opening and closing of the menus. Each provider that comes or goes causes a
 * new merge; the service is itself a provider, so its own entries take the same path. Opening a
 * menu through it remembers the focus until a menu has closed. A movement runs from a will-call to
 * its did-call, and the content scroll is disabled in between.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import {
  BehaviorSubject,
  combineLatest,
  map,
  type MonoTypeOperatorFunction,
  of,
  Subject,
  switchMap,
  type Unsubscribable,
} from 'rxjs';
import { rememberFocus } from '#platform';
import { ContentElementDirective, OverlayFactory } from '#ui';
import { shareDistinct } from '#util';
import { mainMenuItems } from './main-menu-items';
import type { MenuItem, MenuProvider, MenuSlot, QuitHandler } from './menu-item';
import { areSameMenuItems, mergeMenuItems } from './merge-menu-items';

export type MenuSide = 'start' | 'end';

const TAB_COUNT = 6;

/**
 * An entry counts once, by identity. A second registration gets an unsubscribe that does nothing,
 * so it can't remove the first one's. The list is replaced rather than mutated, which makes each
 * change a new emission.
 */
function register<T>(list: BehaviorSubject<readonly T[]>, entry?: T | null): Unsubscribable {
  if (!entry || list.value.includes(entry)) return { unsubscribe: () => undefined };
  list.next([...list.value, entry]);
  return { unsubscribe: () => list.next(list.value.filter((other) => other !== entry)) };
}

/**
 * Holds changes back until the current drawing is done. Many providers register while a page is
 * being drawn, and what the `async` pipe gets then stays undrawn until something else changes.
 */
function afterDrawing<T>(): MonoTypeOperatorFunction<T> {
  // A subscriber's first value passes at once, so there is something to draw; later ones wait for
  // a microtask, and switchMap drops one that a newer value overtakes.
  return switchMap((value, index) => (index ? Promise.resolve(value) : of(value)));
}

/** Owns what the side menus list, and knows whether they are open. */
@Service()
export class MenuService implements MenuProvider {
  private readonly controller = inject(MenuController);
  private readonly document = inject(DOCUMENT);
  private readonly overlays = inject(OverlayFactory);

  private readonly providers = new BehaviorSubject<readonly MenuProvider[]>([]);
  private readonly quitHandlers = new BehaviorSubject<readonly QuitHandler[]>([]);
  private readonly items = new BehaviorSubject<readonly MenuItem[]>([]);
  private readonly collapseEnabled = new BehaviorSubject(false);
  private readonly collapseRequested = new BehaviorSubject(false);
  private readonly moving = new BehaviorSubject(false);
  private readonly willOpen = new Subject<MenuSide>();
  private readonly didOpen = new Subject<MenuSide>();
  private readonly willClose = new Subject<MenuSide>();
  private readonly didClose = new Subject<MenuSide>();
  private splitScreenVisible = false;
  private restoreFocus?: () => void;

  /**
   * Runs as a field initializer, where inject still works, and must stand below quitHandlers,
   * which it reads at once.
   */
  private readonly ownItems: readonly MenuItem[] = mainMenuItems({
    action: () => this.quit(),
    when: this.quitHandlers.pipe(map((handlers) => handlers.length > 0)),
  });

  readonly menuItems$ = this.items.asObservable();
  readonly menuItemsHeader$ = this.itemsOf('header');
  readonly menuItemsStart$ = this.itemsOf('start');
  readonly menuItemsPrimary$ = this.itemsOf('start', 'primary');
  readonly menuItemsContextual$ = this.itemsOf('contextual');
  readonly menuItemsEnd$ = this.itemsOf('end');
  readonly menuItemsFooter$ = this.itemsOf('footer');
  readonly menuItemsTabs$ = this.menuItemsPrimary$.pipe(map((items) => items.slice(0, TAB_COUNT)));
  readonly hasHeader$ = this.hasSlot$('header');
  readonly hasFooter$ = this.hasSlot$('footer');

  readonly willOpen$ = this.willOpen.asObservable();
  readonly didOpen$ = this.didOpen.asObservable();
  readonly willClose$ = this.willClose.asObservable();
  readonly didClose$ = this.didClose.asObservable();
  readonly isOpeningOrClosing$ = this.moving.pipe(shareDistinct());

  readonly isPrimaryMenuCollapsible$ = this.collapseEnabled.pipe(shareDistinct());
  /**
   * A request to collapse is kept while collapsing is disabled: enabled false with requested true
   * gives false, and turns true as soon as enabled does.
   */
  readonly isPrimaryMenuCollapsed$ = combineLatest([
    this.collapseEnabled,
    this.collapseRequested,
  ]).pipe(
    map(([enabled, requested]) => enabled && requested),
    shareDistinct(),
  );

  constructor() {
    this.providers
      .pipe(map(mergeMenuItems), shareDistinct(areSameMenuItems))
      .subscribe((items) => this.items.next(items));
    this.registerMenuProvider(this);
  }

  /**
   * Lower comes first, so the application's own entries precede those of providers that count as
   * 0.
   */
  getMenuPriority(): number {
    return Number.MIN_SAFE_INTEGER;
  }

  getMenuItems(): readonly MenuItem[] {
    return this.ownItems;
  }

  registerMenuProvider(provider?: MenuProvider | null): Unsubscribable {
    return register(this.providers, provider);
  }

  registerQuitHandler(handler?: QuitHandler | null): Unsubscribable {
    return register(this.quitHandlers, handler);
  }

  hasContextualMenu(items?: readonly MenuItem[] | null): boolean {
    return !!items?.some(({ slot }) => slot === 'contextual');
  }

  /**
   * An entry without a slot counts as primary here, as it does in itemsOf.
   */
  hasSlot(slot: MenuSlot): boolean {
    return this.items.value.some((item) => (item.slot ?? 'primary') === slot);
  }

  showPrimaryMenu(shown: boolean): void {
    this.collapseRequested.next(!shown);
  }

  /** Lets a page's own controls take the place of the main entries. */
  enablePrimaryMenuCollapse(enabled: boolean): void {
    this.collapseEnabled.next(enabled);
  }

  async isSplitScreenVisible(): Promise<boolean> {
    // The last state given to _splitScreenVisible, false until then. DisableMenusGuard asks for it
    // when mobileOnly is set.
    return this.splitScreenVisible;
  }

  /** For whatever opens a menu: Ionic takes the focus from the page, and doesn't give it back. */
  rememberOpener(): void {
    // Only the first call since the last close counts, since by a second one the focus may already
    // be in the menu.
    this.restoreFocus ??= rememberFocus(this.document);
  }

  open(menuId?: string): Promise<boolean> {
    this.rememberOpener();
    return this.controller.open(menuId);
  }

  /** Leaves a closed menu alone: even then Ionic would take the focus from the page. */
  async close(menuId?: string): Promise<boolean> {
    return (await this.isOpen(menuId)) && this.controller.close(menuId);
  }

  isOpen(menuId?: string): Promise<boolean> {
    return this.controller.isOpen(menuId);
  }

  enable(enabled: boolean, menuId?: string): Promise<HTMLIonMenuElement | undefined> {
    return this.controller.enable(enabled, menuId);
  }

  swipeGesture(enabled: boolean, menuId?: string): Promise<HTMLIonMenuElement | undefined> {
    return this.controller.swipeGesture(enabled, menuId);
  }

  async quit(): Promise<void> {
    // The promise of quit settles once the alert is shown, not when the user has answered.
    const alert = await this.overlays.alert({
      header: 'Quit Quivane?',
      message: 'Your decks, collection, inventory, and events will no longer sync to Quivane.',
      buttons: [
        { text: 'Cancel', role: 'cancel', cssClass: 'secondary' },
        {
          text: "Yes, I'm sure.",
          // Ionic keeps an alert open if a handler returns false; forEach gives undefined, so this
          // one closes without waiting for what the quit handlers return.
          handler: () => this.quitHandlers.value.forEach((handler) => handler.quit()),
        },
      ],
    });
    await alert.present();
  }

  /**
   * Needs a did-call after it, since only those set isOpeningOrClosing$ back to false and enable
   * the content scroll again.
   */
  _menuWillOpen(side: MenuSide): void {
    this.setMoving(true);
    this.willOpen.next(side);
  }

  _menuDidOpen(side: MenuSide): void {
    this.setMoving(false);
    this.didOpen.next(side);
  }

  _menuWillClose(side: MenuSide): void {
    this.willClose.next(side);
    this.setMoving(true);
  }

  _menuDidClose(side: MenuSide): void {
    this.setMoving(false);
    // Focus on the body means that nothing else has taken it, so the opener gets it back; an
    // element focused in the meantime keeps it.
    if (this.document.activeElement === this.document.body) this.restoreFocus?.();
    // Forgotten in either case, or the next rememberOpener would keep this old element.
    this.restoreFocus = undefined;
    this.didClose.next(side);
  }

  _splitScreenVisible(visible: boolean): void {
    this.splitScreenVisible = visible;
  }

  /** The finger that drags a menu must not also scroll or tap the page. */
  private setMoving(moving: boolean): void {
    if (moving) ContentElementDirective.disableContentScroll();
    else ContentElementDirective.enableContentScroll();
    this.moving.next(moving);
  }

  /**
   * Lists are compared after the filter, so a change in one slot doesn't make the streams of the
   * others emit.
   */
  private itemsOf(...slots: MenuSlot[]) {
    return this.items.pipe(
      map((items) => items.filter(({ slot = 'primary' }) => slots.includes(slot))),
      shareDistinct<MenuItem[]>(areSameMenuItems),
      afterDrawing(),
    );
  }

  private hasSlot$(slot: MenuSlot) {
    return this.items.pipe(
      map(() => this.hasSlot(slot)),
      shareDistinct(),
      afterDrawing(),
    );
  }
}
