import { createRequire } from 'node:module';
import type { Font } from 'fontkit';
import { element } from './svg';

const require = createRequire(import.meta.url);

interface Letter {
  /** Where its outline begins; the rest is relative, so that it reads the same wherever it stands. */
  start: [number, number];
  outline: string;
  advance: number;
}

/** Letters are kept on a coarser grid than the font's, which is still finer than any screen. */
const EM = 250;
const COMMANDS: Record<string, string> = {
  moveTo: 'm',
  lineTo: 'l',
  quadraticCurveTo: 'q',
  bezierCurveTo: 'c',
};

function letterOf(font: Font, character: string): Letter {
  const glyph = font.glyphForCodePoint(character.codePointAt(0) ?? 0);
  const scale = EM / font.unitsPerEm;
  let start: Letter['start'] | undefined;
  let outline = '';
  let [penX, penY] = [0, 0];
  for (const { command, args } of glyph.path.commands) {
    // A filled outline closes by itself.
    if (!COMMANDS[command]) continue;
    const values = args.map((value, i) => Math.round(value * (i % 2 ? -scale : scale)));
    if (start)
      outline +=
        COMMANDS[command] + values.map((value, i) => value - (i % 2 ? penY : penX)).join(' ');
    [penX = 0, penY = 0] = values.slice(-2);
    start ??= [penX, penY];
  }
  return {
    start: start ?? [0, 0],
    outline: outline.replaceAll(' -', '-'),
    advance: glyph.advanceWidth * scale,
  };
}

export interface TextPlace {
  x: number;
  y: number;
  size: number;
  fill: string;
  /** A longer text is made smaller and narrower until it fits. */
  maxWidth?: number;
  centred?: boolean;
}

/** Sets text as outlines: an image can't load a font, and would look different on every device. */
class Lettering {
  private font?: Font;
  private readonly letters = new Map<string, Letter>();

  constructor(private readonly weight: number) {}

  width(text: string, size: number): number {
    return (this.lettersOf(text).reduce((sum, { advance }) => sum + advance, 0) * size) / EM;
  }

  write(text: string, { x, y, size, fill, maxWidth = Infinity, centred }: TextPlace): string {
    let pen = 0;
    let d = '';
    for (const { start, outline, advance } of this.lettersOf(text)) {
      if (outline) d += `M${Math.round(pen + start[0])} ${start[1]}${outline}`;
      pen += advance;
    }
    const natural = (pen * size) / EM;
    const squeeze = Math.min(1, maxWidth / natural);
    const left = centred ? x - (natural * squeeze) / 2 : x;
    const [across, down] = [squeeze, Math.sqrt(squeeze)].map((share) =>
      ((share * size) / EM).toFixed(4),
    );
    return element('path', {
      d,
      fill,
      transform: `matrix(${across} 0 0 ${down} ${left.toFixed(1)} ${y.toFixed(1)})`,
    });
  }

  private lettersOf(text: string): Letter[] {
    // The font holds the Latin letters only; others lose their accents or are left out.
    return [...text].flatMap(
      (character) =>
        this.letter(character) ?? this.letter(character.normalize('NFD').charAt(0)) ?? [],
    );
  }

  private letter(character: string): Letter | undefined {
    // Read with the first image, so that the back end starts without it.
    this.font ??= require('fontkit').openSync(
      require.resolve(`@fontsource/alegreya/files/alegreya-latin-${this.weight}-normal.woff`),
    ) as Font;
    if (
      !this.letters.has(character) &&
      this.font.hasGlyphForCodePoint(character.codePointAt(0) ?? 0)
    ) {
      this.letters.set(character, letterOf(this.font, character));
    }
    return this.letters.get(character);
  }
}

export const TEXT = new Lettering(500);
export const BOLD = new Lettering(700);
