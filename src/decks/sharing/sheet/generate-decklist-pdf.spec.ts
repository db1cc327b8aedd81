/*
 * Checks the sheet from both ends: how entries are dealt out to pages, and what a PDF reader finds
 * in the finished file. The decks are built with numbered names, turned into bytes and read back
 * as the texts of each page, so the assertions depend on what was really written and not on calls
 * to jsPDF.
 */
import { getDocumentProxy } from 'unpdf';
import { buildCard, buildFace } from '#cards/core/testing';
import type { User } from '#core';
import { buildPopulatedEntry } from '#decks/core/testing';
import { deckSplitPDFPages } from './deck-split-pdf-pages';
import { deckToPdf } from './generate-decklist-pdf';

const entries = (count: number, prefix: string) =>
  Array.from({ length: count }, (_, n) =>
    buildPopulatedEntry(buildCard({ name: `${prefix} ${n}` })),
  );

// The PDF reader needs streams, which the simulated window lacks.
beforeEach(async () => {
  vi.stubGlobal('ReadableStream', (await vi.importActual('node:stream/web'))['ReadableStream']);
});

/** The texts of each page. */
async function read(bytes: ArrayBuffer) {
  const pdf = await getDocumentProxy(new Uint8Array(bytes));
  const pages = Array.from({ length: pdf.numPages }, async (_, index) => {
    const { items } = await (await pdf.getPage(index + 1)).getTextContent();
    // Skips items that carry no text and those that are blank.
    return items.flatMap((item) => ('str' in item && item.str.trim() ? item : []));
  });
  return Promise.all(pages);
}

// A page holds 32 + 29 = 61 main entries, or 32 + 12 = 44 above a sideboard of up to 15. So 44 and
// 8 share a page, while a 45th main entry sends the sideboard to a page of its own. An empty deck
// gives no page.
it.each([
  [0, 0, ''],
  [44, 8, '44+8'],
  [45, 1, '45+0 0+1'],
  [106, 1, '61+0 45+0 0+1'],
  [122, 0, '61+0 61+0'],
  [30, 20, '30+0 0+15 0+5'],
])('splits %i and %i entries into the pages "%s"', (main, sb, pages) => {
  const split = deckSplitPDFPages({ main: entries(main, 'Main'), sb: entries(sb, 'Side') });
  expect(split.map((page) => `${page.main.length}+${page.sb.length}`).join(' ')).toBe(pages);
});

it('prints every entry once, and the whole totals and the right heading on each page', async () => {
  const deck = { name: 'Burn', main: entries(106, 'Main'), sb: entries(1, 'Side') };
  const user = { profile: { name: 'Éowyn of Rohan' } } as User;
  const pages = (await read(deckToPdf(deck, user))).map((page) => page.map(({ str }) => str));

  const cards = pages.flat().filter((text) => /^(Main|Side) \d/.test(text));
  expect(cards.sort()).toEqual([...deck.main, ...deck.sb].map(({ name }) => name).sort());
  // Compares whole texts, so "Main Deck Continued:" does not count as "Main Deck:".
  expect(pages.map((page) => page.includes('Main Deck:'))).toEqual([true, false, false]);
  expect(pages.map((page) => page.includes('Sideboard:'))).toEqual([false, false, true]);
  for (const page of pages) {
    // "É" is in the standard fonts' character set, so the name is written as text that the reader
    // can find, and not as an image.
    expect(page).toEqual(expect.arrayContaining(['106', 'Burn', 'Éowyn', 'of Rohan']));
  }
});

it('shrinks a long name to its line, and shortens one of two faces to the front', async () => {
  const name = 'Our Market Research Shows That Players Like Really Long Card Names';
  const faces = ['Delver of Secrets', 'Insectile Aberration'];
  // The joined name has 41 characters, above the limit of 35.
  const delver = { name: faces.join(' // '), card_faces: faces.map((name) => buildFace({ name })) };
  const main = [{ name }, delver].map((card) => buildPopulatedEntry(buildCard(card)));
  const [page = []] = await read(deckToPdf({ main }));
  expect(page.find(({ str }) => str === name)?.width).toBeLessThan(190);
  expect(page.map(({ str }) => str)).toContain('Delver of Secrets');
});
