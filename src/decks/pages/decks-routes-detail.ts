import type { Routes } from '@angular/router';

/** The pages below "decks" in the detail outlet. */
export const DecksRoutesDetailModule: Routes = [
  {
    path: 'overview-stats',
    loadChildren: () =>
      import('./overview-stats/decks-overview-stats-page').then(
        (m) => m.DecksOverviewStatsPageModule,
      ),
  },
  {
    path: 'decklist-stats',
    loadChildren: () => import('#decks/analysis').then((m) => m.DecklistStatsPageModule),
  },
];
