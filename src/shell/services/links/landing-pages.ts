/** The start screens among which the user may choose, each with its route URL. */
export const LANDING_PAGES = {
  home: 'home',
  news: 'news',
  metagame: 'metagame',
  cards: 'cards',
  decks: 'decks',
  collection: 'collection',
  'life counter': '(tools:tools/life)',
  simulate: 'simulate',
  tourneys: 'tourneys',
} as const;

export type LandingPageName = keyof typeof LANDING_PAGES;

export function isLandingPageName(name: unknown): name is LandingPageName {
  return typeof name === 'string' && Object.hasOwn(LANDING_PAGES, name);
}
