/*
 * Checks how an announcement from the server is shown, once for each of two styles. The reply is
 * replaced by a route, so the test decides on the style and the markup. Each run waits for the
 * announcement to arrive, examines the overlay and then dismisses it.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '../support';

/**
 * The message pairs harmless markup with an image that has a load handler. The bold text has to
 * come through, and the onload attribute must not.
 */
const NEWS = {
  id: 'spring',
  unified: true,
  title: 'Spring at Quivane',
  message: '<p>Binders have <b>shelves</b> now.</p><img alt="" src="icon.svg" onload="hacked = 1">',
  url: 'https://news.example.test/spring',
};

// The page's policy would block the handler by itself, and hide a sanitiser that lets it through.
test.use({ bypassCSP: true });

/** The check comes some eight seconds after the start. */
async function startWith(page: Page, announcement: object): Promise<void> {
  await page.route('**/content/announcements?*', (route) => route.fulfill({ json: announcement }));
  // goto returns long before the check is made, so the response is awaited too, and that wait has
  // to start before the navigation.
  await Promise.all([page.waitForResponse(/content\/announcements/), page.goto('/')]);
}

// Both styles carry the same content but differ in their role: an alert has to be announced as
// alertdialog, a page as dialog.
for (const [style, role] of [
  ['alert', 'alertdialog'],
  ['page', 'dialog'],
] as const) {
  test(`an announcement shows as ${style}, with its markup but not its scripts`, async ({
    page,
  }) => {
    await startWith(page, { ...NEWS, style, icon: 'megaphone' });
    await expect(page.getByRole(role, { name: NEWS.title })).toBeVisible();
    const overlay = page.locator('ion-alert, ion-modal');
    await expect(overlay.locator('b')).toHaveText('shelves');
    await expect(overlay.locator('img')).not.toHaveAttribute('onload');
    await expect(overlay.getByRole('button', { name: 'See more' })).toBeVisible();
    // Lets the opening animations end, because half-faded colours could fail the contrast check. A
    // cancelled animation rejects its promise, and allSettled accepts that as finished too.
    await overlay.evaluate((element) =>
      Promise.allSettled(element.getAnimations({ subtree: true }).map(({ finished }) => finished)),
    );
    await expectAccessible(page);
    await overlay.getByRole('button', { name: 'Ignore' }).click();
    await expect(overlay).toHaveCount(0);
  });
}
