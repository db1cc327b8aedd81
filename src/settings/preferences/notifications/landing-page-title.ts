/*
 * Turns a start screen's name into its title, capitalizing names that the table lacks: 'home'
 * gives "Home".
 */
import type { LandingPageName } from '#shell/services';
import { Strings } from '#util';

const TITLES: Partial<Record<LandingPageName, string>> = {
  cards: 'Cards & Prices',
  decks: 'My Decks',
  collection: 'My Cards',
  'life counter': 'Life Counter',
  simulate: 'Playtest',
};

export function getLandingPageTitle(name: LandingPageName): string {
  return TITLES[name] ?? Strings.capitalizeFirst(name);
}
