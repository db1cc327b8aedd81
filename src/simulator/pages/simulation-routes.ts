import type { Routes } from '@angular/router';
import { AuthGuard } from '#core';

const loadTable = () =>
  import('./table/decklist-simulate-page-module').then((m) => m.DecklistSimulatePageModule);

/** The pages below "simulate" in the main outlet. `code` is an invite code or a local table's id. */
export const SimulationRoutesPrimaryModule: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () =>
      import('./overview/simulation-overview-page').then((m) => m.SimulationOverviewPageModule),
  },
  { path: 'live/:code', loadChildren: loadTable },
  { path: 'deck/:id', loadChildren: loadTable },
  { path: ':code', loadChildren: loadTable },
];

/** The pages below "simulate" in the detail outlet. */
export const SimulationRoutesDetailModule: Routes = [
  {
    path: 'join',
    canActivate: [AuthGuard],
    loadChildren: () =>
      import('./join/simulation-join-page').then((m) => m.SimulationJoinPageModule),
  },
  {
    path: 'tools',
    loadChildren: () =>
      import('./tools/simulator-tools-page').then((m) => m.SimulatorToolsPageModule),
  },
];

/** Below "live/simulation": another URL of a table. */
export const SimulationRoutesRealtimeModule: Routes = [
  { path: ':realtimeId', redirectTo: '/simulate/:realtimeId' },
];
