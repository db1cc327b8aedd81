/*
 * Maps the hosting, player and tools paths to their pages, each behind a dynamic import that keeps
 * its code out of the bundle holding these routes.
 */
import type { Routes } from '@angular/router';

export const TournamentRoutesDetailModule: Routes = [
  {
    path: 'host',
    loadChildren: () => import('./add/tournament-add-page').then((m) => m.TournamentAddPageModule),
  },
  {
    path: 'player/:id',
    loadChildren: () =>
      import('./player/tournament-view-player-page').then((m) => m.TournamentViewPlayerPageModule),
  },
  {
    path: 'tools',
    loadChildren: () =>
      import('./tools/tournament-tools-page').then((m) => m.TournamentToolsPageModule),
  },
];
