/**
 * The areas of `src/`, lowest first: the general floors, then the subjects. An area may import
 * from those in earlier rows, and only through their entries ("#util", "#cards/core").
 */
export const LAYERS = [
  ['util'],
  ['platform'],
  ['core'],
  ['navigation'],
  ['ui'],
  ['shell/menu'],
  ['shell/frame'],
  ['shell/services'],

  ['cards/core'],
  ['cards/components'],
  ['decks/core'],
  ['collection/core'],
  [
    'metagame/core',
    'tournaments/core',
    'simulator/core',
    'desktop/core',
    'news/core',
    'notifications',
  ],
  ['collection/components'],
  ['search/picker', 'decks/components', 'metagame/components', 'tournaments/components'],
  ['decks/picker', 'decks/sharing'],
  ['collection/actions'],
  ['decks/actions', 'search/trade'],

  // The pages.
  [
    'cards/pages',
    'decks/editor',
    'decks/pages',
    'decks/analysis',
    'collection/pages',
    'search/options',
    'search/global',
    'metagame/pages',
    'tournaments/pages',
    'simulator/pages',
    'news/pages',
    'desktop/pages',
    'lifecounter',
    'account',
    'settings',
    'home',
  ],
];

/**
 * Folders inside an area that are entries too. `import()` of an entry loads all that it exports,
 * so a piece that is loaded without the rest of its area is listed here.
 */
export const INNER_ENTRIES = ['tournaments/components/timer', 'collection/components/filters'];

/** The root stands above every area. It is this folder and the files directly in `src/`. */
export const ROOT_AREA = 'app';
