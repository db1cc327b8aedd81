/*
 * Checks what the frame around the pages has to get right: start-up, a change of screen size, the
 * focus in the menu, and actions that must follow a click without loading code. To prove the last
 * point, scripts are held back from a certain moment on, and the action has to work with what is
 * already loaded. Anything that needs a script must therefore be opened before that moment.
 */
import { expect, SIZES, test } from '../support';
import { button, mainMenu, settle } from '../support/account';
import { tilesOf } from '../support/catalogue';
import { actionMenu } from '../support/drivers';

test('a card outlasts the start-up work and a turn of the screen, and back leads out', async ({
  page,
}) => {
  await page.setViewportSize(SIZES.phone);
  // Collects the address of each navigation, so that the end of the test can tell whether a loader
  // page was passed through.
  const urls: string[] = [];
  page.on('framenavigated', (frame) => urls.push(frame.url()));
  // The question for announcements is the last thing that a start does.
  const started = page.waitForRequest(/content\/announcements/, { timeout: 60_000 });
  // The initializer stands for two seconds only, which a busy machine could poll past.
  await page.addInitScript(() =>
    new MutationObserver(() => {
      if (document.querySelector('startup-initializer')) sessionStorage['began'] = true;
    }).observe(document, { childList: true, subtree: true }),
  );
  await page.goto('/cards?q=goblin');
  await page.waitForFunction(() => sessionStorage['began']);
  // dispatchEvent skips the checks that click makes, so the event arrives even if something covers
  // the tile during the start.
  await tilesOf(page).first().dispatchEvent('click');
  const detail = await page.locator('ion-modal qv-template-detail').elementHandle();
  await started;
  await expect(page.locator('startup-initializer')).toHaveCount(0);
  await expect(page.locator('ion-modal')).toBeVisible();

  await page.setViewportSize(SIZES.desktop);
  const panel = page.locator('.detail.docked qv-template-detail');
  // Compares with the very element that the modal held. An equal but newly made detail would fail,
  // as it would have lost its state.
  expect(await panel.evaluate((now, before) => now === before, detail)).toBe(true);

  await page.goBack();
  await expect(page).toHaveURL('/cards?q=goblin');
  await expect(page.locator('ion-modal, qv-template-detail')).toHaveCount(0);
  expect(urls.filter((url) => url.includes('loader'))).toEqual([]);

  // By now menus need no script any more, which Firefox would never ask for again after a failure.
  await page.route('**/*.js', () => undefined);
  await page.getByRole('button', { name: 'Sort cards by mode' }).click();
  await expect(actionMenu(page).sheet).toBeVisible();
});

test('Tab goes round in the open menu of a phone, and Escape leads back to its button', async ({
  page,
}) => {
  await page.setViewportSize(SIZES.phone);
  await page.goto('/about');
  const opener = page.locator('ion-menu-button button');
  await opener.click();
  const menu = page.locator('ion-menu.side-menu');
  await expect(menu).toBeFocused();
  await settle(menu);
  // Tab on this last link has to wrap round to the menu itself, instead of leaving for the page
  // behind it.
  await mainMenu(page).getByRole('link', { name: 'Privacy' }).press('Tab');
  await expect(menu).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(opener).toBeFocused();
});

test('pasting and choosing a file wait for no script, or Safari would refuse them', async ({
  page,
  context,
  expectedErrors,
}) => {
  // On a slow machine the card database's worker may not have loaded when the scripts are held back.
  expectedErrors.push(/No answer for/);
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/decks');
  await button(page, 'Create new').click();
  await button(page, 'Import').click();
  const dialog = page.locator('qv-modal-deck-import');
  await expect(button(dialog, 'Paste')).toBeVisible();
  await page.evaluate(() => navigator.clipboard.writeText('4 Shock'));
  // A handler that does nothing leaves the request pending: it is neither answered nor failed. Any
  // step below that waited for a new script would hang until the timeout.
  await page.route('**/*.js', () => undefined);
  await button(dialog, 'Paste').click();
  await expect(dialog.getByRole('textbox')).toHaveValue('4 Shock');

  // The wait starts before the click, since an event that came earlier would be missed. It is
  // awaited further down.
  const choosing = page.waitForEvent('filechooser');
  await button(dialog, 'Open file').click();
  const file = { name: 'deck.txt', mimeType: 'text/plain', buffer: Buffer.from('2 Opt\r\n') };
  await (await choosing).setFiles(file);
  // The \r\n of the file has become a plain \n.
  await expect(dialog.getByRole('textbox')).toHaveValue('2 Opt\n');
});
