/** The colour codes, in the order in which texts are scanned for them. */
export const COLOR_CODES = ['C', 'U', 'W', 'B', 'R', 'G'] as const;
export type ColorCode = (typeof COLOR_CODES)[number];

/** A colour for charts and filters. It holds what has one of `includes` and none of `excludes`. */
export interface ColorDefinition {
  readonly code?: ColorCode;
  readonly title: string;
  readonly base: string;
  readonly hover: string;
  readonly includes: readonly ColorCode[];
  readonly excludes: readonly ColorCode[];
}

export interface BasicColorDefinition extends ColorDefinition {
  readonly code: ColorCode;
  readonly color: ColorCode;
}

const COLORED: readonly ColorCode[] = ['G', 'W', 'U', 'R', 'B'];

function shades(rgb: string, hoverAlpha = 1) {
  return { base: `rgba(${rgb},.8)`, hover: `rgba(${rgb},${hoverAlpha})` };
}

function basic(
  code: ColorCode,
  title: string,
  colors: ReturnType<typeof shades>,
  excludes: readonly ColorCode[] = [],
): BasicColorDefinition {
  return { code, color: code, title, ...colors, includes: [code], excludes };
}

const multi: ColorDefinition = {
  title: 'Multi',
  ...shades('232,187,25'),
  includes: COLORED,
  excludes: [],
};

export const COLOR_DEFINITIONS = {
  white: basic('W', 'White', shades('248,231,185')),
  blue: basic('U', 'Blue', shades('14,104,171')),
  black: basic('B', 'Black', shades('21,11,0', 0.9)),
  red: basic('R', 'Red', shades('211,32,42')),
  green: basic('G', 'Green', shades('0,115,42')),
  colorless: basic('C', 'Colorless', shades('186,186,186'), COLORED),
  multi,
} as const;

export const COLOR_DEFINITION_LIST: readonly ColorDefinition[] = Object.values(COLOR_DEFINITIONS);

/** White, blue, black, red, green and colorless. */
export const BASIC_COLOR_DEFINITIONS: readonly BasicColorDefinition[] =
  COLOR_DEFINITION_LIST.filter(
    (definition): definition is BasicColorDefinition => 'color' in definition,
  );
