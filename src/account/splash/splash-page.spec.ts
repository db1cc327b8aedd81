/*
 * Tests the splash page against the real sign-in services on a fake clock. The view is rendered by
 * hand after the router has gone to `/beta`, so the tests call the Ionic lifecycle hooks
 * themselves.
 */
import { signIn, TEST_USER_ID, mockHttp } from '#core/testing';
import { render } from '#ui/testing';
import { accountBench, settle } from '../testing/account-bench';
import { SplashPage } from './splash-page';

describe('SplashPage', { timeout: 30_000 }, () => {
  async function open(query = '') {
    const bench = await accountBench();
    await bench.router.navigateByUrl(`/beta${query}`);
    const view = render(SplashPage);
    view.host.ionViewWillEnter();
    return { ...bench, ...view };
  }

  // The last case decodes to `//elsewhere.test/decks`, which a browser would read as another host,
  // so the tester ends at `/`.
  it.each([
    ['', '/'],
    ['?originURL=%2Fdecks%3Fq%3Delf', '/decks?q=elf'],
    ['?originURL=%2F%2Felsewhere.test%2Fdecks', '/'],
  ])('lets a tester with "%s" through to %s, signed out meanwhile or not', async (query, end) => {
    const { auth, router, texts } = await open(query);
    await signIn({ role: 'beta' });
    await settle(1000);
    expect(texts('h1, ion-button')).toEqual(['You are worthy...']);
    await auth.logout();
    // The redirect is due after 100 + 2000 + 300 = 2400 ms. 1000 + 1390 = 2390 falls just short of
    // it, and the next 20 pass it.
    await settle(1390);
    expect(router.url).toMatch(/^\/beta/);
    await settle(20);
    expect(router.url).toBe(end);
  });

  it('notes a request once, and does not pull away someone who has left', async () => {
    const { host, router } = await open();
    await signIn();
    await settle(100);
    await signIn();
    await settle(100);
    expect(mockHttp.pending()).toEqual([`POST /users/${TEST_USER_ID}/tags`]);
    await signIn({ role: 'beta' });
    await settle(100);
    host.ionViewWillLeave();
    await settle(3000);
    expect(router.url).toBe('/beta');
  });
});
