/*
 * Sets filters in the search options and compares the number of results in the page's heading with
 * what the back end finds for the same conditions. That way the expected numbers follow the card
 * data and are not written down here. The helpers open the options, pick values in a dialog and
 * check the heading; the tests add a reload, a reset, faulty input, a failing back end and touch.
 * Filters build on one another within a test, so the order of the steps matters.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { choose, FAILED_REQUEST, findCards } from '../support/catalogue';
import { selectable, typeText } from '../support/drivers';

const OPTIONS = 'app-cards-search-options';
const DIALOG = 'ion-modal.selectable-modal';

/**
 * Without the exact match, Playwright accepts any name that contains the text in any case, so
 * "Add" would also find a longer name that includes it.
 */
const button = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true });
const widget = (page: Page, name: string) =>
  page.locator(OPTIONS).getByRole('group', { name, exact: true });
const segment = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });
/**
 * The dialog is looked up from the page and not within the options, unlike the widgets that open
 * it.
 */
const dialog = (page: Page) => page.locator(DIALOG);
/**
 * Limited to the master side, so that a header in the detail pane beside it is not taken for that
 * of the results.
 */
const heading = (page: Page) => page.locator('app-cards [slot=master] qv-card-group-header');

/** The button also lets the filters take part in the search. */
async function openOptions(page: Page): Promise<void> {
  await page.goto('/cards');
  await button(page, 'Filters, off').click();
}

async function expectResults(page: Page, cards: unknown[]): Promise<void> {
  // An empty answer would make the comparison pointless, so the conditions must match some cards.
  expect(cards.length).toBeGreaterThan(0);
  // The pattern is tied to the start of the text: for 12 cards, "12 Search Results" fits and "112
  // Search Results" does not.
  await expect(heading(page)).toHaveText(new RegExp(`^\\s*${cards.length}\\s*Search Results`));
}

/**
 * The last parameter names the Playwright method used for each step, so the same path serves mouse
 * and touch. The wait at the end keeps the closing dialog from catching the next click.
 */
async function pick(page: Page, name: string, choices: string[], by: 'click' | 'tap' = 'click') {
  await selectable(widget(page, name)).open(by);
  for (const choice of choices) {
    await dialog(page).getByRole('checkbox', { name: choice })[by]();
  }
  await button(dialog(page), 'OK')[by]();
  await expect(dialog(page)).toHaveCount(0);
}

// Every change of a filter draws a new list of cards beside the options.
test.slow();

test('filters narrow the search, outlast a reload and are reset', async ({ page, server }) => {
  await openOptions(page);
  await pick(page, 'Colors', ['red', 'green']);
  // One condition with two values finds cards of either colour; the two separate conditions
  // further down must both hold, as the mode "All" demands.
  await expectResults(page, await findCards(server, 'colors=R,G'));
  await choose(page, 'Filter mode: Any', 'All');
  await expectResults(page, await findCards(server, 'colors=R', 'colors=G'));
  // The icon marks the tab that has active filters. Colours belong to the general ones, so the
  // advanced tab must not have it.
  await expect(segment(page, 'General').locator('ion-icon')).toBeVisible();
  await expect(segment(page, 'Advanced').locator('ion-icon')).toHaveCount(0);
  await expectAccessible(page, OPTIONS);

  await button(page, 'Remove G').click();
  await pick(page, 'Sets / Editions', ['Emberwake']);
  // With green removed, the red of the first filter and the set remain, and a card has to meet
  // both.
  const narrowed = await findCards(server, 'colors=R', 'set_code=emb');
  await expectResults(page, narrowed);
  await page.reload();
  await expect(button(page, 'Remove Emberwake')).toBeVisible();
  // A reload keeps the chosen filters but switches them off for the search, so they are switched
  // on again before the results are compared.
  await button(page, 'Filters, off').click();
  await expectResults(page, narrowed);

  await button(page, 'Reset').click();
  await button(page, 'Yes').click();
  await expect(page.locator('app-filter-chip')).toHaveCount(0);
  await expect(heading(page)).toContainText('All Cards');
  await button(page, 'Done').click();
  await expect(page).toHaveURL('/cards');
});

test('a range, a "No" and a collector number each filter', async ({ page, server }) => {
  await openOptions(page);
  await button(page, 'advanced filters').click();
  const knob = widget(page, 'Power').getByRole('slider').first();
  // Four presses move the lower end of the range to 4, which the back end knows as ">=4". The
  // first equals sign in the condition only separates the field from its value.
  for (let step = 0; step < 4; step++) await knob.press('ArrowRight');
  const conditions = ['card_faces.power=>=4'];
  await expectResults(page, await findCards(server, ...conditions));

  await button(page, 'Reprint: Select').click();
  await page.getByRole('radio', { name: 'No' }).click();
  // Added to the conditions so far, since every new filter narrows the results of the earlier
  // ones.
  conditions.push('reprint=false');
  await expectResults(page, await findCards(server, ...conditions));

  await button(page, 'Collector Number: Enter text').click();
  const field = page.getByRole('textbox', { name: 'Text' });
  // A comparison sign after the number is not understood. The field must report that and block the
  // button, while "<30" is accepted and empties the field for the next entry.
  await typeText(field, '30<');
  await field.press('Enter');
  await expect(field).toHaveAttribute('aria-invalid', 'true');
  await expect(button(page, 'Add')).toBeDisabled();
  await typeText(field, '<30');
  await button(page, 'Add').click();
  await expect(field).toHaveValue('');
  await button(dialog(page), 'Done').click();
  await expect(dialog(page)).toHaveCount(0);
  await expectResults(page, await findCards(server, ...conditions, 'collector_number=<30'));
  await expectAccessible(page, OPTIONS);

  // Clears the filters one at a time; only when none is left does the heading speak of all cards
  // again.
  for (const name of ['Power', 'Reprint', 'Collector Number']) {
    await button(page, `Clear ${name}`).click();
  }
  await expect(heading(page)).toContainText('All Cards');
});

test('texts are added, excluded and removed, and a double tap removes one', async ({ page }) => {
  await openOptions(page);
  await button(page, 'Text: Enter text').click();
  const field = page.getByRole('textbox', { name: 'Text' });
  const exclude = page.getByRole('switch', { name: 'Exclude' });
  // A leading exclamation mark is a short form for the switch: "!draw" turns it on, and turning it
  // off takes the mark away and leaves "draw".
  await typeText(field, '!draw');
  await expect(exclude).toBeChecked();
  await exclude.click();
  await expect(field).toHaveValue('draw');
  await field.press('Enter');
  await typeText(field, 'drew');
  await field.press('Enter');
  // Unlike the first word, this one is excluded after it was added, by the button of its own chip.
  await button(dialog(page), 'Exclude drew').click();
  await expect(dialog(page).locator('.excluded')).toContainText('drew');
  await expectAccessible(page, DIALOG);

  // The second click of the pair comes when the first chip may be gone and its neighbour in its
  // place. The list with one pattern requires that exactly one chip, "drew", is left.
  await button(dialog(page), 'Remove draw').dblclick();
  await expect(dialog(page).locator('app-filter-chip')).toHaveText([/drew/]);
  await button(page, 'Clear all').click();
  await expect(page.locator('app-filter-chip')).toHaveCount(0);
});

test('the help needs no back end, and the filters can be asked for again', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST);
  // Blocked before the page opens, so that even the first request for the values of the filters
  // fails.
  await page.route('**/cards/allowed_values', (route) => route.abort());
  await page.goto('/cards(detail:cards/search-options)?segment=help');
  await expect(page.getByRole('heading', { name: 'Card Text Symbols' })).toBeVisible();
  await expectAccessible(page, OPTIONS);

  // The help is shown without those values, but the general filters are built from them, so the
  // error appears only on this tab.
  await segment(page, 'General').click();
  const options = page.locator(OPTIONS);
  await expect(options.getByRole('alert')).toContainText('The request failed.');
  // The block is lifted first, because the button sends the same request once more.
  await page.unroute('**/cards/allowed_values');
  await button(options, 'Try again').click();
  await expect(widget(page, 'Colors')).toBeVisible();
});

test.describe('on a phone', () => {
  // Playwright refuses to tap in a context without touch, so the helpers' "tap" depends on this
  // setting.
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('a filter is set and cleared by touch', async ({ page, server }) => {
    await openOptions(page);
    await pick(page, 'Type', ['Instant'], 'tap');
    await expectResults(page, await findCards(server, 'card_faces.types=Instant'));
    await expectAccessible(page, OPTIONS);
    // Removing the only chip has to bring back the full list without a reset or a question.
    await button(page, 'Remove Instant').tap();
    await button(page, 'Done').tap();
    await expect(page).toHaveURL('/cards');
    await expect(heading(page)).toContainText('All Cards');
  });
});
