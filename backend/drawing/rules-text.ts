/*
 * Sets rules text with inline mana symbols into a box. The text is wrapped at falling sizes until
 * its lines fit the height, then each line is cut at its symbols and written piece by piece from
 * left to right. Measuring and writing have to use the same widths, or lines would overrun the
 * box.
 */
import { TEXT } from './lettering';
import { manaSign } from './mana-sign';

/**
 * The group makes split keep the symbols: "{T}: Add {G}." gives "", "T", ": Add ", "G", ".".
 */
const SYMBOL = /\{([^{}]{1,5})\}/;
const LEADING = 1.2;
const SMALLEST = 15;

export interface TextBox {
  x: number;
  y: number;
  width: number;
  height: number;
  fill: string;
}

/** Splitting at the symbols leaves them at the odd places. */
function widthOf(text: string, size: number): number {
  return text
    .split(SYMBOL)
    .reduce((sum, piece, i) => sum + (i % 2 ? size * 0.95 : TEXT.width(piece, size)), 0);
}

/**
 * A word wider than the box gets a line to itself and isn't broken. An empty paragraph still
 * yields one blank line.
 */
function wrap(text: string, size: number, width: number): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = [];
    for (const word of paragraph.split(' ')) {
      const longer = lines.length ? `${lines.at(-1)} ${word}` : '';
      if (longer && widthOf(longer, size) <= width) lines[lines.length - 1] = longer;
      else lines.push(word);
    }
    return lines;
  });
}

/** The largest size at which the text fits; what doesn't fit at the smallest is left out. */
export function fitRulesText(text: string, width: number, height: number) {
  // Sizes run 31, 29 and so on down to exactly 15, where the loop must end. A height of 100 has
  // room for 2 lines at 31 and 5 at 15.
  for (let size = 31; ; size -= 2) {
    const lines = text ? wrap(text, size, width) : [];
    const room = Math.floor(height / (size * LEADING));
    if (lines.length > room && size > SMALLEST) continue;
    const shown = lines.slice(0, room);
    return { size, lines: shown, height: shown.length * size * LEADING };
  }
}

export function writeRulesText(text: string, { x, y, width, height, fill }: TextBox): string {
  const { size, lines } = fitRulesText(text, width, height);
  const written = lines.flatMap((line, row) => {
    const baseline = y + size * (0.9 + row * LEADING);
    let pen = x;
    return line.split(SYMBOL).map((piece, i) => {
      const left = pen;
      // The 0.95 must match widthOf. The sign is 0.86 of the size across, which leaves a little
      // air on both sides.
      pen += i % 2 ? size * 0.95 : TEXT.width(piece, size);
      if (i % 2) return manaSign(piece, left + size * 0.46, baseline - size * 0.28, size * 0.43);
      return piece && TEXT.write(piece, { x: left, y: baseline, size, fill });
    });
  });
  return written.join('');
}
