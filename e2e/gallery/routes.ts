/*
 * Maps URL paths to gallery pages, each behind a dynamic import that runs when the router needs
 * that route.
 */
import type { Routes } from '@angular/router';

/**
 * The imports have no .then because the router unwraps a module's default export by itself. A page
 * listed here must therefore export its component as the default.
 */
export const GALLERY_ROUTES: Routes = [
  // One line for each page.
  { path: 'collection', loadComponent: () => import('./collection-page') },
  { path: 'card-grid', loadComponent: () => import('./card-grid-page') },
  { path: 'native-frame', loadComponent: () => import('./native-frame-page') },
  { path: 'theme', loadComponent: () => import('./theme-page') },
  { path: 'virtual-list', loadComponent: () => import('./virtual-list-page') },
  { path: 'tooltips', loadComponent: () => import('./tooltips-page') },
  { path: 'charts', loadComponent: () => import('./charts-page') },
  { path: 'select-box', loadComponent: () => import('./select-box-page') },
  { path: 'chrome', loadComponent: () => import('./chrome-page') },
  { path: 'prompts', loadComponent: () => import('./prompts-page') },
  { path: 'fields', loadComponent: () => import('./fields-page') },
];
