/*
 * Loads the storage preferences page on demand, at the empty path.
 */
import type { Routes } from '@angular/router';

export const PreferencesStoragePageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./preferences-storage-page').then((m) => m.PreferencesStoragePage),
  },
];
