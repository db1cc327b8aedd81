/*
 * Drives sign-up, login, password reset, address verification, profile changes and logout through
 * the browser against a running server. Accounts come from server.signUp, except where the wizard
 * itself creates one or the address in a link is enough. Tests that provoke refused or aborted
 * requests first push matching patterns onto expectedErrors, then cut the connection by route and,
 * where a later step needs the server, lift the route again. Request listeners and response waits
 * are set up before the action they observe, because they don't see earlier traffic.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import {
  button,
  field,
  mainMenu,
  openAccount,
  openLoginModal,
  settle,
  storedText,
  submitLogin,
} from '../support/account';
import { FAILED_REQUEST } from '../support/catalogue';

/**
 * The login page and the password step of the wizard are both held to this one wording.
 */
const NOT_LOGGED_IN = 'Could not log in with this email address or password.';

/**
 * Covers two spellings of a failed request, such as "status of 401" and "Status: 409". Other
 * codes, a 500 for instance, don't match.
 */
const REFUSED = /status of (401|409)|Status: (401|409)/;

/**
 * The random part keeps a repeated run from meeting an address that is already registered. The
 * plus sign has to survive the way through the wizard as well.
 */
const newAddress = () => `ada+${crypto.randomUUID()}@example.org`;
/**
 * An earlier toast can still be in the DOM when the next one opens, so the last in document order
 * is taken.
 */
const toast = (page: Page) => page.locator('ion-toast').last();
/**
 * Pages that stay in the DOM while hidden may hold messages of their own. Without the filter, a
 * text assertion could match several elements and fail.
 */
const messages = (page: Page) => page.locator('qv-form-messages:visible');
/**
 * The name matches as a part and in any case, so "Ada" also finds a link named "Ada Quill".
 */
const accountLink = (page: Page, name = 'Account') => mainMenu(page).getByRole('link', { name });
/**
 * Stays in force for this page until unrouteAll. The returned promise has to be awaited, or the
 * next request may leave before the route exists.
 */
const cutOff = (page: Page) => page.route('**/api/**', (route) => route.abort());

/** Both clicks fall into one task, so they are within half a second on the slowest machine. */
async function clickTwice(control: Locator): Promise<void> {
  // The clicks below bypass Playwright's own checks, and click() on a disabled button does
  // nothing, so the wait for an enabled control has to be explicit.
  await expect(control).toBeEnabled();
  await control.evaluate((element: HTMLElement) => [element.click(), element.click()]);
}

/** For a second attempt, which is dropped while the first one's half second runs. */
async function clickUntil(control: Locator, outcome: Locator): Promise<void> {
  // Each round clicks if needed and then waits for the outcome; a round that throws is repeated by
  // toPass.
  await expect(async () => {
    // Looks first, because an outcome that arrived after the last round's wait must not be
    // answered with another click. The short timeout lets a blocked control fail this round and
    // not use up the whole test.
    if (!(await outcome.isVisible())) await control.click({ timeout: 1000 });
    await expect(outcome).toBeVisible({ timeout: 5000 });
  }).toPass();
}

async function enter(box: Locator, text: string): Promise<void> {
  await box.fill(text);
  await box.press('Enter');
}

/**
 * Returns a live list: the listener goes on adding bodies after the return, so callers read it
 * once the traffic is over. The URL must end with the path, which leaves out addresses with a
 * query. A request without a body is stored as an empty string and still counts.
 */
function requestsTo(page: Page, path: string): string[] {
  const bodies: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith(path)) bodies.push(request.postData() ?? '');
  });
  return bodies;
}

async function confirmPassword(page: Page, password: string): Promise<void> {
  await page.getByPlaceholder('Confirm your password').fill(password);
  await button(page, 'Confirm').click();
  // Waits until the alert has left the DOM, so the caller's next step doesn't meet a dialog that
  // is still closing.
  await expect(page.locator('ion-alert')).toHaveCount(0);
}

/**
 * The new password goes into the form, and the current one is asked for by the alert that the
 * button opens. It returns when that alert has closed, which says nothing about the result:
 * callers read the toast for that.
 */
async function changePassword(page: Page, current: string, next: string): Promise<void> {
  await field(page, 'Password').fill(next);
  await field(page, 'Confirm password').fill(next);
  await button(page, 'Change password').click();
  await confirmPassword(page, current);
}

async function logOut(page: Page): Promise<void> {
  await button(page, 'Log out').click();
  await button(page, 'Yes').click();
  await expect(page).toHaveURL('/');
}

test('someone signs up, stays signed in, changes name and password, and comes back', async ({
  page,
  expectedErrors,
}) => {
  // Registering begins with an attempt to log in.
  expectedErrors.push(REFUSED);
  const email = newAddress();
  // Both listeners are in place before the first page loads, so the counts checked at the end
  // cover the whole wizard.
  const [lookups, registrations] = [requestsTo(page, '/status'), requestsTo(page, '/register')];
  await page.goto('/cards/sets');
  await expect(page.locator('qv-master-detail.enabled')).toBeVisible();
  await button(mainMenu(page), 'Sign up').click();
  // The leading blank has to be gone by the second step, which expects the bare address.
  await field(page, 'Email').fill(` ${email}`);
  await expectAccessible(page);
  await clickTwice(button(page, 'Continue'));
  await expect(page.getByText('backed up automatically')).toBeVisible();
  await expectAccessible(page);
  await button(page.locator('app-register-overview'), 'Continue').click();

  const step = page.locator('app-register-account');
  await expect(field(step, 'Email')).toHaveValue(email);
  await expect(field(step, 'Password')).toHaveAttribute('autocomplete', 'new-password');
  await expect(step.getByText('With social login')).toHaveCount(0);
  // Seven characters, one short of the minimum of eight, so the button has to stay disabled.
  await field(step, 'Password').fill('seven!!');
  await expect(messages(page)).toHaveText('Password must be at least 8 characters.');
  await expect(button(step, 'Continue')).toBeDisabled();
  await expectAccessible(page);
  await field(step, 'Password').fill('first password');
  await clickTwice(button(step, 'Continue'));
  // The wizard ends on the page where "Sign up" was clicked, not on the start page.
  await expect(page).toHaveURL('/cards/sets');
  await expect(step).toHaveCount(0);
  // Each step was double-clicked, so a second click that got through would give 2 here. Checking
  // after the wizard has closed leaves time for such a request to be recorded.
  expect([lookups.length, registrations.length]).toEqual([1, 1]);

  // A reload drops what the page held in memory, so the account link afterwards depends on a
  // stored login.
  await page.reload();
  await accountLink(page).click();
  await field(page, 'Full name').fill('Ada Quill');
  await expectAccessible(page);
  await field(page, 'Full name').press('Enter');
  await expect(toast(page)).toContainText('Changes saved');
  await expect(accountLink(page, 'Ada')).toBeVisible();
  // Once saved, the form counts as unchanged and offers nothing to save.
  await expect(button(page, 'Save player info')).toBeDisabled();
  await changePassword(page, 'first password', 'second password');
  await expect(toast(page)).toContainText('Password changed');
  // A successful change empties the field; a refused one keeps its text, as a later test checks.
  await expect(field(page, 'Password')).toHaveValue('');
  await logOut(page);

  // Logging in with the second password shows that the server took the change, and the name has to
  // come back with the account.
  await openAccount(page, { email, password: 'second password' });
  await expect(field(page, 'Full name')).toHaveValue('Ada Quill');
});

test('a forgotten password is reset by the mailed link', async ({ page, context, server }) => {
  const { email } = await server.signUp();
  await page.goto('/login');
  await button(page, 'Forgot password?').click();
  // The first click comes with the address still empty and must give a message. It also starts the
  // half second in which a further click is dropped, hence clickUntil for the next one.
  await expect(messages(page)).toHaveText('Enter a valid email address, then try resetting again.');
  await field(page, 'Email').fill(email);
  const sent = page.getByRole('status').getByText(`instructions have been sent to ${email}.`);
  await clickUntil(button(page, 'Forgot password?'), sent);

  // The mailed link opens in a second tab, so the login page keeps the address that was typed and
  // needs just the new password.
  const mail = await context.newPage();
  await mail.goto(await server.mailLink(email, 'reset'));
  await mail.getByLabel('New password').fill('remembered at last');
  await button(mail, 'Set password').click();
  await expect(mail.getByRole('heading')).toHaveText('Your password is set');
  await mail.close();

  // A pasted password takes the focus out of its field, and Enter has to work all the same.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await field(page, 'Password').fill('remembered at last');
  // Checks the premise of this step: with the focus still in the field, Enter would submit the
  // form the ordinary way and prove nothing.
  await expect(field(page, 'Password')).not.toBeFocused();
  // Sent to the page, because pressing a key through the field's locator would focus the field
  // first.
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/');
  await expect(accountLink(page)).toBeVisible();
});

test('an address is verified by the mailed link', async ({
  page,
  context,
  server,
  expectedErrors,
}) => {
  // Work that follows the start by some seconds may fall into the time without a back end.
  expectedErrors.push(REFUSED, FAILED_REQUEST, /HttpRequestError/);
  const account = await server.signUp();
  // The result is not used. The link that gets opened is asked for again after the re-send.
  await server.mailLink(account.email, 'verify');
  await openAccount(page, account);
  const check = button(page, 'Okay, I did that');
  // Asked before any link was opened, so the answer has to be negative.
  await check.click();
  await expect(toast(page)).toContainText('Email not verified.');
  await button(page, 'Re-send verification email').click();
  await expect(toast(page)).toContainText(`Verification email sent to '${account.email}'.`);

  const mail = await context.newPage();
  await mail.goto(await server.mailLink(account.email, 'verify'));
  await expect(mail.getByRole('heading')).toHaveText('Your address is confirmed');
  await mail.close();

  // The address is already confirmed at this point, so a failure message can come from the lost
  // connection alone. The same button has to succeed once the route is lifted.
  await cutOff(page);
  // Repeated clicks can leave several messages with the same text; first() keeps the locator to
  // one element.
  await clickUntil(
    check,
    page.getByText('Failed to check verification. Please try again.').first(),
  );
  await page.unrouteAll();
  await clickUntil(check, page.getByText('Email verification complete.').first());
  await expect(check).toHaveCount(0);
});

test('a preference saved in one browser arrives in another at the sign-in', async ({
  page,
  browser,
  server,
}) => {
  const account = await server.signUp();
  await page.goto('/login?returnURL=/cards');
  await submitLogin(page, account);
  // The wait starts before the click, since a quick reply could otherwise be missed. The method is
  // compared too, so that a request which merely reads the preferences doesn't count.
  const saved = page.waitForResponse(
    (reply) => reply.request().method() === 'PUT' && reply.url().endsWith('/preferences'),
  );
  await button(page, 'Keep $ USD').click();
  expect((await saved).ok()).toBe(true);

  // A page made from the browser gets a context of its own and shares no storage with the first.
  // What it knows of the preference has to come from the server.
  const other = await browser.newPage();
  await other.goto(`${server.url}/cards`);
  // The question still shows before the sign-in, which proves that this browser starts without the
  // preference. Its absence afterwards then means something.
  await expect(button(other, 'Keep $ USD')).toBeVisible();
  await submitLogin(await openLoginModal(other), account);
  await expect(other.locator('ion-modal')).toHaveCount(0);
  // By role, so that a page left hidden from screen readers is noticed.
  await expect(other.getByRole('searchbox', { name: 'Find cards' })).toBeVisible();
  await expect(other.getByText('Keep $ USD')).toHaveCount(0);
  await expect(other).toHaveURL(`${server.url}/cards`);
  await other.close();
});

test('logging out leaves nothing of the user on the device', async ({ page, server }) => {
  const account = await server.signUp();
  await page.goto('/login?returnURL=/cards');
  await submitLogin(page, account);
  await button(page, 'Keep $ USD').click();
  // \W+ spans quotes, colons, braces and backslashes, so it matches defaultCurrencyCode":{"name
  // whether or not the quotes are escaped.
  const preference = /defaultCurrencyCode\W+name/;
  // The store is written some time after the click, so its text is polled.
  await expect.poll(() => storedText(page)).toMatch(preference);
  await accountLink(page).click();
  await field(page, 'Full name').fill('Ada Quill');
  await button(page, 'Save player info').click();
  await expect(toast(page)).toContainText('Changes saved');

  // The token is read while the user is signed in; after the logout there would be nothing to
  // search for.
  const token: string = await page.evaluate(
    () => JSON.parse(localStorage['qv_a_t_user']).token.token,
  );
  // "qv_a_t" is the beginning of the storage key read above, so a key left behind is found even if
  // its value is gone.
  const traces = [token, account.email, account.user.id, 'Ada Quill', 'qv_a_t'];
  // Lists what is still stored: the traces found as plain text, plus the matched piece of the
  // preference. A pattern without a match gives null, which becomes an empty list, so [] means
  // that nothing is left.
  const left = async () => {
    const stored = await storedText(page);
    return [
      ...traces.filter((trace) => stored.includes(trace)),
      ...(preference.exec(stored) ?? []),
    ];
  };
  // Every trace has to be found before the logout. Otherwise a misspelt one would be "absent"
  // later and the test would pass for nothing. The preference match may come on top, which
  // arrayContaining allows.
  expect(await left()).toEqual(expect.arrayContaining(traces));
  await logOut(page);
  await expect.poll(left).toEqual([]);
  // Stores are written two seconds after their last change: a late write would bring it all back.
  await page.waitForTimeout(3000);
  // Read once and not polled, because a poll would also accept a store that is emptied only later.
  expect(await left()).toEqual([]);
});

test('the login page tells of a wrong password and of a back end that is down', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED, FAILED_REQUEST);
  const { email } = await server.signUp();
  const attempts = requestsTo(page, '/authenticate');
  await page.goto('/login');
  await expect(field(page, 'Password')).toHaveAttribute('autocomplete', 'current-password');
  // The address goes in without its first three characters, which are then typed in front of the
  // rest.
  await field(page, 'Email').pressSequentially(email.slice(3));
  await page.keyboard.press('Home');
  // An address starting with "ada" gets "A D A" typed at its front. The field has to drop the
  // blanks, lower the case and keep the caret in place while it does so, or the letters would land
  // in the wrong order. The request body below shows the outcome.
  await page.keyboard.type(email.slice(0, 3).toUpperCase().split('').join(' '));
  await field(page, 'Password').fill('not the password');
  const logIn = button(page.locator('app-login'), 'Log in');
  await clickTwice(logIn);
  await expect(page.getByRole('alert').getByText(NOT_LOGGED_IN)).toBeVisible();
  // One body for two clicks, and the address in its original form.
  expect(attempts.map((body) => JSON.parse(body))).toEqual([
    { email, password: 'not the password' },
  ]);
  await expect(field(page, 'Password')).toHaveValue('not the password');
  await expectAccessible(page);

  // The keys are typed without clearing the field, yet its value is later expected to be just
  // "typed anew". The refused password has to give way to the typing and not be added to.
  await field(page, 'Password').pressSequentially('typed anew');
  await expect(messages(page)).toHaveCount(0);
  await cutOff(page);
  // The button was used a moment ago, so a single click might be dropped.
  await clickUntil(logIn, page.getByText('The request failed.'));
  await button(page, 'Forgot password?').click();
  await expect(messages(page)).toHaveText('Could not send password reset. Please try again later.');
  // Neither the failed login nor the failed reset may cost the user what is in the form.
  await expect(field(page, 'Email')).toHaveValue(email);
  await expect(field(page, 'Password')).toHaveValue('typed anew');
});

test('on a phone the wizard outlasts a back end that is down, and knows a taken address', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED, FAILED_REQUEST);
  const { email, password } = await server.signUp();
  await page.setViewportSize(SIZES.phone);
  await page.goto('/signup');
  await field(page, 'Email').fill(email);
  // Cut off after the page has loaded, so the first request to fail is the one for the address
  // check.
  await cutOff(page);
  await field(page, 'Email').press('Enter');
  await expect(messages(page)).toHaveText('Could not check this email address. Please try again.');
  await expect(field(page, 'Email')).toHaveValue(email);
  await page.unrouteAll();
  // The same address goes in again without being retyped. With the connection back, it is
  // recognised as taken and the wizard turns to logging in.
  await clickUntil(button(page, 'Continue'), page.getByText("We're glad you're back!"));

  const step = page.locator('app-register-account');
  // For a known address the step asks for the password alone, while a new address is shown in a
  // field of its own, as in the first test.
  await expect(field(step, 'Email')).toHaveCount(0);
  await field(step, 'Password').fill('not the password');
  await button(step, 'Continue').click();
  await expect(messages(page)).toHaveText(NOT_LOGGED_IN);
  await expect(field(step, 'Password')).toHaveValue('not the password');
  await expectAccessible(page);
  await button(step, 'Forgot your password?').click();
  await expect(messages(page)).toContainText(`have been sent to '${email}'.`);
  // The wrong password outlasted the refusal, but asking for a reset clears it.
  await expect(field(step, 'Password')).toHaveValue('');

  await field(step, 'Password').fill(password);
  // The right password logs in from within the wizard. It was opened directly, without a page to
  // return to, so it ends at the home page.
  await clickUntil(button(step, 'Continue'), page.locator('app-home'));
});

test('a link with an address skips the first step, even when the reply holds no record', async ({
  page,
}) => {
  // Stands in for the server with a reply whose record is null; the wizard has to get past it
  // without an error.
  await page.route('**/signup/status', (route) => route.fulfill({ json: { doc: null } }));
  // A plus in a query is commonly read as a blank. The address has to reach the field as
  // ada+decks, with its plus intact.
  await page.goto('/signup?signup-email=ada+decks@example.org');
  await expect(page).toHaveURL(/\/signup\/register\?signup-email=/);
  await button(page, 'Continue').click();
  await expect(field(page, 'Email')).toHaveValue('ada+decks@example.org');
});

test('a change that was refused stays in its form and out of the next save', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED, FAILED_REQUEST);
  // The second account exists so that its address is taken when the first one asks for it.
  const [account, other] = [await server.signUp(), await server.signUp()];
  const path = `/users/${account.user.id}`;
  const saves = requestsTo(page, path);
  await openAccount(page, account);
  await field(page, 'Email address').fill(other.email);
  await button(page, 'Change email address').click();
  await expect(toast(page)).toContainText('already associated with another account on Quivane?');

  await changePassword(page, 'not the password', 'never stored');
  await expect(toast(page)).toContainText('Incorrect password');
  // The route goes away after one aborted request, so the later save of the name reaches the
  // server.
  await page.route(`**${path}`, (route) => route.abort(), { times: 1 });
  // Both password fields still hold the text of the refused attempt, so the button is enough to
  // open the alert again.
  await clickUntil(button(page, 'Change password'), page.locator('ion-alert'));
  await confirmPassword(page, account.password);
  await expect(toast(page)).toHaveText('Failed to save changes');

  await field(page, 'Full name').fill('Ada Quill');
  await button(page, 'Save player info').click();
  await expect(toast(page)).toContainText('Changes saved');
  // The last body sent must carry the login data as it was at sign-up: neither the taken address
  // nor the refused password may slip in with the name. If nothing was recorded, parsing the empty
  // string throws and the test fails.
  expect(JSON.parse(saves.at(-1) ?? '').local).toEqual(account.user.local);
  // The refused values are still in their own forms, ready for another attempt.
  await expect(field(page, 'Email address')).toHaveValue(other.email);
  await expect(field(page, 'Password')).toHaveValue('never stored');
});

test.describe('the way back from the login page', () => {
  // Closing without a login can't lead back to the guarded account page, so that case ends at "/".
  // A return address within the app is followed. One that starts with two slashes names another
  // host, and is replaced by "/".
  for (const [start, end] of [
    ['/account', '/'],
    ['/login?returnURL=/cards/sets', '/cards/sets'],
    ['/login?returnURL=//elsewhere.test/cards/sets', '/'],
  ] as const) {
    test(`closed after ${start}, it is ${end}`, async ({ page }) => {
      await page.setViewportSize(SIZES.phone);
      await page.goto(start);
      await button(page, 'Close').click();
      await expect(page).toHaveURL(end);
      // The address can change before the old page is gone, so its removal is checked separately.
      await expect(page.locator('app-login')).toHaveCount(0);
    });
  }

  test('a guarded page is reached through the wizard too', async ({ page, server }) => {
    const { email, password } = await server.signUp();
    await page.goto('/account');
    await button(page, 'Create new account').click();
    await enter(field(page.locator('app-email-submit'), 'Email'), email);
    await enter(field(page.locator('app-register-account'), 'Password'), password);
    await expect(page).toHaveURL('/account');
    // Once signed in, these pages have nothing to offer and send the user to the start page.
    for (const address of ['/login', '/signup', '/signup/account']) {
      await page.goto(address);
      await expect(page).toHaveURL('/');
    }
  });

  test('the modal leaves the page as it was, and hands it on to the wizard', async ({
    page,
    server,
  }) => {
    const { email, password } = await server.signUp();
    // Installed before the page loads, so that the app's timers are created on the controlled
    // clock and runFor can fire them without real waiting.
    await page.clock.install();
    await page.goto('/cards/sets?q=a');
    await expect(page.locator('qv-master-detail.enabled')).toBeVisible();
    const modal = await openLoginModal(page);
    // The hidden outlet of the start-up work opens and closes behind the modal.
    await page.clock.runFor(3000);
    await expectAccessible(page);
    await page.clock.runFor(3000);
    await expect(page).toHaveURL('/cards/sets?q=a');
    await page.keyboard.press('Escape');
    await expect(modal).toHaveCount(0);
    await expect(page.locator('app-login')).toHaveCount(0);
    // Checked with the modal open and again after Escape: neither may touch the path or the query.
    await expect(page).toHaveURL('/cards/sets?q=a');

    await button(await openLoginModal(page), 'Sign up').click();
    await expect(page).toHaveURL('/signup');
    await enter(field(page, 'Email'), email);
    await enter(field(page, 'Password'), password);
    // The wizard gives back the full address from which the modal was opened, including ?q=a.
    await expect(page).toHaveURL('/cards/sets?q=a');
  });

  test('a sign-in in the modal also closes the login page behind it', async ({ page, server }) => {
    // The guard shows the login page here, and the modal then opens on top of it. One sign-in has
    // to close both and complete the way to the account page.
    await page.goto('/account');
    await expect(field(page, 'Email')).toBeVisible();
    await submitLogin(await openLoginModal(page), await server.signUp());
    await expect(page).toHaveURL('/account');
    await expect(page.locator('ion-modal, app-login')).toHaveCount(0);
  });
});

test('the beta page notes a request on the account', async ({ page, server }) => {
  const account = await server.signUp();
  await page.goto('/beta');
  await expect(page.getByText('Something big is coming...')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Request Beta Access').click();
  await settle(page.locator('ion-modal'));
  // Recognised by its body and not its address. The wait begins before the login, because the
  // request may follow it at once.
  const tagged = page.waitForResponse((reply) =>
    /request-2020-beta-site/.test(reply.request().postData() ?? ''),
  );
  await submitLogin(page, account);
  expect((await tagged).ok()).toBe(true);
  await expect(page.locator('app-splash')).toContainText(account.email);
  await button(page, 'Sign out').click();
  await expect(button(mainMenu(page), 'Log in')).toBeVisible();
});
