import type { Routes } from '@angular/router';

export const GALLERY_ROUTES: Routes = [
  // One line for each page.
  { path: 'storage', loadComponent: () => import('./storage-page') },
  { path: 'card-database', loadComponent: () => import('./card-database-page') },
  { path: 'theme', loadComponent: () => import('./theme-page') },
];
