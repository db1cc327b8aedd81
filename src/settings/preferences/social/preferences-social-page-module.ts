/*
 * Loads the social preferences page on demand, at the empty path.
 */
import type { Routes } from '@angular/router';

export const PreferencesSocialPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./preferences-social-page').then((m) => m.PreferencesSocialPage),
  },
];
