import type { Routes } from '@angular/router';

export const GALLERY_ROUTES: Routes = [
  // One line for each page.
  { path: 'collection', loadComponent: () => import('./collection-page') },
  { path: 'quantities', loadComponent: () => import('./quantities-page') },
  { path: 'card-picker', loadComponent: () => import('./card-picker-page') },
  { path: 'card-menus', loadComponent: () => import('./card-menus-page') },
  { path: 'tabs', loadComponent: () => import('./tabs-page') },
  { path: 'storage', loadComponent: () => import('./storage-page') },
  { path: 'card-database', loadComponent: () => import('./card-database-page') },
  { path: 'quick-search', loadComponent: () => import('./quick-search-page') },
  { path: 'theme', loadComponent: () => import('./theme-page') },
  { path: 'card-pieces', loadComponent: () => import('./card-pieces-page') },
  { path: 'virtual-list', loadComponent: () => import('./virtual-list-page') },
  { path: 'tooltips', loadComponent: () => import('./tooltips-page') },
  { path: 'charts', loadComponent: () => import('./charts-page') },
  { path: 'select-box', loadComponent: () => import('./select-box-page') },
  { path: 'chrome', loadComponent: () => import('./chrome-page') },
  { path: 'prompts', loadComponent: () => import('./prompts-page') },
  { path: 'fields', loadComponent: () => import('./fields-page') },
  { path: 'sync', loadComponent: () => import('./sync-page') },
];
