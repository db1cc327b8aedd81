import type { Routes } from '@angular/router';

const statsPage = () => import('./stats/decklist-stats-page').then((m) => m.DecklistStatsPage);

/** Below "decks/decklist-stats" in the detail outlet. */
export const DecklistStatsPageModule: Routes = [
  { path: '', loadComponent: statsPage },
  { path: ':id', loadComponent: statsPage },
];

/** At "decks/:name/:id/visual" in the main outlet. */
export const DecklistViewVisualModule: Routes = [
  {
    path: '',
    loadComponent: () =>
      import('./visual/decklist-view-visual-page').then((m) => m.DecklistViewVisualPage),
  },
];
