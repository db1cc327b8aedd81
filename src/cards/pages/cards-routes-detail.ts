import type { Routes } from '@angular/router';

/** The pages below "cards" in the detail outlet. */
export const CardsRoutesDetailModule: Routes = [
  {
    path: 'details',
    loadChildren: () => import('./detail/cards-detail-routes').then((m) => m.CardsDetailPageModule),
    data: { preload: true },
  },
];
