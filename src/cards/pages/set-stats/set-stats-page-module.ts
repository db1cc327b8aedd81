/*
 * Loads the same page on demand, with or without an id.
 */
import type { Routes } from '@angular/router';

const loadComponent = () => import('./set-stats-page').then((m) => m.SetStatsPage);

export const SetStatsPageModule: Routes = [
  { path: '', loadComponent },
  { path: ':id', loadComponent },
];
