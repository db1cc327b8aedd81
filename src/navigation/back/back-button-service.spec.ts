import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TestDevice } from '#platform/testing';
import { routerAt } from '../testing/outlet-test-bed';
import { createBackButtonEvent } from './back-button-event';
import { BackButtonService, FEEDBACK_OVERLAY } from './back-button-service';

// Only Date is faked, so promises and the router's timers run as usual while the clock stands
// still between presses.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

async function setUp(url: string) {
  const device = new TestDevice();
  const menus = { isOpen: async () => false, open: vi.fn() };
  const chat = { visible: vi.fn(() => false), hide: vi.fn() };
  const router = await routerAt(url, [
    device.providers,
    { provide: MenuController, useValue: menus },
    { provide: FEEDBACK_OVERLAY, useValue: chat },
  ]);
  // Plays the history: pop goes to the page pushed last, or leaves the URL alone when there is
  // none.
  const earlierPages: string[] = [];
  const pop = vi.spyOn(TestBed.inject(NavController), 'pop').mockImplementation(async () => {
    const page = earlierPages.pop();
    return !!page && router.navigateByUrl(page);
  });
  const service = TestBed.inject(BackButtonService);
  // The default of 200 ms is the shortest gap that is not ignored as a repeat.
  const press = (after = 200) => {
    vi.setSystemTime(Date.now() + after);
    return service.handleBackButton();
  };
  return { router, service, press, pop, earlierPages, menus, chat, app: device.app };
}

describe('BackButtonService', () => {
  it('returns from the same page as often as it is opened', async () => {
    const { router, press, earlierPages } = await setUp('/decks');
    // The second round fails if the service still remembers "/decks/1" as a URL that leads nowhere
    // after a successful step back.
    for (let visit = 0; visit < 2; visit++) {
      earlierPages.push('/decks');
      await router.navigateByUrl('/decks/1');
      await press();
      expect(router.url).toBe('/decks');
    }
  });

  it('goes home from a first page, opens the menu there, and exits on a quick second press', async () => {
    const { router, press, menus, app } = await setUp('/decks');
    await press();
    expect(router.url).toBe('/');
    expect(menus.open).not.toHaveBeenCalled();

    // At home this press opens the menu. The next comes 2000 ms later, just too late to exit, and
    // opens it again. The one after 199 ms is ignored as a repeat.
    await press();
    await press(2000);
    await press(199);
    expect(menus.open).toHaveBeenCalledTimes(2);
    expect(app.exitApp).not.toHaveBeenCalled();
    // Now 1199 ms have passed since the last press that counted, which is under 2000, so the app
    // exits.
    await press(1000);
    expect(app.exitApp).toHaveBeenCalledOnce();
  });

  it('hides the chat and does nothing else', async () => {
    const { press, chat, pop } = await setUp('/decks');
    chat.visible.mockReturnValue(true);
    await press();
    expect(chat.hide).toHaveBeenCalledOnce();
    expect(pop).not.toHaveBeenCalled();
  });

  it('stops at the handler that cancels, until that has unsubscribed', async () => {
    const { router, service, press } = await setUp('/decks');
    const veto = { handle: async (event: Event) => event.preventDefault() };
    const later = { handle: vi.fn() };
    const registration = service.registerBackHandler(veto);
    // Registering the same handler twice adds nothing, so ending the second registration must
    // leave the first in force.
    service.registerBackHandler(veto).unsubscribe();
    service.registerBackHandler(later);
    await press();
    expect(router.url).toBe('/decks');
    expect(later.handle).not.toHaveBeenCalled();

    registration.unsubscribe();
    await press();
    expect(router.url).toBe('/');
  });
});

describe('a back event', () => {
  it.each([
    ['cancel', 'proceed'],
    ['proceed', 'cancel'],
  ] as const)('takes %s and then ignores %s', (first, second) => {
    const callbacks = { cancel: vi.fn(), proceed: vi.fn() };
    const click = new Event('click', { cancelable: true });
    const { detail } = createBackButtonEvent(click, undefined, callbacks);
    // The third answer repeats the first, to show that even the same answer doesn't count twice.
    for (const answer of [first, second, first]) detail[answer]();
    expect(callbacks[first]).toHaveBeenCalledOnce();
    expect(callbacks[second]).not.toHaveBeenCalled();
    expect(click.defaultPrevented).toBe(first === 'cancel');
  });
});
