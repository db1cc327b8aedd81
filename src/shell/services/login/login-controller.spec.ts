/*
 * Runs the login controller against a real router and fake overlays under fake timers, and checks
 * what callers can observe: the URL, the open modals, the callbacks that ran and the errors handed
 * on. Each test starts on a page with a query, and the shared helpers read variables that are
 * renewed before it. Closing a modal and reporting its outcome finish in the background, so tests
 * let fake time pass before they look at the callbacks.
 */
import { Component, ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { AuthService, UnsentItems, type UserRecord, type SyncItem, type SyncUI } from '#core';
import { provideTestCore, provideTestPlatform, signIn } from '#core/testing';
import { EntityStoreWithUI, ModalFactory } from '#platform';
import { ActionCancelledError } from '#ui';
import { FakeOverlay, FakeOverlays } from '#ui/testing';
import { LoginController } from './login-controller';

@Component({ template: '' })
class Page {}

describe('LoginController', () => {
  let controller: LoginController;
  let router: Router;
  let overlays: FakeOverlays;
  let modals: FakeOverlay[];
  let slowPage: Subject<boolean>;
  let calls: string[];
  const errors = { handleError: vi.fn() };
  // The callbacks look up calls when they run, so they fill the array that belongs to the current
  // test.
  const callbacks = {
    successCallback: () => calls.push('success'),
    incompleteCallback: () => calls.push('incomplete'),
    cancelledCallback: () => calls.push('cancelled'),
  };
  const settle = () => vi.advanceTimersByTimeAsync(10);
  const google = () => vi.spyOn(TestBed.inject(AuthService).getProvider('google'), 'login');

  beforeEach(async () => {
    vi.useFakeTimers();
    [overlays, modals, slowPage, calls] = [new FakeOverlays(), [], new Subject(), []];
    // push returns the new length, so the first modal is found at index 1 - 1 = 0.
    const create = async () => modals[modals.push(new FakeOverlay('alert', {})) - 1];
    // The slow route stays in its guard until slowPage emits, which lets a test hold a navigation
    // open.
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideTestPlatform(),
        overlays.provider,
        { provide: ModalFactory, useValue: { create } },
        { provide: ErrorHandler, useValue: errors },
        provideRouter([
          { path: '', pathMatch: 'full', component: Page },
          { path: 'cards', component: Page },
          { path: 'slow', component: Page, canActivate: [() => slowPage] },
          { path: 'modal/login', outlet: 'modal', component: Page },
        ]),
      ],
    });
    [controller, router] = [TestBed.inject(LoginController), TestBed.inject(Router)];
    await router.navigateByUrl('/cards?q=elf');
  });

  afterEach(() => vi.useRealTimers());

  it('opens one modal for two taps, and leaves the page as it was', async () => {
    // The first call stores its promise before it awaits anything, so the second returns at once
    // and its address "b" is dropped.
    await Promise.all([controller.login({ email: 'a' }), controller.login({ email: 'b' })]);
    expect(modals).toHaveLength(1);
    expect(controller.getLoginOptions()).toEqual({ modalMode: true, email: 'a' });
    expect(router.url).toBe('/cards(modal:modal/login)?q=elf');
    expect(await controller.dismiss()).toBe(true);
    expect(router.url).toBe('/cards?q=elf');
    expect(controller.getLoginOptions()).toEqual({ mode: 'login' });
    expect(await controller.dismiss()).toBe(false);
  });

  it('closes the modal when a navigation takes its page away', async () => {
    await controller.login(callbacks);
    // Going to a whole URL empties the modal outlet, which makes LoginModal dismiss the modal;
    // nobody is signed in, hence "cancelled".
    await router.navigateByUrl('/');
    await settle();
    expect([modals[0]?.open, calls]).toEqual([false, ['cancelled']]);
  });

  it.each<[string, Partial<UserRecord> | null]>([
    ['cancelled', null],
    ['success', {}],
    ['incomplete', { local: { email: 'ada@example.test', linked: true } }],
  ])('reports "%s" when the modal closes', async (outcome, user) => {
    await controller.login(callbacks);
    if (user) await signIn(user);
    await controller.dismiss();
    await settle();
    expect(calls).toEqual([outcome]);
  });

  it('does not cancel the navigation with which the login page leaves', async () => {
    await controller.login();
    // The guard still holds this navigation when dismiss begins. Emptying the outlet at once would
    // supersede it, so clear has to wait until slowPage lets it end.
    void router.navigate(['/', { outlets: { primary: ['slow'] } }]);
    void controller.dismiss();
    await settle();
    slowPage.next(true);
    await settle();
    expect(router.url).toBe('/slow');
  });

  it('reports a social sign-in once it has an outcome, and only once', async () => {
    // Concluding the first sign-in strips the callbacks from the options, so the failed second one
    // has none to run, although the user is still signed in.
    google()
      .mockImplementationOnce(() => signIn())
      .mockRejectedValueOnce(new Error('Twice'));
    await controller.loginGoogle(callbacks);
    await expect(controller.loginGoogle()).rejects.toThrow('Twice');
    expect(calls).toEqual(['success']);
    expect(overlays.showing('loading')).toEqual([]);
  });

  it('keeps the callbacks of the modal through a social sign-in that fails', async () => {
    await controller.login(callbacks);
    google()
      .mockRejectedValueOnce(new Error('Closed'))
      .mockImplementationOnce(() => signIn());
    await expect(controller.loginGoogle()).rejects.toThrow('Closed');
    await controller.loginGoogle();
    // The modal is still open, so the outcome waits: neither the failure nor the success is told
    // until it closes.
    expect(calls).toEqual([]);
    await controller.dismiss();
    await settle();
    expect(calls).toEqual(['success']);
  });

  it('reports a callback that throws, without failing the sign-in', async () => {
    const failure = new Error('Callback');
    google().mockImplementation(() => signIn());
    await controller.loginGoogle({ successCallback: () => Promise.reject(failure) });
    await settle();
    expect(errors.handleError).toHaveBeenCalledWith(failure);
  });

  it('signs out and goes home only when the user confirms', async () => {
    await signIn();
    const answer = async (label: string) => {
      // The catch turns a refusal into a value to compare, and is attached before the button is
      // pressed so that the rejection is handled.
      const outcome = controller.logoutPrompt().catch((error: unknown) => error);
      await (await overlays.top('alert')).press(label);
      return [await outcome, TestBed.inject(AuthService).isAuthenticated(), router.url];
    };
    // Cancel leaves the user signed in, which the second answer relies on.
    expect(await answer('Cancel')).toEqual([new ActionCancelledError(), true, '/cards?q=elf']);
    expect(await answer('Yes')).toEqual([undefined, false, '/']);
  });

  // What counts as sent may be missing from a restored backup, which only a sync finds out.
  it.each(['DIRTY', 'SYNCED'] as const)(
    'syncs %s items before a sign-out, and says how much would still be lost',
    async (syncState) => {
      await signIn();
      const store = TestBed.runInInjectionContext(
        () =>
          new EntityStoreWithUI<SyncItem, SyncUI<SyncItem>>({}, { name: 'decks', uiDefaults: {} }),
      );
      store.add([{ id: 'sent' }, { id: 'stuck' }]);
      for (const id of ['sent', 'stuck']) store.ui.update(id, { syncState });
      // The sender's promise never resolves, so the sync must give up waiting by itself within the
      // 6 seconds below. One item of the two is then SYNCED and one FAILED, which makes the count
      // 1 and picks the singular message.
      TestBed.inject(UnsentItems).sendWith('decks', () => {
        store.ui.update('sent', { syncState: 'SYNCED' });
        store.ui.update('stuck', { syncState: 'FAILED' });
        return new Promise(() => undefined);
      });
      void controller.confirmLogout();
      await vi.advanceTimersByTimeAsync(6000);
      expect(String((await overlays.top('alert')).options.message)).toContain(
        '1 deck, binder or tournament has',
      );
    },
  );
});
