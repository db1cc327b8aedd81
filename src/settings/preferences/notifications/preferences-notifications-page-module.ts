/*
 * Loads the notifications preferences page lazily, at the empty child path.
 */
import type { Routes } from '@angular/router';

export const PreferencesNotificationsPageModule: Routes = [
  {
    path: '',
    loadComponent: () =>
      import('./preferences-notifications-page').then((m) => m.PreferencesNotificationsPage),
  },
];
