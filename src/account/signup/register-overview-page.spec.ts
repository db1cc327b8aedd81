/*
 * Checks that a fresh Enter press leads on to the account step, and that the first list item
 * mentions social login only if it is available.
 */
import { pressKey, render } from '#ui/testing';
import { accountBench, settle } from '../testing/account-bench';
import { RegisterOverviewPage } from './register-overview-page';

it('goes on with Enter, but not with one held down since the step before', async () => {
  const { router } = await accountBench();
  render(RegisterOverviewPage);
  // The held key comes first, while the URL is still "/", so a wrongly accepted repeat would show.
  pressKey(document.body, 'Enter', { repeat: true });
  await settle();
  expect(router.url).toBe('/');
  pressKey(document.body, 'Enter');
  await settle();
  expect(router.url).toBe('/signup/account');
});

it.each([true, false])('praises social login only where it is offered (%s)', async (social) => {
  await accountBench({ social });
  const { texts } = render(RegisterOverviewPage);
  expect(texts('li')[0]).toBe(
    `Secure your account with ${social ? 'social login, or ' : ''}a username & password.`,
  );
});
