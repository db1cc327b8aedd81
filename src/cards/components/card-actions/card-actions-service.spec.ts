/*
 * Checks the text, link and JSON made from a card, then the menus that offer them. The menu tests
 * run on a bench with fake overlays and a fake device: they open a menu through the service, read
 * its labels or press an entry, and look at what reached the device or which toast came up. The
 * tags given to the bench stand for the platform, on which the entries and the ways to export
 * depend.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { buildCard, buildFace } from '#cards/core/testing';
import { AppConstants } from '#core';
import { signIn } from '#core/testing';
import { DownloadService, ImageActionsService } from '#shell/services';
import { menuBench } from '../testing/menu-bench';
import { CardActionsService } from './card-actions-service';
import { CardExportService } from './card-export-service';
import { cardToDetailURL, cardToText, cardToTitle } from './card-text';
import { cardToJSON } from './card-to-json';

const RULE = `\n${'-'.repeat(30)}\n`;
const bolt = buildCard({
  name: 'Lightning Bolt',
  mana_cost: '{R}',
  type_line: 'Instant',
  oracle_text: 'Deal 3.',
  set_code: 'lea',
  collector_number: '161',
  rulings: [{ date: '2020-01-01', text: 'It hurts.' }],
});
/**
 * Each face tests a rule of its own. Day has a power of "0", which must be printed although it is
 * zero, and a loyalty that must not be, as it is a creature. Night is a planeswalker, so its
 * loyalty is shown. It alone is given images here, one of them an SVG.
 */
const twoFaced = buildCard({
  id: 'id',
  name: 'Ach! Hans, Run!',
  card_faces: [
    buildFace({ name: 'Day', mana_cost: '{W}', power: '0', toughness: '2', loyalty: '9' }),
    buildFace({
      name: 'Night',
      type_line: 'Planeswalker',
      loyalty: '4',
      flavor_text: 'Hush.',
      image_uris: { art_crop: 'https://img.test/back-art.jpg', large: '/drawn.svg' },
    }),
  ],
});

describe('a card as text', () => {
  it.each([
    [bolt, {}, 'Lightning Bolt — {R}\n\nInstant\n\nDeal 3.\n\n'],
    [
      bolt,
      { includeTitle: false, includeRulings: true },
      `Instant\n\nDeal 3.\n\n${RULE}Rulings:\n2020-01-01: It hurts.\n`,
    ],
    [
      twoFaced,
      { includeTitle: false, includeRulings: true },
      `${RULE}Day — {W}\nCreature — Bear\n\n0 / 2\n\n${RULE}Night\nPlaneswalker\n\nLoyalty: 4\n\nHush.\n\n`,
    ],
    [null, {}, ''],
  ])('writes case %#', (card, options, text) => expect(cardToText(card, options)).toBe(text));

  it('has a title with both names, and a path to its details', () => {
    // The flavor name leads, and the real name follows in brackets.
    expect(cardToTitle({ ...bolt, flavor_name: 'Zap' })).toBe('Zap [Lightning Bolt] — {R}');
    expect(cardToDetailURL(bolt)).toBe(
      '/cards/sets/lea(detail:cards/details/lea/161/lightning-bolt)',
    );
  });

  // Covers nested objects and arrays too, as the entry hides such keys in `details` and in a face.
  it('leaves prices, links, streams and private keys out of its JSON, at every depth', () => {
    const entry = {
      name: 'A',
      _key: 1,
      prices: {},
      owned$: 1,
      streams: [of(1), 2],
      details: { priceAcquired: 3, notes: 'n' },
      card_faces: [{ name: 'F', image_uris: {} }],
    };
    const kept = {
      name: 'A',
      streams: [null, 2],
      details: { notes: 'n' },
      card_faces: [{ name: 'F' }],
    };
    expect(cardToJSON(entry)).toBe(JSON.stringify(kept, null, 2));
  });
});

describe('the card menu', () => {
  it('stops its tap at once, and offers a visitor in a browser the plain entries', async () => {
    const { menu } = await menuBench();
    // An event that is not cancelable would never report `defaultPrevented`.
    const tap = new Event('click', { cancelable: true });
    // A link for the etched version alone does not bring up "Buy", as the labels below show.
    const etchedOnly = { ...bolt, purchase_uris: { tcgplayer_etched: 'https://shop.test' } };
    // Awaited only after the check: the tap must be stopped before the menu's code has loaded, not
    // at some point later.
    const shown = TestBed.inject(CardActionsService).showCardMenu(etchedOnly, tap);
    expect(tap.defaultPrevented).toBe(true);
    await shown;
    expect((await menu()).labels).toEqual(['Share Image', 'Share', 'Download', 'Cancel']);
  });

  it('has everything for an admin in a shell, and shares the card with its link', async () => {
    const { menu, choose, device, events } = await menuBench(['ios', 'mobile', 'capacitor']);
    await signIn({ role: 'admin' });
    const card = { ...bolt, purchase_uris: { cardmarket: 'https://shop.test' } };
    await TestBed.inject(CardActionsService).showCardMenu(card, null, {
      buttons: [{ text: 'Own' }],
    });
    // The caller's "Own" stands before the entries that each card has, but after the link to the
    // site.
    expect((await menu()).labels).toEqual([
      `Open on ${AppConstants.APP_DOMAIN}`,
      ...[
        'Own',
        'Share Image',
        'Share',
        'Copy UUID',
        'Copy Oracle ID',
        'Buy',
        'Download',
        'Cancel',
      ],
    ]);
    await choose('Share');
    // The title has a field of its own, so the text leaves it out and begins with the type line.
    expect(device.share.share).toHaveBeenCalledWith({
      title: 'Lightning Bolt — {R}',
      text: 'Instant\n\nDeal 3.\n\n\n\nShared via Quivane MTG',
      url: AppConstants.APP_URL + cardToDetailURL(bolt),
      dialogTitle: 'Share card',
    });
    expect(events()).toEqual([
      'actions-menu-show card-actions Lightning Bolt',
      'share-social card-actions Lightning Bolt',
    ]);
  });
});

describe('CardExportService', () => {
  it('copies within the tap, and says when the clipboard refuses', async () => {
    const { menu, device, overlays } = await menuBench();
    vi.spyOn(console, 'error').mockReturnValue();
    // The clipboard is called and then refuses, so the test sees both the text handed over and the
    // message about the failure.
    device.clipboard.write.mockRejectedValue(new Error('denied'));
    await TestBed.inject(CardExportService).showDownloadMenu(bolt);
    await (await menu()).press('Copy JSON to clipboard');
    expect(device.clipboard.write).toHaveBeenCalledWith({ string: cardToJSON(bolt) });
    expect((await overlays.top('toast')).message).toMatch(/^Could not copy JSON/);
  });

  it("saves the menu's face under a name that fits the image, and says when there is none", async () => {
    const { choose, overlays } = await menuBench();
    const save = vi.spyOn(TestBed.inject(ImageActionsService), 'downloadImage').mockResolvedValue();
    // Face 1 has an image of both kinds. Face 0 has no art, so the third round must end in a toast
    // and save nothing.
    for (const [face, kind] of [
      [1, 'Art'],
      [1, 'Full'],
      [0, 'Art'],
    ] as const) {
      await TestBed.inject(CardExportService).showDownloadMenu(twoFaced, face);
      await choose(`Save as Image (${kind})`);
    }
    // The ending follows the image's address: the art is a JPEG, the full image an SVG. Two
    // entries for three rounds show that the missing image was never passed on.
    expect(save.mock.calls.map(([url, name]) => [url.match(/back-art|drawn/)?.[0], name])).toEqual([
      ['back-art', 'card-ach-hans-run--id.jpeg'],
      ['drawn', 'card-ach-hans-run--id.svg'],
    ]);
    expect((await overlays.top('toast')).message).toBe('This card has no such image.');
  });

  // The number is how often saving is tried. An installed web app on a phone goes straight to
  // sharing, with 0 attempts, while a phone's browser tries once, fails and then shares.
  it.each([
    [['mobile', 'pwa'], 0],
    [['mobile'], 1],
  ] as const)('shares the JSON where it cannot be saved: %s', async (tags, attempts) => {
    const { device } = await menuBench([...tags]);
    const save = vi.spyOn(TestBed.inject(DownloadService), 'download').mockImplementation(() => {
      throw new Error('no room');
    });
    await TestBed.inject(CardExportService).downloadJson(bolt);
    expect(save).toHaveBeenCalledTimes(attempts);
    expect(device.share.share.mock.lastCall?.[0].text).toBe(cardToJSON(bolt));
  });
});
