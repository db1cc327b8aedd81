/*
 * Serves the statistics page both with a binder id and without.
 */
import type { Routes } from '@angular/router';
import { BinderStatsPage } from './binder-stats-page';

export const BinderStatsPageModule: Routes = [
  { path: '', component: BinderStatsPage },
  { path: ':id', component: BinderStatsPage },
];
