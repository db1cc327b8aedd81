/**
 * The areas of `src/`, lowest first. An area may import from those in earlier rows, and only
 * through their entries in package.json ("#util"). Areas of the last row may also use each other.
 */
export const LAYERS = [
  ['util'],
  ['platform'],
  ['core'],
  ['cards/core'],
  ['app/navigation'],
  ['ui'],
  ['app/menu'],
  ['app/frame'],
  ['host'],
  ['cards/components'],
  ['decks/core'],
  ['collection/core'],
  ['search', 'account', 'cards/pages'],
];
