/** The chip colours by name; one without a value is the theme's colour of that name. */
export const TAGS_INPUT_COLORS: ReadonlyMap<string, string | null> = new Map([
  ['primary', null],
  ['secondary', null],
  ['tertiary', null],
  ['success', null],
  ['warning', null],
  ['danger', null],
  ['dark', null],
  ['medium', null],
  ['light', null],
  ['gray', 'var(--q-rarity-common)'],
  ['purple', 'var(--q-rarity-special)'],
]);
