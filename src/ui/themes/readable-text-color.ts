const MIN_CONTRAST = 4.5;

/**
 * The text colour for a background: the wanted one if it has enough contrast, else black or white.
 * Only colours such as "#f29a2c" are measured; any other is taken as it is.
 */
export function readableTextColor(color: string, background: string): string {
  const [text, ground] = [luminanceOf(color), luminanceOf(background)];
  if (text === null || ground === null || contrastOf(text, ground) >= MIN_CONTRAST) return color;
  return contrastOf(0, ground) > contrastOf(1, ground) ? '#000000' : '#ffffff';
}

function contrastOf(a: number, b: number): number {
  return (Math.max(a, b) + 0.05) / (Math.min(a, b) + 0.05);
}

/** The relative luminance, as WCAG defines it. */
function luminanceOf(color: string): number | null {
  const digits = /^#([\da-f]{6})$/i.exec(color.trim())?.[1];
  if (!digits) return null;
  const channel = (start: number) => {
    const value = parseInt(digits.slice(start, start + 2), 16) / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * channel(0) + 0.7152 * channel(2) + 0.0722 * channel(4);
}
