import { Arrays } from '#util';
import type { DecksheetDeck, DecksheetPage } from './decksheet';
import { ROWS } from './sheet-rows';

/** Deals the entries out to pages. The sideboard starts on the last page, if it has room. */
export function deckSplitPDFPages(deck: DecksheetDeck): DecksheetPage[] {
  const mainRuns = Arrays.chunk(deck.main ?? [], ROWS.left + ROWS.right);
  const sideboardRuns = Arrays.chunk(deck.sb ?? [], ROWS.sideboard);
  const pages = Array.from(
    { length: Math.max(mainRuns.length, sideboardRuns.length) },
    (_, index): DecksheetPage => ({ ...deck, main: mainRuns[index] ?? [], sb: [] }),
  );
  const last = pages.at(-1);
  if (last && last.main.length <= ROWS.left + ROWS.rightAboveSideboard) {
    last.sb = sideboardRuns.shift() ?? [];
  }
  return [...pages, ...sideboardRuns.map((sb) => ({ ...deck, main: [], sb }))];
}
