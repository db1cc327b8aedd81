/*
 * Walks through the home page as a visitor, a signed-in user and a phone user. homeIsFilled marks
 * the point from which the page is complete, so the tests wait for it before they read article
 * links or move the clock. Requests fail on purpose in the first test, and the third one controls
 * the page's time.
 */
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, mainMenu, submitLogin } from '../support/account';
import { FAILED_REQUEST } from '../support/catalogue';
import { homeIsFilled } from '../support/home';

test('a failed section tries again, and the filled page opens its details', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST);
  await page.setViewportSize(SIZES.desktop);
  await page.route(/\/api\/.*(metagame|content\/articles)/, (route) => route.abort());
  await page.goto('/');
  const failures = page.locator('qv-request-failed');
  await expect(failures).toHaveCount(4);
  // The retries below must reach the server. With the route still in place they would be aborted
  // again and the count would stay at 4.
  await page.unrouteAll();
  // Expects 3, 2, 1 and then 0 failures, so one click repairs one section and no more. Waiting for
  // the count also keeps first() from finding the section that is just being repaired.
  for (let left = 3; left >= 0; left--) {
    await button(failures.first(), 'Try again').click();
    await expect(failures).toHaveCount(left);
  }
  await homeIsFilled(page);
  await expect(page.locator('qv-article-row')).toHaveCount(5);
  await expect(page.locator('app-major-events tbody tr')).toHaveCount(5);

  // The primary outlet is empty here, which the other outlets have to bear, also after a reload.
  await page.locator('app-major-events tbody tr').first().click();
  await expect(page).toHaveURL(/\/\(detail:metagame\/results-detail\//);
  await page.reload();
  await expect(page.locator('.detail.docked qv-template-detail')).toBeVisible();
  await homeIsFilled(page);
});

test('a user is greeted, and finds the latest articles after a search and a sign-out', async ({
  page,
  server,
}) => {
  await page.setViewportSize(SIZES.desktop);
  await page.goto('/login');
  await submitLogin(page, await server.signUp());
  await homeIsFilled(page);
  await button(page, 'Hide the tours').click();
  await expect(page.getByRole('heading', { name: 'Hello, Friend!' })).toBeVisible();
  const links = page.locator('app-home qv-article-row a');
  const urls = () => links.evaluateAll((all) => all.map((link) => link.getAttribute('href')));
  const latest = await urls();

  // Starts before the typing, since a response that came earlier would be missed. The pattern
  // needs the whole word, so an answer for "bol" doesn't count.
  const found = page.waitForResponse(/articles\/all.*text=bolt/);
  await mainMenu(page).getByRole('link', { name: 'News' }).click();
  await page.getByRole('searchbox').pressSequentially('bolt');
  await found;
  await page.goBack();
  await expect(page).toHaveURL('/');
  await expect.poll(urls).toEqual(latest);

  await mainMenu(page).getByRole('link', { name: 'Account' }).click();
  await button(page, 'Log out').click();
  await button(page, 'Yes').click();
  await expect(page.getByRole('heading', { name: 'What is Quivane?' })).toBeVisible();
  await expect.poll(urls).toEqual(latest);
});

test('on a phone the tours move on by themselves, and rest while they have the focus', async ({
  page,
}) => {
  await page.setViewportSize(SIZES.phone);
  // Has to come before goto, so that the page sets its timers on the controlled clock.
  await page.clock.install();
  await page.goto('/');
  await homeIsFilled(page);
  const tours = page.getByRole('group', { name: 'Tours' });
  const current = tours.locator('[aria-current=true]');
  await expect(async () => {
    await page.clock.fastForward(6000);
    await expect(current).not.toHaveAccessibleName('Slide 1', { timeout: 500 });
  }).toPass();

  await button(tours, 'Slide 3').press('Enter');
  await expect(tours.getByRole('heading', { name: /Top-8/ })).toBeInViewport({ ratio: 1 });
  // The key press leaves the focus on the button of slide 3, so 7 seconds must not move the tours
  // on.
  await page.clock.fastForward(7000);
  await expect(current).toHaveAccessibleName('Slide 3');
  await expectAccessible(page);
});
