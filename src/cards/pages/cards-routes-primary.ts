/*
 * Maps paths to pages whose code comes by dynamic import, with a preload value in the data of the
 * start page.
 */
import type { Routes } from '@angular/router';

/**
 * Shared by two routes, so a set opens with or without a `mode` in the URL.
 */
const loadSetView = () => import('./set-view/set-view-page').then((m) => m.SetViewPage);

/** The pages below "cards" in the main outlet. */
export const CardsRoutesPrimaryModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./overview/cards-overview-page').then((m) => m.CardsOverviewPage),
    data: { preload: 1100 },
  },
  {
    path: 'sets',
    loadComponent: () => import('./sets/set-overview-page').then((m) => m.SetOverviewPage),
  },
  {
    path: 'precons',
    loadChildren: () =>
      import('./precons/precons-overview-page-module').then((m) => m.PreconsOverviewPageModule),
  },
  { path: 'sets/:setCode', loadComponent: loadSetView },
  { path: 'sets/:setCode/:mode', loadComponent: loadSetView },
];
