/*
 * Plays the game table alone, with mouse and with touch, from the first hand to a reload. The two
 * longer tests run on three devices and go through the same helper, which taps, drags and reads
 * card names, so their steps hold for both kinds of input. They are one continuous game each: a
 * later check depends on where earlier steps left the cards. Two further tests cover a second deck
 * played by keys and the messages for a deck that cannot be shown.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type Server, SIZES, test } from '../support';
import { storedText } from '../support/account';
import { serverDecks } from '../support/deck-editor';
import { actionMenu } from '../support/drivers';
import { gameTable, pointerOf, pointOf } from '../support/game-table';

/**
 * Forty cards with few names, so that the cards which the tests ask for turn up often.
 */
const MAIN = { Mountain: 16, 'Evolving Wilds': 8, 'Krenko, Mob Boss': 8, 'Lightning Bolt': 8 };

async function openTable(page: Page, server: Server): Promise<void> {
  const decks = serverDecks(server, await server.signUp());
  await page.goto(`/simulate/deck/${await decks.create({ name: 'Goblins' }, { main: MAIN })}`);
}

/**
 * The viewport and touch settings go to the browser, and hasTouch also tells the table helper
 * which kind of pointer to use.
 */
const DEVICES = {
  'a desktop': { viewport: SIZES.desktop, hasTouch: false },
  'a phone': { viewport: SIZES.phone, hasTouch: true, isMobile: true },
  'a phone held sideways': {
    viewport: { width: 844, height: 390 },
    hasTouch: true,
    isMobile: true,
  },
};

test.use({ reducedMotion: 'reduce' });

for (const [device, options] of Object.entries(DEVICES)) {
  test.describe(`on ${device}`, () => {
    test.use(options);
    const isTouch = options.hasTouch;

    test('a game is played from the mulligan on, and outlives a reload', async ({
      page,
      server,
    }) => {
      test.slow();
      await openTable(page, server);
      const table = gameTable(page, { isTouch });
      const { button, cards } = table;
      await button('Mulligan').click();
      // A mulligan draws seven again, and one card must be put back before a hand of six can be
      // kept. Tapping a card below moves it to the mulligan pile and so unlocks the button.
      await expect(button('Keep 6')).toBeDisabled();
      await table.tap(cards('active').first());
      await expect(cards('mulligan')).toHaveCount(1);
      await table.keep();

      await table.tap(await table.inHand('Evolving Wilds'));
      await table.act(cards('mana').first(), 'Ability: Search Library for a Land card');
      // The class picks the modal that is open at present, as others may be in the document.
      const picker = page.locator('ion-modal.show-modal');
      await picker.getByText('Mountain').first().click();
      await picker.getByRole('button', { name: /^Continue/ }).click();
      await expect(cards('mana', 'Mountain')).toHaveCount(1);
      // The land that searched is spent, so it must have moved to the graveyard while the one it
      // found took its place.
      await expect(cards('graveyard', 'Evolving Wilds')).toHaveCount(1);

      await table.tap(await table.inHand('Krenko'));
      // A card that is not a land waits on the stack after it is played, and a tap there brings it
      // into play.
      await table.tap(cards('stack').first());
      await table.act(cards('interactive').first(), /^Ability: Create Goblin/);
      // Krenko and one token make two. Undo takes the token away, and redo must bring it back,
      // since the reload at the end expects both.
      await expect(cards('interactive')).toHaveCount(2);
      await button('UNDO').click();
      await expect(cards('interactive')).toHaveCount(1);
      await button('REDO').click();
      await table.tap(cards('mana').first());
      await expect(cards('mana').locator('.turned')).toHaveCount(1);
      await expectAccessible(page, 'qv-decklist-simulate');

      await button('NEXT').click();
      // The next turn untaps the lands, so the one that was turned above is upright again.
      await expect(cards('mana').locator('.turned')).toHaveCount(0);
      await table.zone('Library').click();
      await button('SCRY').click();
      await button('2').click();
      // Cards lying face down have the text Card image. Looking at two must reveal exactly two,
      // even when more of the library is shown.
      await expect(cards('active').locator('img:not([alt="Card image"])')).toHaveCount(2);

      // The game is saved shortly after a step. Reloading before the last entry is in the storage
      // would restore an older state and make the checks below depend on timing.
      await expect.poll(() => storedText(page)).toContain('Looked at the top 2 cards');
      await page.reload();
      await page.getByRole('button', { name: 'Dismiss' }).click();
      expect(await table.names('interactive')).toEqual(['Krenko, Mob Boss', 'Goblin']);
      // The label is shorter where room is scarce, so both Turn 1 and T-1 are accepted.
      await expect(button(/^(Turn |T-)1$/)).toBeVisible();
    });

    test('cards are dragged within rows, between them and onto the piles', async ({
      page,
      server,
    }) => {
      test.slow();
      await openTable(page, server);
      const table = gameTable(page, { isTouch });
      const { cards, grid, drag, names } = table;
      await table.keep();
      // Worked out anew for each drop, because the row changes as cards arrive. The point lies
      // near the far end, so a card is added behind the others.
      const freeArea = () => pointOf(grid('interactive'), 0.9);
      await drag(await table.inHand('Krenko'), await freeArea());
      await drag(await table.inHand('Mountain'), await freeArea());
      await drag(await table.inHand('Lightning Bolt'), await freeArea());
      expect(await names('interactive')).toEqual([
        'Krenko, Mob Boss',
        'Mountain',
        'Lightning Bolt',
      ]);
      // Dropping the first card on the second moves it one place on: Krenko, Mountain, Bolt
      // becomes Mountain, Krenko, Bolt.
      await drag(cards('interactive').first(), await pointOf(cards('interactive').nth(1)));
      expect(await names('interactive')).toEqual([
        'Mountain',
        'Krenko, Mob Boss',
        'Lightning Bolt',
      ]);
      await drag(cards('interactive').first(), grid('mana'));
      expect(await names('mana')).toEqual(['Mountain']);

      // A release on no list is no drop, whichever list was passed last.
      await drag(cards('mana').first(), grid('exile'), table.root.locator('qv-table-toolbar'));
      expect(await names('mana')).toEqual(['Mountain']);

      let from = 'mana';
      // One Mountain wanders through the piles, each drop starting where the last one ended.
      // Checking both ends shows that the card was moved and not copied.
      for (const pile of ['reference', 'command', 'stack', 'graveyard', 'exile']) {
        await drag(cards(from).first(), grid(pile));
        expect([await names(from), await names(pile)]).toEqual([[], ['Mountain']]);
        from = pile;
      }

      const pointer = await pointerOf(page, isTouch);
      // Pressing and holding without movement must open the large image instead of starting a
      // drag.
      await pointer.down(await pointOf(cards('exile').first()));
      await expect(page.locator('qv-modal-card-image-viewer')).toBeVisible();
      await pointer.up();
      await page.keyboard.press('Escape');

      await drag(cards('exile').first(), grid('library'));
      // The drag passes over the library before it is released on the bottom. The first card went
      // on top, so the order can be read from both ends of the full list below.
      await drag(cards('interactive').first(), grid('library'), grid('bottom'));
      await table.zone('Library').click();
      await table.button('HIDE').click();
      await table.button('SCRY').click();
      await table.button('All cards').click();
      await expect(cards('active').first().locator('img')).toHaveAttribute('alt', /^Mountain/);
      await expect(cards('active').last().locator('img')).toHaveAttribute('alt', /^Krenko/);
      await drag(cards('active').first(), grid('battlefield'));
      await table.zone('Battlefield').click();
      // The card was dropped on the battlefield as a whole, and a land is put into the mana row
      // from there.
      await expect(cards('mana', 'Mountain')).toHaveCount(1);
    });
  });
}

test('a random deck plays against a second one, by keys', async ({ page }) => {
  await page.goto('/simulate');
  await page.getByRole('button', { name: 'Random deck' }).click();
  const table = gameTable(page);
  await table.keep();
  await table.button('Deck').click();
  await page.getByRole('button', { name: 'Meta' }).click();
  const picker = page.locator('ion-modal.show-modal');
  await picker.getByRole('option').first().click();
  await picker.getByRole('button', { name: /^Continue/ }).click();
  await expect(table.root.getByRole('heading', { name: /\[P-2\]$/ })).toBeVisible();
  await table.keep();

  // Space steps the phase, although a button was clicked last.
  await table.button('P-1').click();
  for (const phase of ['UPKEEP', 'DRAW', 'MAIN 1', 'COMBAT', 'MAIN 2', 'END']) {
    await page.keyboard.press('Space');
    await expect(table.phase).toHaveText(phase);
  }
  // Seven cards were kept and one was drawn in the draw phase. The seventh press of the key then
  // passes the turn to P-2, whose hand still holds seven.
  await expect(table.cards('hand')).toHaveCount(8);
  await page.keyboard.press('Space');
  await expect(table.button('P-2')).toHaveAttribute('aria-pressed', 'true');
  await expect(table.cards('hand')).toHaveCount(7);

  await table.button('P-2').click({ button: 'right' });
  await actionMenu(page).choose('Remove deck');
  await expect(table.button('NEXT')).toBeVisible();
  // The eight cards are those of P-1, so removing the second deck returns to the first game
  // without resetting it.
  await expect(table.cards('hand')).toHaveCount(8);
});

test('a deck that is out of reach is not called private', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_FAILED/);
  const alert = gameTable(page).root.getByRole('alert');
  // The same function must be passed to unroute later, since a route is found again by the matcher
  // it was set with.
  const decks = (url: URL) => /^\/api\/.*decks/.test(url.pathname);
  await page.route(decks, (route) => route.abort());
  // The deck is created through the server helper and not by the page, so the aborted requests do
  // not stand in its way.
  await openTable(page, server);
  await expect(alert).toContainText('The deck could not be loaded.');
  await page.unroute(decks);
  // A random id belongs to no deck, and with the route lifted the server itself gives the answer.
  // Only then may the message speak of a private deck.
  await page.goto(`/simulate/deck/${crypto.randomUUID()}`);
  await expect(alert).toContainText('This deck does not exist, or it is private.');
});
