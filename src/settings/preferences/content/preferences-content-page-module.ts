/*
 * Loads the content preferences page lazily, at the empty child path.
 */
import type { Routes } from '@angular/router';

export const PreferencesContentPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./preferences-content-page').then((m) => m.PreferencesContentPage),
  },
];
