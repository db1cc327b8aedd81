/*
 * Checks that preferences take effect, survive a reload and reach the right places: some follow
 * the account to another browser, others stay on the device. It also covers the link that ties an
 * account to Discord, the choice of the start page, and the images kept for offline use. The tests
 * work through the preferences frame, which opens beside another page by way of the address.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, submitLogin } from '../support/account';
import { rememberSignIn } from '../support/deck-owner';
import { actionMenu, selectable, tiles } from '../support/drivers';

test.use({ reducedMotion: 'reduce' });

const frame = (page: Page) => page.locator('app-preferences-frame');
/**
 * Takes a scope and not a page, as the first test has the frames of two browsers to tell apart.
 */
const toggle = (scope: Locator, name: string) => scope.getByRole('switch', { name });

test("a visitor chooses the euro, and only the account's settings reach a second browser", async ({
  page,
  browser,
  server,
}) => {
  const account = await server.signUp();
  await page.goto('/cards');
  await page.getByText('Choose currency').click();
  // A visitor has no account to save to, so the login comes first, and the return address leads
  // back to the preferences.
  await expect(page).toHaveURL(/\/login\?returnURL=.*preferences/);
  await submitLogin(page, account);

  const currencies = selectable(frame(page));
  await currencies.open();
  await currencies.filter('euro');
  await currencies.dialog.getByText('EUR - € - Euro').click();
  await expect(page.locator('app-cards qv-price').first()).toContainText('€');
  await expect(currencies.dialog).toHaveCount(0);
  await expectAccessible(page, 'app-preferences-frame');

  // Set up before the clicks, and matched by the request's body, because other requests may finish
  // in between. Reloading before this reply could cut off the saving.
  const saved = page.waitForResponse((reply) =>
    (reply.request().postData() ?? '').includes('"showFullCard":false'),
  );
  await toggle(frame(page), 'Content warnings').click();
  await toggle(frame(page), 'Full card images').click();
  await saved;
  await page.reload();
  // The content warnings stay off after the reload here, yet are still on in the second browser
  // below: that choice belongs to the device, while the currency and the card images belong to the
  // account.
  await expect(toggle(frame(page), 'Content warnings')).not.toBeChecked();

  const other = await browser.newPage({ baseURL: server.url, viewport: SIZES.phone });
  await other.goto('/account(detail:preferences/cards)');
  await submitLogin(other, account);
  await expect(frame(other).locator('qv-price')).toContainText('€');
  await expect(toggle(frame(other), 'Full card images')).not.toBeChecked();
  await expect(toggle(frame(other), 'Content warnings')).toBeChecked();
  await button(frame(other), 'Done').click();
  await expect(other).toHaveURL('/account');
  await other.close();
});

test("the bot's link is followed once, after the login and a question", async ({
  page,
  server,
}) => {
  const account = await server.signUp();
  const social = '/account(detail:preferences/social)';
  const question = page.locator('ion-alert').filter({ hasText: 'Discord' });
  // Collects the query of every POST to a Discord address from the first page on, so that a
  // request sent too early or twice shows up.
  const posts: string[] = [];
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url());
    if (request.method() === 'POST' && pathname.includes('/discord/')) posts.push(search);
  });

  // The name contains markup, which must appear as plain text in the question. The code is a&b#c
  // in encoded form.
  await page.goto(`${social}?user_id=1&user_displayname=<b>Z</b>&verify=a%26b%23c`);
  await submitLogin(page, account);
  await expect(question).toContainText('Nickname: <b>Z</b>');
  // The parameters have to leave the address, or a reload would ask the question again. Nothing
  // may be sent before the user agrees.
  await expect(page).toHaveURL(social);
  expect(posts).toEqual([]);
  await button(question, 'Yes').click();
  await expect(page.getByLabel('Discord Nickname')).toHaveValue('<b>Z</b>');
  await expect(question).toHaveCount(0);

  await button(frame(page), 'Unlink').click();
  await button(question, 'Yes').click();
  await expect(page.getByText('No community server is set.')).toBeVisible();
  await page.reload();
  await expect(page.getByText('No community server is set.')).toBeVisible();
  await expect(question).toHaveCount(0);
  // Exactly one request, with the code still encoded. Sent as a&b#c, it would end at the & and
  // lose the rest.
  expect(posts).toEqual(['?verify=a%26b%23c']);
});

test('the start screen and the offline images are as chosen', async ({ page, context, server }) => {
  // The sign-in is put into the context before the first page loads, so this test needs no login
  // form.
  await rememberSignIn(context, await server.signUp());
  await page.goto('/account(detail:preferences/notifications)');
  await button(frame(page), 'Select home screen: Home').click();
  await actionMenu(page).choose('My Decks');
  await expect(button(frame(page), 'Select home screen: My Decks')).toBeVisible();
  await page.goto('/');
  await expect(page).toHaveURL('/decks');

  // The query fills the list beside the preferences with cards, whose images are what the storage
  // page later counts.
  await page.goto('/cards(detail:preferences/storage)?q=shivan dragon');
  await toggle(frame(page), 'Cards & Prices').click();
  await expect(tiles(page).all.first()).toBeVisible();
  // The page counts the images when it opens.
  await expect(async () => {
    // If the images were not yet stored at the last count, closing the frame and going back opens
    // it again and has them counted anew.
    await button(frame(page), 'Done').click();
    await expect(frame(page)).toHaveCount(0);
    await page.goBack();
    await expect(button(frame(page), 'Clear offline images')).toBeVisible({ timeout: 3000 });
  }).toPass();
  await button(frame(page), 'Clear offline images').click();
  await expect(button(frame(page), 'Clear offline images')).toHaveCount(0);
  // The button's absence and the size of zero together show that the images are gone, and not just
  // the offer to clear them.
  await expect(frame(page).getByText('0.00 MB')).toBeVisible();
});
