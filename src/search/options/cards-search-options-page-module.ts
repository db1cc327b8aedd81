/*
 * Serves the lazily loaded search options page, both with and without an id.
 */
import type { Routes } from '@angular/router';

const loadComponent = () =>
  import('./cards-search-options-page').then((m) => m.CardsSearchOptionsPage);

export const CardsSearchOptionsPageModule: Routes = [
  { path: '', loadComponent },
  { path: ':id', loadComponent },
];
