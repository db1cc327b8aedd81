/*
 * Each route table maps its empty path to one page component, which a dynamic import loads on
 * demand.
 */
import type { Routes } from '@angular/router';

export const ArenaOverlayPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./overlay/arena-overlay-page').then((m) => m.ArenaOverlayPage),
  },
];

export const ArenaOverlayCardPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./arena-overlay-card-page').then((m) => m.ArenaOverlayCardPage),
  },
];
