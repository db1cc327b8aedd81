import type { jsPDF } from 'jspdf';

export interface TextStyle {
  size: number;
  font?: 'helvetica' | 'times';
  style?: 'normal' | 'bold' | 'italic';
  /** Reads upwards from its position. */
  rotated?: boolean;
  /** A longer text is set smaller. */
  maxWidth?: number;
}

/** The characters of Windows-1252, which are all that the standard PDF fonts have. */
const STANDARD_TEXT = /^[ -~\u00A0-ÿ€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]*$/;
const PIXELS_PER_POINT = 5;
/** The room of a drawn text above and below its baseline, in font sizes. */
const ASCENT = 1.05;
const DESCENT = 0.3;

/** Writes one line whose baseline starts at the given point. */
export function writeText(doc: jsPDF, given: string, x: number, y: number, look: TextStyle): void {
  const text = given.normalize().replace(/\p{Cc}+/gu, ' ');
  if (!text.trim()) return;
  if (!STANDARD_TEXT.test(text)) return drawAsImage(doc, text, x, y, look);
  doc.setFont(look.font ?? 'helvetica', look.style ?? 'normal').setFontSize(look.size);
  if (look.maxWidth) doc.setFontSize(fittingSize(look, doc.getTextWidth(text)));
  doc.text(text, x, y, look.rotated ? { angle: 90 } : undefined);
}

function fittingSize({ size, maxWidth = Infinity }: TextStyle, width: number): number {
  return size * Math.min(1, maxWidth / width);
}

/** The device's fonts can write "Łukasz" and Japanese. */
function drawAsImage(doc: jsPDF, text: string, x: number, y: number, look: TextStyle): void {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no canvas to draw the text on.');
  const fontOf = (size: number) =>
    `${look.style ?? 'normal'} ${size * PIXELS_PER_POINT}px Helvetica, Arial, sans-serif`;
  const widthAt = (size: number) => {
    context.font = fontOf(size);
    return context.measureText(text).width / PIXELS_PER_POINT;
  };
  const size = fittingSize(look, widthAt(look.size));
  const [length, above, thickness] = [widthAt(size) + 1, size * ASCENT, size * (ASCENT + DESCENT)];
  const [width, height] = look.rotated ? [thickness, length] : [length, thickness];

  // Sizing a canvas resets its font.
  canvas.width = Math.ceil(width * PIXELS_PER_POINT);
  canvas.height = Math.ceil(height * PIXELS_PER_POINT);
  context.font = fontOf(size);
  if (look.rotated) context.setTransform(0, -1, 1, 0, 0, canvas.height);
  context.fillText(text, 0, above * PIXELS_PER_POINT);

  const [left, top] = look.rotated ? [x - above, y - length] : [x, y - above];
  doc.addImage(canvas.toDataURL('image/png'), 'PNG', left, top, width, height, undefined, 'FAST');
}
