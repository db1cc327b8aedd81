/*
 * Checks the list of preconstructed decks and the rating of how well two cards work together. The
 * first test searches the list, regroups it and opens a deck; the second carries one rating
 * through saving, editing, removal and undo, so each of its steps needs the state that the step
 * before has left.
 */
import { expect, expectAccessible, test } from '../support';
import { button, openAccount } from '../support/account';
import { choose, findCards } from '../support/catalogue';
import { actionMenu, searchBar } from '../support/drivers';

// This zone is behind UTC. A release day read as midnight UTC and shown in local time would slip
// from Fri Sep 26 to Thu Sep 25.
test.use({ timezoneId: 'America/Los_Angeles' });

test('precons are grouped, filtered and opened', async ({ page }) => {
  await page.goto('/cards/precons');
  const precons = page.locator('app-precons');
  // A locator is looked up afresh at each use, so this one follows the list when it is grouped
  // anew.
  const first = precons.locator('h2').first();
  await expect(first).toHaveText(/Vesper Rising Commander\s*Fri Sep 26 2025/);
  await expectAccessible(page, 'app-precons');

  await searchBar(precons).type('last light');
  // The search stays in place, so each way of grouping has to put the remaining decks under its
  // own kind of title.
  for (const [mode, title] of Object.entries({
    Colors: 'azorius',
    Format: 'vesper-rising-starter-kit',
    Date: 'Fri Sep 26 2025',
  })) {
    await choose(page, 'Group by', mode);
    await expect(first).toContainText(title);
  }
  await button(page, 'Actions for Last Light').click();
  await expect(actionMenu(page).sheet).toContainText('Last Light');
  await actionMenu(page).choose(/Cancel|Close/);
  await precons.getByRole('link', { name: /Last Light/ }).click();
  await expect(page).toHaveURL(/decks\/last-light/);
});

test('two cards are rated, and the rating is edited, removed and restored', async ({
  page,
  server,
}) => {
  const [card] = await findCards(server, 'name=Kiln Fiend');
  // The parentheses are Angular's notation for a second outlet: the card's details open beside the
  // list of cards.
  const url = `/cards(detail:cards/details/${card?.set_code}/${card?.collector_number}/x)`;
  await openAccount(page, await server.signUp());
  await page.goto(`${url}?segment=synergy`);
  // The filter bar has such a button too.
  await button(page.locator('qv-synergy-segment'), 'Add synergy').click();

  const rating = page.locator('app-cards-synergy-add');
  await searchBar(rating).submit('lava spike');
  await expect(rating.locator('qv-card-picker-list qv-card-list-item')).toHaveCount(1);
  // The list takes the keys only a moment after the field has given up the focus.
  await expect(async () => {
    // Both keys are repeated until the second slot is filled, since the first presses may be lost.
    for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key);
    await expect(button(rating, 'Empty slot 2')).toHaveCount(0, { timeout: 5000 });
  }).toPass();
  // Each press raises the score by one, from 0 to the +2 that the save button then names.
  for (const key of ['ArrowRight', 'ArrowRight']) await page.keyboard.press(key);
  await expectAccessible(page, 'app-cards-synergy-add');
  await button(rating, 'Save Synergy [+2]').click();
  await expect(button(rating, 'Add another')).toBeVisible();

  await rating.locator('ion-back-button').click();
  // Opening the saved score must bring the same +2 back into the form, ready to be saved again.
  await button(page, 'Score +2.0').click();
  await expect(button(rating, 'Save Synergy [+2]')).toBeEnabled();
  await rating.locator('ion-segment-button', { hasText: 'History' }).click();
  await button(rating, 'Remove').click();
  await expect(rating).toContainText('You have not saved any synergies');
  // The undo has to restore the removed rating itself, so the other card's name must reappear in
  // the history.
  await button(page, 'Undo').click();
  await expect(rating.locator('article')).toContainText('Lava Spike');
});
