/** Six tones from the darkest to the lightest. */
export interface Palette {
  ink: string;
  deep: string;
  shade: string;
  body: string;
  bright: string;
  light: string;
}

export const WHITE = '#fffdf4';

/**
 * Red, green and blue from 0 to 255. The colour needs all six digits: of `#fff` the last slice
 * would be empty and parse to NaN.
 */
function channelsOf(color: string): number[] {
  return [1, 3, 5].map((start) => parseInt(color.slice(start, start + 2), 16));
}

/**
 * Moves each channel in a straight line, from `from` at share 0 to `to` at 1. Black and white at
 * 0.5 give 127.5, rounded to 128, and so `#808080`.
 */
export function mix(from: string, to: string, share: number): string {
  const target = channelsOf(to);
  // A share outside 0 to 1 could push a channel below 0 or above 255, which two hexadecimal digits
  // can't hold.
  const part = Math.max(0, Math.min(1, share));
  const mixed = channelsOf(from).map((value, i) =>
    Math.round(value + ((target[i] ?? 0) - value) * part),
  );
  // Without the padding a channel of 5 would take one digit and shift those after it.
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

/**
 * Names the tones by their position, so they must be listed from darkest to lightest with single
 * spaces between.
 */
function palette(tones: string): Palette {
  const [ink = '', deep = '', shade = '', body = '', bright = '', light = ''] = tones.split(' ');
  return { ink, deep, shade, body, bright, light };
}

const sea = palette('#04122b #0a2c57 #11518a #1f86b8 #52c0d6 #c9f4ee');
const night = palette('#070b24 #131a4d #2a357f #4d62b8 #8aa2e6 #e2e9ff');
const lagoon = palette('#03181f #063a46 #0a6a74 #1ba093 #6bd9b4 #e6ffe0');
const dusk = palette('#150c2e #33195a #6a2f86 #b4528f #f08f83 #ffe0b0');
const violet = palette('#0c0618 #26103d #4b1f66 #7c3b92 #b877bd #f3d3ef');
const bone = palette('#12100f #2c2626 #57484a #8b7470 #c4a999 #f5e6d2');
const gold = palette('#2a1408 #5b2d0e #a05a18 #d8922f #f3c566 #fff3c9');
const chalk = palette('#2b3247 #59647f #8e9ab2 #bcc5d3 #dfe2e4 #fff8e8');
const ember = palette('#1c0409 #52090f #9c1c14 #dc4a1a #f98b2d #ffe08a');
const rust = palette('#170a10 #431622 #7f2a2b #bd5134 #e88d52 #ffd9a0');
const moss = palette('#07160d #123420 #235a30 #4b8a3c #8fbd52 #eef5b4');
const fern = palette('#04191a #0b3b36 #186453 #3a9a72 #84cf96 #ecffd9');
const wine = palette('#12030f #3b0a23 #741a34 #b23b40 #e67a5c #ffd5a6');
const steel = palette('#0b0f18 #232c3e #46546d #7787a1 #afbdcf #f3f6f8');
const rose = palette('#1a1030 #47275f #8c4a86 #cf7c9b #f4b1a8 #fff0d6');

/** The palettes that suit each colour of the game; "C" is for cards without one. */
export const PALETTES = {
  W: [gold, gold, chalk, rose],
  U: [sea, sea, night, lagoon],
  B: [violet, dusk, wine, bone],
  R: [ember, rust, ember, wine],
  G: [moss, fern, moss, lagoon],
  C: [steel, bone, night, gold],
};

export type ColorCode = keyof typeof PALETTES;

export function isColorCode(code: string): code is ColorCode {
  // An inherited name such as `constructor` would pass a test with `in`, and then be looked up as
  // a colour.
  return Object.hasOwn(PALETTES, code);
}

/** A mixture of two palettes, so that few images share their exact tones. */
export function blend(from: Palette, to: Palette, share: number): Palette {
  // The keys come in the order in which `palette` created them, and it reads the mixed tones back
  // by that order.
  const tones = Object.keys(from) as (keyof Palette)[];
  return palette(tones.map((tone) => mix(from[tone], to[tone], share)).join(' '));
}
