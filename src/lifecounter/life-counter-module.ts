/*
 * Routes to the start page at the empty path and to the counter page, each loaded on demand. The
 * full path match keeps the empty path from also catching "counter".
 */
import type { Routes } from '@angular/router';

const LifeCounterStartPageModule: Routes = [
  {
    path: '',
    loadComponent: () =>
      import('./start/life-counter-start-page').then((m) => m.LifeCounterStartPage),
  },
];

const LifeCounterPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./counter/life-counter-page').then((m) => m.LifeCounterPage),
  },
];

/** The pages below "tools/life" in the tools outlet. */
export const LifeCounterModule: Routes = [
  { path: '', pathMatch: 'full', children: LifeCounterStartPageModule },
  { path: 'counter', children: LifeCounterPageModule },
];
