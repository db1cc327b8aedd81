/*
 * Tests sharing and saving of decks with the download and share services replaced by spies. Alerts
 * and toasts go through the overlay bench, so the tests answer questions as a user would. An
 * operation is therefore started without awaiting it, its alert is answered, and only then is its
 * promise awaited; awaiting it earlier would hang.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { menuBench } from '#cards/components/testing';
import { buildCard } from '#cards/core/testing';
import { AppConstants, PlatformService, type User } from '#core';
import { DecksService, joinCards, toCardTable } from '#decks/core';
import { buildDeck, buildEntry } from '#decks/core/testing';
import { DownloadService, ShareService } from '#shell/services';
import { DeckExporter } from '../texts';
import { DeckSharer } from './deck-sharer';

/**
 * The one card that can be loaded. Entries with another name count as missing once joined with
 * this table.
 */
const known = toCardTable([buildCard({ name: 'Bear' })]);
const deck = joinCards(buildDeck({ main: [buildEntry('Bear', 4)] }), known);
const URL = `${AppConstants.APP_URL}/decks/test-deck/deck`;

/**
 * Platform tags choose the simulated device; without any, the bench uses its default. `isSafari`
 * is false unless a test changes it.
 */
async function start(...tags: Platforms[]) {
  const bench = await menuBench(tags.length ? tags : undefined);
  return {
    ...bench,
    isSafari: vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(false),
    sharer: TestBed.inject(DeckSharer),
    download: vi.spyOn(TestBed.inject(DownloadService), 'download').mockResolvedValue(),
    share: vi.spyOn(TestBed.inject(ShareService), 'share').mockResolvedValue(),
  };
}

it('asks before it writes a deck whose cards could not all be loaded', async () => {
  const { sharer, overlays, download, share } = await start();
  const lost = buildEntry('Lost', 3);
  // Three copies are lost in main, command and maybe, yet the question speaks of 3: commanders
  // count as part of main, and the maybe zone is not counted here.
  const partial = joinCards(
    buildDeck({ main: [buildEntry('Bear'), lost], command: [lost], maybe: [lost] }),
    known,
  );

  const cancelled = sharer.downloadCSV(partial);
  const question = await overlays.top('alert');
  expect(question.message).toBe('3 cards could not be loaded. Continue without them?');
  await question.press('Cancel');
  await cancelled;
  expect(download).not.toHaveBeenCalled();

  // Text lists what was loaded, so main shows 1 card and not 4.
  const saved = sharer.downloadText(partial);
  await (await overlays.top('alert')).press('Continue');
  await saved;
  expect(download).toHaveBeenCalledWith(
    'quivane-test-deck-deck.txt',
    `Main (1)  \n1 Bear  \n\n${URL}`,
    {
      contentType: 'text/plain',
    },
  );

  // Links contain no cards, so the partial deck raises no question here.
  await sharer.shareLinks([partial, { id: 'x' }]);
  expect(share.mock.lastCall?.[0].text).toBe(
    `Test Deck (Modern): ${URL}\nUnnamed Deck: ${AppConstants.APP_URL}/decks/unnamed-deck/x`,
  );
});

it('hands out no link of a deck that was never saved to an account', async () => {
  const { sharer, overlays, download, share } = await start();
  const decks = TestBed.inject(DecksService);
  // Newly created decks belong to no account yet, which is what makes their links useless to
  // others.
  const [own, other] = [decks.createDeck({ name: 'Own' }), decks.createDeck({ name: 'Other' })];
  // Presses OK on the top alert and returns its message, so that one call both checks the notice
  // and lets the operation go on.
  const answer = async () => {
    const notice = await overlays.top('alert');
    await notice.press('OK');
    return notice.message;
  };
  // The methods are taken off the object, so `call` has to give them back their `this`.
  for (const hand of [sharer.shareLink, sharer.shareLinkQR, sharer.downloadLinkQR]) {
    const done = hand.call(sharer, own);
    expect(await answer()).toBe('Others can open the link once the deck is saved to your account.');
    await done;
  }
  const done = sharer.shareLinks([own, other]);
  expect(await answer()).toContain('2 decks');
  await done;
  expect([share, download].map(({ mock }) => mock.calls)).toEqual([[], []]);

  // One saved deck among the two is enough: the notice appears, and then the saved deck is shared
  // alone.
  const rest = sharer.shareLinks([own, deck]);
  await answer();
  await rest;
  expect(share.mock.lastCall?.[0].text).toBe(`Test Deck (Modern): ${URL}`);
  // The decklist itself can still be shared, but its URL is the site's. The cast is needed because
  // a created deck is not typed as populated.
  await sharer.share(own as typeof deck);
  expect(share.mock.lastCall?.[0].url).toBe(AppConstants.APP_URL);
});

it('shares what it cannot save, and says so when that fails too', async () => {
  const { sharer, overlays, download, share } = await start();
  vi.spyOn(console, 'warn').mockReturnValue();
  // A failed download leads to the share sheet with the same text, and no toast is expected yet.
  download.mockRejectedValue(new Error('Disk full'));
  await sharer.downloadArena(deck);
  expect(share).toHaveBeenCalledWith({ dialogTitle: 'Arena Deck Export', text: 'Deck\n4 Bear' });

  share.mockRejectedValue(new Error('Denied'));
  await sharer.downloadArena(deck);
  expect((await overlays.top('toast')).message).toBe('The file could be neither saved nor shared.');
});

// Here the share sheet is the first way and not a fallback, so the download spy must stay
// untouched.
it('makes no file in an installed web app on a phone', async () => {
  const { sharer, download, share } = await start('pwa', 'mobile');
  await sharer.downloadMagicWorkstation(deck);
  expect([download.mock.calls.length, share.mock.calls.length]).toEqual([0, 1]);
});

// A cancelled question is not a failure, so neither a file nor a toast may follow.
it("saves nothing, quietly, when Safari's question is cancelled", async () => {
  const { sharer, overlays, download, isSafari } = await start();
  isSafari.mockReturnValue(true);
  const done = sharer.downloadArena(deck);
  await (await overlays.top('alert')).press('Cancel');
  await done;
  expect([download.mock.calls, overlays.showing('toast')]).toEqual([[], []]);
});

it('prints the name only after a yes, and tells of a sheet that cannot be made', async () => {
  const { sharer, overlays } = await start();
  vi.spyOn(console, 'warn').mockReturnValue();
  // The rejection serves both checks: the arguments show which name was passed, and the toast
  // shows that the failure was reported.
  const write = vi.spyOn(TestBed.inject(DeckExporter), 'deckToPdf').mockRejectedValue('Offline');
  const user = { profile: { name: 'Ann Lee' } } as User;
  for (const answer of ['No', 'Yes']) {
    const done = sharer.downloadDeckSheet(deck, user);
    await (await overlays.top('alert')).press(answer);
    await done;
  }
  // "No" still makes a sheet, just without a player.
  expect(write.mock.calls.map(([, player]) => player)).toEqual([undefined, user]);
  expect((await overlays.top('toast')).message).toBe('The decksheet could not be made.');
});
