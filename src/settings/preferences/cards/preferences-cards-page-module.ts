/*
 * Loads the card preferences page lazily, at the empty child path.
 */
import type { Routes } from '@angular/router';

export const PreferencesCardsPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./preferences-cards-page').then((m) => m.PreferencesCardsPage),
  },
];
