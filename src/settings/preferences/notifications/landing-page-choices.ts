/*
 * Gives start screens their titles and filters them by the route table. A name without an entry in
 * the table of titles is capitalized, so 'home' becomes "Home" while 'decks' becomes "My Decks".
 */
import type { Routes } from '@angular/router';
import { hasRoute } from '#navigation';
import { LANDING_PAGES, type LandingPageName } from '#shell/services';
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

/** The start screens that can be chosen: "home", and those that the route table has. */
export function offeredLandingPages(routes: Routes): LandingPageName[] {
  // The life counter is looked up by its own path, not by its LANDING_PAGES entry.
  return (Object.keys(LANDING_PAGES) as LandingPageName[]).filter((name) =>
    name === 'life counter'
      ? hasRoute(routes, ['tools', 'life'], 'tools')
      : name === 'home' || hasRoute(routes, [LANDING_PAGES[name]]),
  );
}
