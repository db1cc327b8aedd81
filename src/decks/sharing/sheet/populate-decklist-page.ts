/*
 * Fills in a form that has been drawn on the current page: event and deck fields, the player
 * strip, the entries and the totals. Positions match the boxes of the layout, and each entry sits
 * on a rule of its column. Missing values become empty strings, for which nothing is written.
 */
import type { jsPDF } from 'jspdf';
import { countZone, getNonToken, type PopulatedDeckCard } from '#decks/core/pure';
import { getOwn } from '#util';
import type { DecksheetPage, DecksheetPageOptions, DecksheetPlayer } from './decksheet';
import { COLUMNS, ROW_HEIGHT, ROWS, type SheetColumn } from './sheet-rows';
import { writeText } from './write-text';

/** A longer name of a card with several faces gives way to that of its front. */
const MAX_NAME_LENGTH = 35;
/** Centres the narrow and the wide capitals in the box of the last name's first letter. */
const INITIAL_SHIFTS: Record<string, number> = {
  I: 4,
  J: 1,
  X: 1,
  Z: 1,
  M: -1,
  Q: -1,
  Y: 0.5,
  W: -2,
};

/** Writes one page's values into the form. */
export function populateDecklistPage(
  doc: jsPDF,
  page: DecksheetPage,
  { sideboard, player, event, totalMain, totalSb }: DecksheetPageOptions = {},
): void {
  const { name, main, sb } = getNonToken(page);
  const field = { size: 11, maxWidth: 160 };
  // Cuts "2030-05-01T18:00" to "2030-05-01" as it stands, with no shift of time zone.
  writeText(doc, event?.startTime?.slice(0, 10) ?? '', 192, 69.5, field);
  writeText(doc, event?.place?.name ?? '', 192, 93.5, field);
  writeText(doc, event?.name ?? '', 412, 69.5, field);
  writeText(doc, name ?? '', 412, 93.5, field);

  const size = player?.lastname ? 12 : 11;
  if (player) writePlayer(doc, player, size);
  writeEntries(doc, main.slice(0, ROWS.left), COLUMNS.left, size);
  // A full page of 61 entries leaves 29 for this column.
  writeEntries(doc, main.slice(ROWS.left), COLUMNS.right, size);
  writeEntries(doc, sb, COLUMNS.sideboard, size);

  const writeTotal = (total: number, x: number, y: number) =>
    writeText(doc, total ? String(total) : '', x, y, { size: 20, maxWidth: 36 });
  writeTotal(totalMain ?? countZone(main), 268, 766);
  const sideboardTotal = totalSb ?? countZone(sb);
  // A single digit starts 6 points further right, to stay centred in the box.
  if (sideboard) writeTotal(sideboardTotal, sideboardTotal < 10 ? 547 : 541, 712);
}

function writePlayer(doc: jsPDF, player: DecksheetPlayer, size: number): void {
  const strip = { size: 11, style: 'bold', rotated: true, maxWidth: 130 } as const;
  writeText(doc, player.firstname, 43, 544, strip);
  writeText(doc, player.lastname, 43, 724, strip);
  // Normalizing joins a letter with its accent, and destructuring takes a whole code point, so the
  // initial is never half a character. An empty last name gives an empty initial.
  const [initial = ''] = player.lastname.normalize();
  const shift = getOwn(INITIAL_SHIFTS, initial) ?? 0;
  writeText(doc, initial, 557 + shift, 49, { size: 20, style: 'bold', maxWidth: 19 });
  // The strip reads upwards, so the first digit goes into the lowest box and a tenth one to 372 -
  // 216 = 156, in the topmost.
  [...player.dcinumber].forEach((digit, box) =>
    writeText(doc, digit, 43, 372 - 24 * box, { ...strip, size }),
  );
}

function writeEntries(
  doc: jsPDF,
  entries: readonly PopulatedDeckCard[],
  { x, y }: SheetColumn,
  size: number,
): void {
  entries.forEach(({ quantity, name, card_faces }, row) => {
    // Four points above the rule: row 0 of the left column is at 182, row 31 at 740.
    const baseline = y - 4 + row * ROW_HEIGHT;
    const shown = name.length > MAX_NAME_LENGTH ? (card_faces?.[0]?.name ?? name) : name;
    writeText(doc, String(quantity), x + 20, baseline, { size, maxWidth: 30 });
    // The room ends at x + 244, where the rule does. A long name without faces is kept whole and
    // set smaller.
    writeText(doc, shown, x + 58, baseline, { size, maxWidth: 186 });
  });
}
