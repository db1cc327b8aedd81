/*
 * Runs tournaments as a host on a desktop, on a phone, and on both at once, and as a visitor
 * without an account. Tests either click their way to a tournament or build a started one with the
 * app's own core functions and put it on the server. The helper from tournamentHost reads the
 * stored state back, so a test can tell what a page shows from what has reached the back end. Most
 * expected scores follow from seven players: three matches, with one player left over.
 */
import type { Page } from '@playwright/test';
import {
  createPlayer,
  createTournament,
  startNextRound,
  startTournament,
} from '#tournaments/core/pure';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, field } from '../support/account';
import { actionMenu } from '../support/drivers';
import { tournamentHost } from '../support/tournaments';

/**
 * Must appear letter for letter. If it were rendered as HTML, the tags would vanish from the text
 * and comparisons with this name would fail.
 */
const MARKUP = '<b>Gus</b>';
/**
 * An odd number, so that the first round has a bye.
 */
const NAMES = ['Ann', 'Bo', 'Cy', 'Di', 'Ed', 'Flo', MARKUP];

/**
 * Limited to enabled buttons: two for each match a host can score, and none for a visitor.
 */
const scores = (page: Page) => page.locator('qv-tournament-pairings-list .score:enabled');
const timer = (page: Page) => page.locator('qv-tournament-view qv-tournament-round-timer');
const banner = (page: Page) => page.locator('app-round-bar h2');

test.use({ reducedMotion: 'reduce' });

/**
 * Waits until the alert has gone, so that it cannot cover the next click or be mistaken for the
 * next question.
 */
async function confirm(page: Page, question: string): Promise<void> {
  const alert = page.locator('ion-alert');
  await expect(alert).toContainText(question);
  await button(alert, 'Yes').click();
  await expect(alert).toHaveCount(0);
}

async function typeNames(page: Page): Promise<void> {
  await page.getByPlaceholder('Name (Jace Beleren)').click();
  // The field is clicked once, so it has to keep the focus after each Enter. The last entry
  // differs from the first name only in case and a leading space, and has to be refused as a
  // duplicate.
  for (const name of [...NAMES, ' aNN']) await page.keyboard.type(`${name}\n`);
  await expect(page.getByText('Player name already added to tournament.')).toBeVisible();
  await expect(page.locator('qv-tournament-player-list li')).toHaveText(NAMES);
}

/**
 * Returns a tournament whose first round has started. Each player gets an email, which the
 * visitor's test needs in order to show that it is not handed out.
 */
function newTournament(name: string) {
  const players = NAMES.map((name) => createPlayer({ name, email: 'private@example.org' }));
  // The name comes after the spread, so it replaces the one that createTournament set.
  return startTournament({ ...createTournament(players), name });
}

test('a new user signs up on the way, and runs a tournament to its end', async ({
  page,
  expectedErrors,
}) => {
  // Signing up tries to sign in first.
  expectedErrors.push(/401.*authenticate/);
  // One test covers sign-up and three rounds, so it gets three times the usual time.
  test.slow();
  await page.setViewportSize(SIZES.desktop);
  await page.goto('/tourneys');
  await button(page, 'Create new').click();
  await field(page, 'Tournament name').pressSequentially('Friday');
  await typeNames(page);
  await expectAccessible(page);
  await button(page, 'Start first round').click();

  // The current time makes the account a new one on each run.
  await field(page, 'Email').fill(`host${Date.now()}@example.org`);
  await field(page, 'Email').press('Enter');
  await button(page.locator('app-register-overview'), 'Continue').click();
  const step = page.locator('app-register-account');
  await field(step, 'Password').fill('a long password');
  await button(step, 'Continue').click();
  // The names typed before the sign-up have to be there afterwards.
  await expect(page.locator('qv-tournament-player-list li')).toHaveText(NAMES);
  // The second click of the pair must not start a further round: the banner is expected to say
  // Round 1.
  await button(page, 'Start first round').dblclick();

  await expect(banner(page)).toHaveText('Round 1 —In Progress');
  // Each click or Enter adds a win, so the double click gives 2 and the Enter below gives 1.
  await scores(page).nth(0).dblclick();
  await scores(page).nth(3).press('Enter');
  await scores(page).nth(1).press('Delete');
  await confirm(page, 'Drop player?');
  // A second Delete on the same player takes the drop back, and does so without a question. Only
  // the player at index 2 is still dropped in the list below.
  await scores(page).nth(1).press('Delete');
  await scores(page).nth(2).press('Delete');
  await confirm(page, 'Drop player?');
  await timer(page).click();
  await page.reload();
  await expect(scores(page)).toHaveText(['2', '0', /0\s*drop/, '1', '0', '0']);
  await expect(timer(page)).toHaveClass(/running/);
  // Some time has passed since the start at 50:00, so the minutes are in the forties, even after
  // the reload.
  await expect(timer(page)).toHaveText(/^4\d:/);
  await expectAccessible(page);

  await button(page, 'Next Round').click();
  // The scores are 2-0, 0-1 and 0-0, so just the third match is left open.
  await confirm(page, 'One match is un-scored');
  await expect(banner(page)).toHaveText('Round 2 —In Progress');
  // Seven players less one dropped make six, which pair up evenly.
  await expect(page.getByText('BYE', { exact: true })).toHaveCount(0);
  await expect(timer(page)).toHaveText('50:00');
  // One win in each of the three matches. With none left open, the next click needs no
  // confirmation.
  for (const at of [0, 2, 4]) await scores(page).nth(at).click();
  await button(page, 'Next Round').click();
  await expect(banner(page)).toHaveText('Final Round (3) —In Progress');
  await button(page, 'Finish & View Results').click();
  await confirm(page, '3 matches are un-scored');

  await page.locator('qv-tournament-standings-list tbody tr').first().click();
  // The dropped player still counts among the seven.
  await expect(page.locator('app-tournament-view-player')).toContainText('1st of 7');
  await expectAccessible(page);
  await page.getByRole('link', { name: 'Previous round' }).click();
  await button(page.locator('app-tournament-view-player'), 'Close').click();
  await expect(page.locator('app-tournament-view-player')).toHaveCount(0);
  // The step back to the previous round was taken inside the player's view, and has to hold for
  // the page after closing it.
  await expect(banner(page)).toContainText('Round 2');
  await page.goto('/tourneys');
  await page.locator('ion-segment-button', { hasText: 'History' }).click();
  await expect(page.locator('app-tournament-row')).toHaveText(/Friday\s*7 participants/);
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('a round that is scored offline reaches the back end later', async ({
    page,
    context,
    server,
    expectedErrors,
  }) => {
    expectedErrors.push(/ERR_FAILED|FAILED http/);
    const host = await tournamentHost(server);
    await host.rememberIn(context);
    await page.goto('/');
    await page.getByRole('link', { name: 'Compete' }).tap();
    await page.getByText('Host a Tournament').tap();
    await typeNames(page);
    await button(page, 'Start').tap();
    await expect(banner(page)).toHaveText('Round 1 —In Progress');
    await expect(page.locator('ion-modal')).toHaveCount(0);
    // The id is taken from the address that the new tournament was given.
    const id = /[\da-f-]{36}/.exec(page.url())![0];

    await page.locator('ion-back-button:visible').tap();
    await expect(page).toHaveURL('/tourneys');
    await page.locator('app-tournament-row .main').tap();

    // Set on the context and limited to the events requests, so it also holds after the reload
    // while the page itself can still load.
    await context.route(/\/api\/.*events/, (route) => route.abort());
    await scores(page).first().tap();
    // Pressing and holding does here what the Delete key does on a desktop. The button is released
    // only once the question is there, as an early release would be a plain click.
    await page.locator('.player').nth(1).hover();
    await page.mouse.down();
    await expect(page.locator('ion-alert')).toBeVisible();
    await page.mouse.up();
    await confirm(page, 'Drop player?');
    await page.reload();
    // The back end is still cut off, so the score and the drop must have been kept on the device.
    await expect(scores(page)).toHaveText(['1', /0\s*drop/, '0', '0', '0', '0']);
    await expectAccessible(page);

    await context.unrouteAll();
    // Opens the start page and not the tournament: the changes held back have to go out from there
    // too.
    await page.goto('/');
    // A tournament or round that cannot be read yet counts as an empty list, so the poll goes on
    // instead of throwing.
    const saved = async () => (await host.read(id))?.rounds[0]?.pairings ?? [];
    await expect.poll(saved).toContainEqual(
      expect.objectContaining({
        home: expect.objectContaining({ points: 1 }),
        away: expect.objectContaining({ droppedOut: true }),
      }),
    );
  });
});

test('a host scores on a laptop and a phone that lie open side by side', async ({
  page,
  context,
  browser,
  server,
}) => {
  const [host, event] = [await tournamentHost(server), newTournament('Friday')];
  await host.put(event);
  // A second context shares no storage with the first, so the two devices can meet only through
  // the server.
  const pocket = await browser.newContext({ baseURL: server.url, viewport: SIZES.phone });
  await Promise.all([context, pocket].map((one) => host.rememberIn(one)));
  const phone = await pocket.newPage();
  for (const one of [page, phone]) {
    await one.goto(`/tourneys/${event.id}`);
    // Both pages have to show the three matches before either of them scores.
    await expect(scores(one)).toHaveCount(6);
  }
  await timer(phone).click();
  await scores(phone).nth(2).click();
  await scores(page).nth(4).click();
  // Neither page is turned to again.
  for (const one of [page, phone]) {
    await expect(timer(one)).toHaveClass(/running/);
    // The phone scored at index 2 and the laptop at index 4. Both pages must show both, so neither
    // change may overwrite the other.
    await expect(scores(one)).toHaveText(['0', '0', '1', '0', '1', '0']);
    await expect(one.locator('ion-toast')).toHaveCount(0);
  }
  // The last results come from the phone, and the laptop ends the round before it has shown them.
  for (const at of [2, 0]) await scores(phone).nth(at).click();
  // Home points of the first round, sorted so that the order of the pairings does not matter.
  // Index 2 now has its second win, indexes 0 and 4 have one each, and the remaining pairing adds
  // a 1, which gives 1, 1, 1, 2.
  const results = async () =>
    (await host.read(event.id))?.rounds[0]?.pairings.map(({ home }) => home.points).toSorted();
  await expect.poll(results).toEqual([1, 1, 1, 2]);
  await button(page, 'Next Round').click();
  await expect(banner(page)).toHaveText('Round 2 —In Progress');
  await expect.poll(async () => (await host.read(event.id))?.rounds.length).toBe(2);
  // Nor does the phone show yet that the round is over.
  await button(phone, 'Next Round').click();
  await expect(banner(phone)).toHaveText('Round 2 —In Progress');
  // The phone's click has to join the round that the laptop started. A third round here would mean
  // that the same round was ended twice.
  expect((await host.read(event.id))?.rounds).toHaveLength(2);
  await button(phone, 'Next Round').click();
  // This click does end round 2, where nothing has been scored yet, hence the question.
  await confirm(phone, '3 matches are un-scored');
  for (const one of [page, phone])
    await expect(banner(one)).toHaveText('Final Round (3) —In Progress');
  await pocket.close();
});

test('a list that failed is loaded again; a deletion can be undone, and else reaches the back end', async ({
  page,
  context,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_FAILED|FAILED http/);
  const [host, event] = [await tournamentHost(server), newTournament(MARKUP)];
  await host.put(event);
  await host.rememberIn(context);
  // Fails a single time, so the retry gets through without an unroute.
  await page.route('**/events?page=1', (route) => route.abort(), { times: 1 });
  await page.goto('/tourneys');
  await expect(page.getByText('Your tournaments could not be loaded.')).toBeVisible();
  await button(page, 'Try again').click();
  const row = page.locator('app-tournament-row');
  // Each call opens the row's menu afresh. The sheet also has to show the pairing with the tags as
  // plain text.
  const remove = async () => {
    await row.getByRole('button', { name: 'Actions' }).click();
    await expect(actionMenu(page).sheet).toContainText(`Flo vs. ${MARKUP}`);
    await actionMenu(page).entry('Delete').click();
  };
  await expect(row).toHaveCount(1);
  await expectAccessible(page);
  // Pressed from inside the page, since a slow test could miss the toast.
  const undone = page.evaluate(
    () =>
      new Promise((resolve) => {
        // The parts of the toast live in its shadow root. The message is read before the undo
        // button is pressed, since the toast may go away after that.
        const press = ({ target }: Event) => {
          const toast = (target as HTMLElement).shadowRoot!;
          resolve(toast.querySelector('.toast-message')?.textContent);
          toast.querySelector<HTMLElement>('.toast-button-undo')?.click();
        };
        // Listens once, so the toast of the second removal is left alone and that deletion stands.
        document.addEventListener('ionToastDidPresent', press, { once: true });
      }),
  );
  await remove();
  expect(await undone).toBe(`Removed ${MARKUP}`);
  await remove();
  // Given up to 30 seconds, as the deletion need not be sent right after the click. A null means
  // that the server no longer has the tournament.
  await expect.poll(() => host.read(event.id), { timeout: 30_000 }).toBeNull();
  await expect(row).toHaveCount(0);
});

test('a visitor reads along, and is told what cannot be loaded', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_FAILED|FAILED http/);
  const [host, event] = [await tournamentHost(server), newTournament('Friday')];
  await host.put(event);
  await page.route('**/custom', (route) => route.abort(), { times: 1 });
  await page.goto(`/tourneys/${event.id}`);
  // The wait has to begin before the click that sends the request.
  const sent = page.waitForRequest('**/custom');
  await button(page, 'Try again').click();
  // Repeated from here, since the browser may have dropped the body by the time it is asked for.
  const reply = await (await page.request.fetch(await sent)).text();
  expect(reply).toContain('Flo');
  // The check is on the raw reply: an address that was sent and merely not displayed would still
  // be found here.
  expect(reply).not.toContain('private@');
  await expect(page.locator('qv-tournament-pairings-list')).toContainText(MARKUP);
  // A visitor gets the pairings without a score button to press or a way to end the round.
  await expect(scores(page)).toHaveCount(0);
  await expect(button(page, 'Next Round')).toHaveCount(0);

  // The host moves on directly on the server, and the visitor sees the new round after a reload.
  await host.put(startNextRound(event));
  await page.reload();
  await expect(banner(page)).toHaveText('Round 2 —In Progress');

  // The tournament exists but the player in the detail outlet does not, so the message has to be
  // about the player.
  await page.goto(`/tourneys/${event.id}(detail:tourneys/player/nobody)`);
  await expect(page.getByText('There is no such player')).toBeVisible();
  await page.goto('/tourneys/unknown');
  await expect(page.getByText('There is no such tournament.')).toBeVisible();
});
