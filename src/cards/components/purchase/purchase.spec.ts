/*
 * Runs the purchase menus through the service that the app calls, up to the browser, the posted
 * form or the alert at the end. The bench supplies the platform, the overlays and the tracked
 * events, so a test opens a menu, chooses an entry by its label and looks at what left the app.
 * The ranking of offers and the vendors' links are tested directly, without a menu. In the bulk
 * tests a helper also replaces the card search and, outside the native shell, the posting of
 * forms.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { of } from 'rxjs';
import { type Card, type CardLike, CardSearchClient } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { AppConstants, Environment, PlatformService } from '#core';
import { BrowserService } from '#shell/services';
import { CardActionsService } from '../card-actions';
import { menuBench } from '../testing/menu-bench';
import { bestOffer, cardOffers } from './card-offers';
import type { BulkPurchaseOptions } from './purchase-options';
import { VendorPages } from './vendor-pages';

const link = (name: string) => `https://shop.test/${name}`;
/**
 * The platform tags of a native app, where the limits on the length of a list apply.
 */
const SHELL: Platforms[] = ['android', 'mobile', 'capacitor'];
const SELL = 'Sell on Card Kingdom';

describe('the purchase menu of a card', () => {
  it('lists the offered vendors with their prices, and opens the chosen link', async () => {
    const { menu, choose, device } = await menuBench();
    // The prices hit the special cases: a ticket price of 0 has to give way to the foil one, the
    // etched link must take the etched 7 and not the plain 1, and TCGplayer has a link but no
    // price.
    const card = buildCard({
      purchase_uris: {
        cardhoarder: link('a'),
        cardkingdom_etched: link('b'),
        cardmarket: link('c'),
        tcgplayer: link('d'),
      },
      prices: {
        scryfall: { tix: 0, tix_foil: 0.4 },
        cardkingdom: { usd: 1, usd_etched: 7 },
        summary: { updated: '2024-01-10T09:00:00Z' },
      },
    });
    // Cardmarket has a link but is left out here, so it must be missing from the labels.
    const showVendors = ['cardhoarder', 'cardkingdom', 'tcgplayer'] as const;
    await TestBed.inject(CardActionsService).showPurchaseMenu(card, null, { showVendors });
    const { labels, options } = await menu();
    expect(labels).toEqual([
      'Buy on Cardhoarder — 0.4 tix',
      'Buy on Card Kingdom — $7.00 — Etched',
      'Buy on TCGplayer',
      'Cancel',
    ]);
    // The age is counted from the current time, so this text depends on the clock of the bench.
    expect(options.subHeader).toBe('Market prices updated: 3 hours ago.');
    await choose(labels[1]!);
    expect(device.browser.open).toHaveBeenCalledWith({ url: link('b'), windowName: '_system' });
  });

  // A card without links still opens a menu, so that the user gets an answer and can close it.
  it('says so when nobody sells the card', async () => {
    const { menu } = await menuBench();
    await TestBed.inject(CardActionsService).showPurchaseMenu(buildCard({}));
    const { labels, options } = await menu();
    expect([options.subHeader, labels]).toEqual([
      'No vendor is known to sell this card.',
      ['Cancel'],
    ]);
  });

  // The columns are Card Kingdom's price, TCGplayer's price and the expected vendor. A 0 means
  // unknown: an unknown price at TCGplayer never beats a known one, but an unknown price at Card
  // Kingdom gives way.
  it.each([
    [2, 1.5, 'tcgplayer'],
    [2, 2.5, 'cardkingdom'],
    [2, 0, 'cardkingdom'],
    [0, 2.5, 'tcgplayer'],
  ])('at %d against %d recommends %s', (usd, market, vendor) => {
    const offers = cardOffers({
      purchase_uris: { cardkingdom: link('a'), tcgplayer: link('b') },
      prices: { cardkingdom: { usd }, tcgplayer: { prices: { market } } },
    });
    expect(bestOffer(offers)?.vendor).toBe(vendor);
  });
});

it('links to the vendors with the partner ids', () => {
  // Only the partner ids are replaced, with short values that are easy to find in the links; the
  // other settings are those of the environment.
  const pages = new VendorPages({
    ...Environment.vendors,
    CARDHOARDER_AFFILIATE: 'ch',
    CARDKINGDOM_PARTNER: 'ck',
    TCGPLAYER_PARTNER: 'tp',
  });
  // The ampersand in the reference and the space in the list have to arrive encoded, or they would
  // break the query apart.
  const urls = [
    pages.cardhoarderUpload({ reference: 'a&b', id: '1', rental: true }),
    pages.cardKingdomBuilder('1 A'),
    pages.cardKingdomSellCart(),
    pages.tcgplayerMassEntry('1 A'),
  ];
  // The pattern cuts off scheme and host, so the test covers only paths and queries.
  expect(urls.map((url) => url.replace(/^https:..[^/]+/, ''))).toEqual([
    '/decks/upload?is_rental=1&ref=rent,deck,a%26b,1&utm_campaign=affiliate&utm_source=ch&utm_medium=deck&affiliate_id=ch',
    '/builder?bulk=true&partner=ck&utm_source=ck&utm_medium=affiliate&utm_campaign=ck&c=1%20A',
    '/sellcart/load_json?partner=ck&utm_source=ck&utm_medium=affiliate&utm_campaign=ck',
    '/massentry?productline=Magic&partner=tp&utm_campaign=affiliate&utm_medium=tp&utm_source=tp&c=1%20A',
  ]);
});

describe('the bulk menu', () => {
  // Opens the bulk menu on the given platform. The catalogue is what the card search returns when
  // ids have to be looked up, and is empty unless a test needs it.
  async function open(
    cards: CardLike[],
    tags: Platforms[],
    options?: BulkPurchaseOptions,
    catalogue: Card[] = [],
  ) {
    const bench = await menuBench(tags);
    vi.spyOn(TestBed.inject(CardSearchClient), 'getAllCards').mockReturnValue(of(catalogue));
    // The tag 'ios' without the native shell stands for Safari, which has tests of its own below.
    vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(tags.includes('ios'));
    const post = vi.spyOn(TestBed.inject(BrowserService), 'openWindowWithPost');
    // In the native shell the real method runs, so that its limits can be tested; elsewhere
    // nothing is really posted.
    if (!tags.includes('capacitor')) post.mockResolvedValue();
    await TestBed.inject(CardActionsService).showBulkPurchaseMenu(cards, {
      showSellOptions: true,
      ...options,
    });
    // The form is read through a function because it is sent only after a test has chosen an
    // entry.
    return { ...bench, post, form: () => post.mock.lastCall?.[0].formData };
  }
  // Each card has its own id and an online id of six digits, so no entries merge and each one
  // gives a line in the form.
  const many = (length: number) =>
    Array.from({ length }, (_, n) => buildCard({ id: `c${n}`, quantity: 1, mtgo_id: 100_000 + n }));
  // The labels are grouped by how the list travels, since the two groups drop out at different
  // lengths.
  const FORMS = ['Buy on Cardhoarder', 'Rent on Cardhoarder', SELL];
  const LINES = ['Buy on Card Kingdom', 'Buy on TCGplayer'];
  const WEBSITE = `Continue on ${AppConstants.APP_DOMAIN}`;

  // The rows stand on both sides of the limits: 200 entries still fit a form in the shell and 201
  // don't, and 2000 are one too many for lines as well. A desktop browser has no such limit.
  it.each<[number, Platforms[], string[]]>([
    [2000, ['desktop'], [...FORMS, ...LINES]],
    [200, SHELL, [...FORMS, ...LINES]],
    [201, SHELL, [WEBSITE, ...LINES]],
    [2000, SHELL, [WEBSITE]],
  ])('offers what can carry %i entries on %s', async (count, tags, labels) => {
    const { menu } = await open(many(count), tags);
    expect((await menu()).labels).toEqual([...labels, 'Cancel']);
  });

  it('only counts the request for an empty list', async () => {
    const { overlays, events } = await open([], ['desktop'], { trackingLabel: 'modern' });
    expect(overlays.created).toEqual([]);
    // An event reads as its name, category and label; the category is the default one.
    expect(events()).toEqual(['bulk-purchase-menu-show card-actions modern']);
  });

  it('names the sets for TCGplayer when the versions matter', async () => {
    const cards = [
      buildCard({ name: 'R&D', quantity: 4, set_code: 'm10' }),
      buildCard({ name: 'B' }),
    ];
    // The sets appear in the list only because of this option.
    const { choose, device } = await open(cards, ['desktop'], { strictVersions: true });
    await choose('Buy on TCGplayer');
    const url = new URL(device.browser.open.mock.lastCall![0].url);
    // The ampersand in the first name must survive, or the list would end there. The second card
    // has no quantity and goes out as 0, with the set that the builder gives it.
    expect(url.searchParams.get('c')).toBe('4 R&D [m10]||0 B [tst]');
  });

  // Neither copy of A has an online id, so the id 77 has to come from another printing with the
  // same name. The paper card finds no match and gets no line, and the numbering of the fields has
  // no gap.
  it('sends Cardhoarder each zone with its own quantity, and looks up missing ids', async () => {
    const main = [
      buildCard({ name: 'A', quantity: 3 }),
      buildCard({ name: 'Paper only', quantity: 1 }),
    ];
    const sb = [buildCard({ name: 'A', quantity: 1 })];
    const online = buildCard({ name: 'A', id: 'other-printing', mtgo_id: 77 });
    // Any zone other than the main deck is answered with the sideboard; the form asks for these
    // two only.
    const getZoneFn = (zone: string) => (zone === 'main' ? main : sb);
    const { choose, form } = await open([...main, ...sb], ['desktop'], { getZoneFn }, [online]);
    await choose('Buy on Cardhoarder');
    expect(form()).toEqual({
      utf8: '✓',
      'data[Deck][optimize]': 0,
      'data[Deck][cards][0][id]': 77,
      'data[Deck][cards][0][quantity]': 3,
      'data[Deck][cards][0][is_sideboard]': 0,
      'data[Deck][cards][1][id]': 77,
      'data[Deck][cards][1][quantity]': 1,
      'data[Deck][cards][1][is_sideboard]': 1,
    });
  });

  // The menu counts entries, but the bridge is limited by the size of the form. With 200 entries
  // the menu still offers Cardhoarder, and the hand-off then has to refuse.
  it('says that a list is too long for the form bridge', async () => {
    const { choose, overlays, device } = await open(many(200), SHELL);
    await choose('Buy on Cardhoarder');
    expect((await overlays.top('alert')).options.header).toBe('List too long');
    expect(device.browser.open).not.toHaveBeenCalled();
  });

  it('sells each entry as its own finish, and lists the others with their names escaped', async () => {
    // Four cases: a foil without ids that is looked up, a card with both ids and no chosen finish,
    // an etched card, and a foil that has only the id of its plain version.
    const cards = [
      buildCard({ name: 'Looked up', quantity: 2, details: { finish: 'foil' } }),
      buildCard({ quantity: 4, cardkingdom_id: 1, cardkingdom_foil_id: 2 }),
      buildCard({ quantity: 1, finishes: ['etched'], cardkingdom_etched_id: 3 }),
      buildCard({
        name: '<img src=x>',
        quantity: 3,
        cardkingdom_id: 4,
        details: { finish: 'foil' },
      }),
    ];
    // Has both ids, so the test can tell that the foil one is used.
    const found = buildCard({ name: 'Looked up', cardkingdom_id: 5, cardkingdom_foil_id: 6 });
    const { choose, form, overlays } = await open(cards, ['desktop'], {}, [found]);
    await choose(SELL);
    // The looked-up card comes last although it is first in the list. The fourth card is missing,
    // since its plain id would sell the wrong finish.
    const contents = [
      { id: 1, qty: 4 },
      { id: 3, qty: 1 },
      { id: 6, qty: 2 },
    ];
    expect(form()).toEqual({ json: JSON.stringify({ contents }), po_origin: 1, source: '' });
    const { message } = await overlays.top('alert');
    // The counts are of copies, not of entries: 7 of the 10 are sent, and the 3 copies of the last
    // card are left.
    expect(message).toMatch(
      /^Could not send 3 of 10 cards\. Please add individually on cardkingdom.com:/,
    );
    // The message is HTML, so a card name must appear as text and not become an element.
    expect(message).toContain('<td>3</td><td>&lt;img src=x&gt;</td><td>[tst]</td><td>[F]</td>');
  });

  // Safari blocks a window that isn't opened directly by a tap, and the lookup comes between the
  // tap and the form. The alert supplies a fresh tap.
  it('asks for a new tap in Safari before it opens Cardhoarder with cards that it looked up', async () => {
    const online = buildCard({ name: 'A', id: 'other-printing', mtgo_id: 77 });
    const cards = [buildCard({ name: 'A', quantity: 1 })];
    const { choose, overlays, post, settle } = await open(cards, ['ios', 'mobile'], {}, [online]);
    await choose('Buy on Cardhoarder');
    // Before the answer nothing may have been posted.
    expect(post).not.toHaveBeenCalled();
    await (await overlays.top('alert')).press('Continue');
    await settle();
    expect(post).toHaveBeenCalledOnce();
  });

  // The card has its own id, so nothing needs a lookup, and the sale still asks first. The columns
  // are the answer, the number of posts and the alerts left at the end.
  it.each([
    ['Cancel', 0, []],
    ['Continue', 1, ['Sent 1 card to CardKingdom buylist.']],
  ])('in Safari reports a sale only once it is sent: %s', async (answer, posts, reports) => {
    const card = buildCard({ quantity: 1, cardkingdom_id: 1 });
    const { choose, overlays, post, settle } = await open([card], ['ios', 'mobile']);
    await choose(SELL);
    // At this point the question is the only alert; a report beside it would claim a sale that may
    // still be cancelled.
    expect(overlays.showing('alert').map(({ options }) => options.header)).toEqual([
      'Continue on cardkingdom.com',
    ]);
    await (await overlays.top('alert')).press(answer);
    await settle();
    expect(post).toHaveBeenCalledTimes(posts);
    // After Cancel no alert is left, and after Continue only the report, so the question has
    // closed in both cases.
    expect(overlays.showing('alert').map(({ message }) => message)).toEqual(reports);
  });
});
