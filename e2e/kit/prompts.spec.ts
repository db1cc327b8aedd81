/*
 * Checks alerts, toasts and sheets for literal text, focus and keys. Each sample button opens one
 * prompt, and the page adds each answer to `output`, so a key that is handled twice or by the
 * wrong prompt shows up there. Keys go to whatever has the focus, which is why `openAlert` waits
 * for it before a test presses any.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '../support';

/**
 * Rendered as HTML this would become an image, so the tests look for the text and for the absence
 * of any `img`.
 */
const NAME = '<img src=x onerror=alert(1)>';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Opens a sample and waits until Ionic has moved the focus into its alert. */
async function openAlert(page: Page, sample: string): Promise<void> {
  await button(page, sample).click();
  // A key pressed sooner would go to the button that opened the alert.
  await expect(page.locator('ion-alert :focus')).toHaveCount(1);
}

test.beforeEach(({ page }) => page.goto('/prompts'));

// The last value is the number of `b` elements expected: where it is 1, the message's own markup
// still works while the name within it stays text.
for (const [sample, overlay, bold] of [
  ['Confirmation', 'ion-alert', 0],
  ['Markup', 'ion-alert', 1],
  ['Toast', 'ion-toast', 0],
  ['Undoable', 'ion-toast', 1],
  ['Menu', 'ion-action-sheet', 0],
] as const) {
  test(`a name with markup in it shows literally: ${sample}`, async ({ page }) => {
    await button(page, sample).click();
    await expect(page.locator(overlay).getByText(NAME).first()).toBeVisible();
    await expect(page.locator(`${overlay} b`)).toHaveCount(bold);
    await expect(page.locator('img')).toHaveCount(0);
  });
}

test('Enter submits an entry from its focused field', async ({ page }) => {
  await button(page, 'Entry').click();
  await expect(page.getByRole('textbox')).toBeFocused();
  await page.getByRole('textbox').fill('Nine Small Fires');
  await page.keyboard.press('Enter');
  await expect(page.locator('output')).toHaveText('Nine Small Fires');
});

test('text typed while a prompt opens is kept whole', async ({ page }) => {
  // Text from an on-screen keyboard, just after Ionic has ended its animation and moved the focus.
  await page.evaluate(() => {
    // Focuses the field at once, but inserts the text in a later task, after the other listeners
    // of the event have run. `execCommand` changes the field as typing does, input event included.
    const type = () => {
      document.querySelector<HTMLElement>('.alert-input')?.focus();
      // eslint-disable-next-line @typescript-eslint/no-deprecated -- Nothing else types from a script.
      setTimeout(() => document.execCommand('insertText', false, '!'));
    };
    // Listens in the capture phase, so it runs before the listeners on the alert itself.
    document.addEventListener('ionAlertDidPresent', type, true);
  });
  await button(page, 'Entry').click();
  // Waits for the field to exist, not to be visible, so that typing starts while the alert is
  // still opening.
  await page.locator('ion-alert:not(.overlay-hidden) input').waitFor({ state: 'attached' });
  await page.keyboard.type('Fires');
  // Six characters in all: the letters of `Fires` in order, with the one `!` anywhere among them.
  // `Fi!res` passes, while `Fire!` has lost a letter and fails.
  await expect(page.getByRole('textbox')).toHaveValue(/^(?=.{6}$)!?F!?i!?r!?e!?s!?$/);
});

test('Escape closes a sheet while a toast shows', async ({ page }) => {
  await button(page, 'Menu').click();
  await expect(page.locator('ion-action-sheet')).toBeVisible();
  // The open sheet covers this button, so a real click would not reach it.
  await page.locator('ion-button', { hasText: 'Toast' }).dispatchEvent('click');
  await expect(page.locator('ion-toast')).toContainText('Added to');
  await page.keyboard.press('Escape');
  await expect(page.locator('ion-action-sheet')).toHaveCount(0);
  await expect(page.locator('ion-toast')).toHaveCount(1);
});

test('Enter on a focused Cancel cancels', async ({ page }) => {
  await openAlert(page, 'Confirmation');
  await expectAccessible(page);
  await button(page, 'Cancel').press('Enter');
  await expect(page.locator('output')).toHaveText('cancelled');
});

test('Enter reaches only the topmost alert, even when it is held', async ({ page }) => {
  await openAlert(page, 'Two');
  await expect(page.locator('ion-alert:not(.overlay-hidden)')).toHaveCount(2);
  await page.keyboard.down('Enter');
  await expect(page.locator('output')).toHaveText('upper');
  await expect(page.locator('ion-alert')).toHaveCount(1);
  // A second `down` without an `up` counts as a repeat of the held key. It must not answer the
  // alert that has just come to the top, which is left for `Cancel` below.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await button(page, 'Cancel').click();
  await expect(page.locator('output')).toHaveText('upper, cancelled');
});

test('a button whose handler is still running is not pressed again', async ({ page }) => {
  await openAlert(page, 'Slow');
  // Two keys and a click arrive in a row, yet the output has to name a single `sent`.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await button(page, 'Send').click();
  await expect(page.locator('output')).toHaveText('sent');
});

test('Escape cancels an entry and a confirmation', async ({ page }) => {
  for (const sample of ['Entry', 'Confirmation']) {
    await openAlert(page, sample);
    await page.keyboard.press('Escape');
    await expect(page.locator('ion-alert')).toHaveCount(0);
  }
  await expect(page.locator('output')).toHaveText('cancelled, cancelled');
});

test('a menu is used by the arrow keys', async ({ page }) => {
  await button(page, 'Menu').click();
  await expect(page.locator('ion-action-sheet:focus')).toBeVisible();
  // Up from the sheet itself goes to `Cancel`, and two steps down from there reach the entry that
  // reports `cloned`.
  await page.keyboard.press('ArrowUp');
  await expect(page.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(page.locator('output')).toHaveText('cloned');
});
