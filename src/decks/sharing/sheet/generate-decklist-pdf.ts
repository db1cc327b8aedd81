// This module brings jsPDF along, so it is loaded on demand. What jsPDF would load for drawing HTML
// and SVG is not bundled: see `externalDependencies` in angular.json.
import { jsPDF } from 'jspdf';
import { CardGroupSorter } from '#cards/core/pure';
import type { User } from '#core';
import { countZone, getNonToken, zoneOf } from '#decks/core/pure';
import type { Nil } from '#util';
import { deckSplitPDFPages } from './deck-split-pdf-pages';
import type {
  DecksheetDeck,
  DecksheetEntry,
  DecksheetOptions,
  DecksheetOutput,
  DecksheetPlayer,
} from './decksheet';
import { drawDecklistLayout } from './draw-decklist-layout';
import { populateDecklistPage } from './populate-decklist-page';

type AppendOptions = Pick<DecksheetOptions, 'player' | 'event'> & {
  /** Whether the document still has nothing but its first, empty page. Defaults to true. */
  first?: boolean;
};

/** The sheet of a deck, sorted by mana value from high to low. */
export function deckToPdf(deck: DecksheetDeck, user?: User | Nil): ArrayBuffer {
  const sort = (zone: 'main' | 'sb') =>
    CardGroupSorter.sortCMCAlpha(zoneOf(deck, zone), { cmc: 'desc' });
  const sorted = { ...deck, main: sort('main'), sb: sort('sb') };
  return generateDecklistPDF(sorted, { user, outputtype: 'raw' }) as ArrayBuffer;
}

export function generateDecklistPDF(
  deck: DecksheetDeck,
  options: DecksheetOptions = {},
): DecksheetOutput {
  const player = options.player ?? playerOf(options.user);
  return generateDecklistPDFs([{ deck: getNonToken(deck), player }], options);
}

export function generateDecklistPDFs(
  entries: readonly DecksheetEntry[],
  { event, outputtype }: DecksheetOptions = {},
): DecksheetOutput {
  const doc = new jsPDF({ orientation: 'portrait', unit: 'pt', format: 'letter' });
  entries.forEach(({ deck, player }, index) =>
    appendDecklistPDF(doc, deck, { first: index === 0, player, event }),
  );
  return pdfToString(doc, outputtype);
}

function appendDecklistPDF(
  doc: jsPDF,
  deck: DecksheetDeck,
  { first = true, player, event }: AppendOptions,
): void {
  const totals = { totalMain: countZone(deck.main), totalSb: countZone(deck.sb) };
  deckSplitPDFPages(deck).forEach((page, index) => {
    if (!first || index > 0) doc.addPage();
    const sideboard = page.sb.length > 0;
    drawDecklistLayout(doc, { sideboard, first: index === 0 });
    populateDecklistPage(doc, page, { sideboard, player, event, ...totals });
  });
}

function pdfToString(doc: jsPDF, type: DecksheetOptions['outputtype']): DecksheetOutput {
  if (!type || type === 'dataurlstring') return doc.output('dataurlstring');
  if (type === 'raw') return doc.output('arraybuffer');
  doc.save('decklist.pdf');
  return undefined;
}

function playerOf(user: User | Nil): DecksheetPlayer {
  const [firstname = '', ...rest] = (user?.profile?.name ?? '').trim().split(/\s+/);
  return { firstname, lastname: rest.join(' '), dcinumber: String(user?.profile?.dcinumber ?? '') };
}
