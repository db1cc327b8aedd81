/*
 * Checks the menu service, the entry component and the guard that disables menus by what they
 * show, publish and call. Each test begins with setUp, which has to configure TestBed before
 * anything is injected, and which hands back the service with fakes for overlays and Ionic's menu
 * controller. Tests of the service mostly read its lists as strings of ids, while tests of an
 * entry draw it alone and look at its element after a step.
 */
import { AsyncPipe } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { type AfterViewInit, Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { provideTestCore, signIn } from '#core/testing';
import { FakeOverlays } from '#ui/testing';
import { DisableMenusGuard } from './disable-menus-guard';
import { ACCOUNT_ENTRANCE } from './main-menu-items';
import type { MenuItem } from './menu-item';
import { MenuService } from './menu-service';
import { NavMenuItemComponent } from './nav-menu-item-component';

@Component({ template: '' })
class Page {}

@Component({
  selector: 'test-menu',
  imports: [AsyncPipe],
  template: '@for (item of menus.menuItemsEnd$ | async; track item) {{{ item.id }} }',
})
class Menu {
  protected readonly menus = inject(MenuService);
}

/**
 * Registers its entry in ngAfterViewInit, when Angular has already drawn the child test-menu with
 * the list as it was, so the list changes within the same pass.
 */
@Component({ imports: [Menu], template: '<test-menu />' })
class LateProvider implements AfterViewInit {
  private readonly menus = inject(MenuService);

  ngAfterViewInit(): void {
    this.menus.registerMenuProvider({ getMenuItems: () => [{ id: 'late', slot: 'end' }] });
  }
}

function setUp() {
  const overlays = new FakeOverlays();
  const controller = { enable: vi.fn(), close: vi.fn(), isOpen: vi.fn(async () => true) };
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideLocationMocks(),
      provideRouter([
        ...['cards', 'account'].map((path) => ({ path, component: Page })),
        { path: 'options', outlet: 'detail', component: Page },
      ]),
      overlays.provider,
      { provide: MenuController, useValue: controller },
      { provide: ACCOUNT_ENTRANCE, useValue: { login: vi.fn(), signup: vi.fn() } },
    ],
  });
  return { menus: TestBed.inject(MenuService), overlays, controller };
}

async function ids(items$: Observable<readonly MenuItem[]>): Promise<string> {
  return (await firstValueFrom(items$)).map(({ id }) => id).join(' ');
}

/**
 * Draws one entry and returns a function that waits for stability and then looks the element up
 * again, as it can appear or be replaced between steps.
 */
async function draw(config: MenuItem) {
  // Icons are left out: they would be fetched.
  const fixture = TestBed.createComponent(NavMenuItemComponent);
  fixture.componentRef.setInput('config', { ...config, icon: undefined });
  const root: HTMLElement = fixture.nativeElement;
  const entry = async () => {
    await fixture.whenStable();
    return root.querySelector<HTMLElement>('.entry');
  };
  await entry();
  return { fixture, entry };
}

describe('MenuService', () => {
  const OWN = 'news metagame cards my-decks my-cards simulate tourney';

  // Priorities count within a slot only: "start" leads because of its slot, although its provider
  // has priority -1, while "early" (-1) precedes "late" (5). The service's own entries stay ahead
  // of both.
  it('orders entries by slot and priority', async () => {
    const { menus } = setUp();
    const late = { getMenuPriority: () => 5, getMenuItems: () => [{ id: 'late' }] };
    const early: MenuItem[] = [{ id: 'early' }, { id: 'start', slot: 'start' }];
    const registration = menus.registerMenuProvider(late);
    menus.registerMenuProvider({ getMenuPriority: () => -1, getMenuItems: () => early });
    // Registering the same provider again must neither double its entry nor let the second handle
    // remove it, so "late" is still expected once below.
    menus.registerMenuProvider(late).unsubscribe();
    expect(await ids(menus.menuItemsPrimary$)).toBe(`start ${OWN} early late`);
    expect(await ids(menus.menuItemsEnd$)).toBe('sign-up log-in privacy-policy account quit');

    registration.unsubscribe();
    expect(await ids(menus.menuItemsTabs$)).toBe('start news metagame cards my-decks my-cards');
  });

  it('draws an entry that comes while the menu is being drawn', async () => {
    setUp();
    const fixture = TestBed.createComponent(LateProvider);
    await fixture.whenStable();
    expect(fixture.nativeElement.textContent).toContain('late');
  });

  it('does not publish a list that has not changed', () => {
    const { menus } = setUp();
    // The item and its url are built anew on each call, so the list can count as unchanged only if
    // commands are compared by value. The one expected call is the value delivered on subscribing.
    menus.registerMenuProvider({ getMenuItems: () => [{ id: 'a', url: ['/', 'cards'] }] });
    const published = vi.fn();
    menus.menuItems$.subscribe(published);
    menus.registerMenuProvider({ getMenuItems: () => [] });
    expect(published).toHaveBeenCalledOnce();
  });

  it('shows the account under the first name of whoever is signed in', async () => {
    const { menus } = setUp();
    const { entry } = await draw(menus.getMenuItems().find(({ id }) => id === 'account')!);
    expect(await entry()).toBeNull();
    await signIn();
    expect((await entry())?.textContent).toBe('Ada');
  });

  it('offers "Quit" while there is a handler, and calls it only when confirmed', async () => {
    const { menus, overlays } = setUp();
    // The quit entry is taken as the last of the list, so this test depends on it staying there.
    const { entry } = await draw(menus.getMenuItems().at(-1)!);
    expect(await entry()).toBeNull();
    const handler = { quit: vi.fn() };
    menus.registerQuitHandler(handler);
    // One handler serves both rounds and its calls add up: 0 after cancelling, then 1 in total
    // after confirming.
    for (const [answer, calls] of [
      ['Cancel', 0],
      ["Yes, I'm sure.", 1],
    ] as const) {
      (await entry())!.click();
      await (await overlays.top('alert')).press(answer);
      expect(handler.quit).toHaveBeenCalledTimes(calls);
    }
  });

  it('collapses only where a page allows it', async () => {
    const { menus } = setUp();
    // The wish to hide the menu is kept while collapsing is not allowed, and takes effect once a
    // page allows it.
    menus.showPrimaryMenu(false);
    expect(await firstValueFrom(menus.isPrimaryMenuCollapsed$)).toBe(false);
    menus.enablePrimaryMenuCollapse(true);
    expect(await firstValueFrom(menus.isPrimaryMenuCollapsed$)).toBe(true);
  });
});

describe('NavMenuItemComponent', () => {
  it('prefers its URL to its action, and given parameters to those of the URL', async () => {
    const { controller } = setUp();
    const action = vi.fn();
    const { fixture, entry } = await draw({ title: 'Cards', url: '/cards?s=date', action });
    expect((await entry())?.getAttribute('href')).toBe('/cards?s=date');
    // The parameters come as a promise, beside the config and not within it. They replace the
    // URL's own as a set, so s=date is gone from the final URL.
    fixture.componentRef.setInput('queryParams', Promise.resolve({ q: 'elf' }));
    await entry();
    (await entry())!.click();

    expect((await entry())?.classList).toContain('active');
    expect(TestBed.inject(Router).url).toBe('/cards?q=elf');
    // The entry does not wait for the menu to close, so the call is polled for.
    await vi.waitFor(() => expect(controller.close).toHaveBeenCalledWith('start'));
    expect(action).not.toHaveBeenCalled();
  });

  it('opens a detail once it is enabled, and can leave the menu open', async () => {
    const { controller } = setUp();
    const disabled = new BehaviorSubject(true);
    const { entry } = await draw({
      title: 'Options',
      detail: ['options'],
      disabled,
      closeMenu: false,
    });
    // The first click meets a disabled entry and leaves the URL at "/"; the second comes after
    // disabled has turned false and opens the detail.
    for (const url of ['/', '/(detail:options)']) {
      (await entry())!.click();
      await entry();
      expect(TestBed.inject(Router).url).toBe(url);
      disabled.next(false);
    }
    expect(controller.close).not.toHaveBeenCalled();
  });
});

describe('DisableMenusGuard', () => {
  // Each row gives the options, the number of enable calls and that of close calls. Without
  // options there are two of each, mobileOnly prevents both while the rail is visible, and the
  // last row disables one side without closing it.
  it.each([
    [{}, 2, 2],
    [{ mobileOnly: true }, 0, 0],
    [{ sides: 'end', close: 'none' }, 1, 0],
  ] as const)('with %j disables %i and closes %i beside a rail', async (options, off, closed) => {
    const { menus, controller } = setUp();
    menus._splitScreenVisible(true);
    expect(await TestBed.inject(DisableMenusGuard).canActivateOrLoad('/', options)).toBe(true);
    expect(controller.enable).toHaveBeenCalledTimes(off);
    expect(controller.close).toHaveBeenCalledTimes(closed);
  });
});
