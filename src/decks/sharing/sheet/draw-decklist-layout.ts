/*
 * Draws the fixed parts of a deck registration sheet with jsPDF: the logo, frames, labels and the
 * ruled lines for entries. Most positions come from tables of boxes and labels in points, while
 * the ruled columns take theirs from the shared row constants, so that values written later land
 * on the same lines. Everything goes to the document's current page, so a new page has to be added
 * before the form is drawn on it. The sideboard section is optional and takes over the lower part
 * of the right column.
 */
import type { jsPDF } from 'jspdf';
import { AppConstants } from '#core';
import { SHEET_LOGO } from './sheet-logo';
import { COLUMNS, ROW_HEIGHT, ROWS, type SheetColumn } from './sheet-rows';
import { type TextStyle, writeText } from './write-text';

type Box = readonly [left: number, top: number, width: number, height: number];
type Label = readonly [text: string, left: number, baseline: number];

/**
 * The three strip boxes share their top left corner, so their bottom edges at 410, 589 and 768
 * divide the strip into the number, the first name and the last name.
 */
const FRAMES: readonly Box[] = [
  // Date, location, and the block of event, deck name and designer.
  [135, 54, 441, 24],
  [135, 78, 441, 24],
  [355, 54, 221, 72],
  // The last name's first letter, and the table number.
  [552, 30, 24, 24],
  [445, 30, 55, 24],
  // The player strip.
  [27, 140, 24, 628],
  [27, 140, 24, 270],
  [27, 140, 24, 449],
  // The main deck's total, and the box for judges.
  [250, 748, 56, 22],
  [320, 722, 260, 48],
];
const SIDEBOARD_TOTAL: Box = [524, 694, 56, 22];

const CELLS: readonly Box[] = [
  [135, 54, 54, 48],
  [355, 54, 54, 72],
  [320, 722, 130, 48],
  [320, 722, 260, 12],
  [320, 734, 260, 12],
  [320, 746, 260, 12],
];
const DCI_BOXES = 10;

const FIELD_LABELS: readonly Label[] = [
  ['Table', 421, 40],
  ['Number', 417, 48],
  ['First Letter of', 508, 40],
  ['Last Name', 516, 48],
  ['Date:', 169, 68],
  ['Event:', 387, 68],
  ['Location:', 158, 92],
  ['Deck Name:', 370, 92],
  ['Deck Designer:', 362, 116],
];

const JUDGE_LABELS: readonly Label[] = [
  ['Deck Check Rd #:', 324, 742],
  ['Status:', 324, 754],
  ['Judge:', 324, 766],
  ['Main/SB:', 454, 730],
  ['/', 520, 730],
  ['Deck Check Rd #:', 454, 742],
  ['Status:', 454, 754],
  ['Judge:', 454, 766],
];

/** Draws the empty form on the current page. `first` is the first page of a deck. */
export function drawDecklistLayout(
  doc: jsPDF,
  { sideboard = false, first = true }: { sideboard?: boolean; first?: boolean } = {},
): void {
  // The alias "logo" lets jsPDF store the image once and reuse it on later pages.
  doc.addImage(SHEET_LOGO, 'JPEG', 30, 40, 64, 64, 'logo');
  doc.setLineWidth(1);
  for (const box of sideboard ? [...FRAMES, SIDEBOARD_TOTAL] : FRAMES) doc.rect(...box);
  // The width stays set in the document, so the ruled lines drawn further down are thin as well.
  doc.setLineWidth(0.5);
  for (const box of CELLS) doc.rect(...box);
  // The tops run from 140 to 356, so the last box ends at 380 and leaves room for the "DCI #:"
  // label above the edge at 410.
  for (let box = 0; box < DCI_BOXES; box++) doc.rect(27, 140 + 24 * box, 24, 24);

  drawLabels(doc, first);
  drawRules(doc, COLUMNS.left, ROWS.left);
  // Twelve rows from 186 put the last rule at 384, just above the "Sideboard:" heading at 404. All
  // 29 rows would reach down to 690, through the sideboard section.
  drawRules(doc, COLUMNS.right, sideboard ? ROWS.rightAboveSideboard : ROWS.right);
  if (!sideboard) return;
  write(doc, { size: 13, style: 'bold' }, ['Sideboard:', 336, 404]);
  write(doc, { size: 11, style: 'bold' }, ...columnLabels(336, 420), [
    'Total Number of Cards in Sideboard:',
    336,
    714,
  ]);
  drawRules(doc, COLUMNS.sideboard, ROWS.sideboard);
}

function drawLabels(doc: jsPDF, first: boolean): void {
  const continued = 'Main Deck Continued:';
  const heading = { size: 13, style: 'bold' } as const;
  write(doc, { size: 15, style: 'bold' }, ['DECK REGISTRATION SHEET', 135, 45]);
  write(doc, { ...heading, maxWidth: 96 }, [AppConstants.APP_DOMAIN, 34, 110]);
  // The right column carries on the left one, so its heading says "Continued" even on a deck's
  // first page.
  write(doc, heading, [first ? 'Main Deck:' : continued, 62, 149], [continued, 336, 149]);
  write(doc, { size: 11, style: 'bold' }, ...columnLabels(62, 166), ...columnLabels(336, 166), [
    'Total Number of Cards in Main Deck:',
    62,
    768,
  ]);
  write(doc, { size: 7 }, ...FIELD_LABELS);
  write(doc, { size: 7, rotated: true }, ['First Name:', 41, 581], ['Last Name:', 41, 760]);
  write(doc, { size: 7, rotated: true, style: 'italic' }, ['DCI #:', 41, 404]);
  write(doc, { size: 6 }, ...JUDGE_LABELS);
  write(doc, { size: 5, style: 'bold' }, ['FOR OFFICIAL USE ONLY', 324, 730]);
}

function columnLabels(left: number, baseline: number): Label[] {
  return [
    ['# in deck:', left, baseline],
    ['Card Name:', left + 60, baseline],
  ];
}

function write(doc: jsPDF, look: TextStyle, ...labels: Label[]): void {
  for (const label of labels) writeText(doc, ...label, { font: 'times', ...look });
}

function drawRules(doc: jsPDF, { x, y: top }: SheetColumn, rows: number): void {
  for (let y = top; y < top + rows * ROW_HEIGHT; y += ROW_HEIGHT) {
    // A short rule for the count, a gap of 10 points, then 190 points for the name.
    doc.line(x, y, x + 44, y).line(x + 54, y, x + 244, y);
  }
}
