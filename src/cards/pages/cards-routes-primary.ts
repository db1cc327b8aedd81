import type { Routes } from '@angular/router';
import { CardsOverviewPage } from './overview/cards-overview-page';

const loadSetView = () => import('./set-view/set-view-page').then((m) => m.SetViewPage);

/** The pages below "cards" in the main outlet. */
export const CardsRoutesPrimaryModule: Routes = [
  // The first page comes with the shell: loaded on demand, it falls into some fifty small files.
  { path: '', component: CardsOverviewPage },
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
