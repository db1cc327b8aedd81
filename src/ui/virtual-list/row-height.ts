const USUAL_FONT_SIZE = 16;

/** The pixels of a row that is laid out in rem, so that it grows with the browser's text size. */
export function rowHeightOf(pixels: number): number {
  const fontSize = parseFloat(getComputedStyle(document.documentElement).fontSize);
  return (pixels * (fontSize || USUAL_FONT_SIZE)) / USUAL_FONT_SIZE;
}
