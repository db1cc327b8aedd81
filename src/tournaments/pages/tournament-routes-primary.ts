import type { Routes } from '@angular/router';
import { SegmentManagerService } from '#ui';

export const TournamentRoutesPrimaryModule: Routes = [
  {
    path: '',
    pathMatch: 'full',
    // Provided by the route, so that the page opens on the segment that it was left on.
    providers: [SegmentManagerService],
    loadChildren: () =>
      import('./overview/tournaments-overview-page').then((m) => m.TournamentsOverviewPageModule),
  },
  {
    path: ':id',
    loadChildren: () =>
      import('./view/tournament-view-page').then((m) => m.TournamentViewPageModule),
  },
];
