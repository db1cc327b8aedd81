/*
 * Both pages load lazily. The empty path is a prefix of any address, so it comes after
 * `:format/decks`.
 */
import type { Routes } from '@angular/router';

/** The pages below "metagame" in the main outlet. */
export const MetagameRoutesPrimaryModule: Routes = [
  {
    path: ':format/decks',
    loadChildren: () =>
      import('./archetype/metagame-deck-view-page').then((m) => m.MetagameDeckViewPageModule),
  },
  {
    path: '',
    loadChildren: () =>
      import('./overview/metagame-overview-page').then((m) => m.MetagameOverviewPageModule),
  },
];
