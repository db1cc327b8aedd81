import type { Routes } from '@angular/router';

/** The pages below "news" in the detail outlet. */
export const ContentRoutesDetailModule: Routes = [
  {
    path: 'subscriptions',
    loadChildren: () =>
      import('./content-subscriptions-edit-page').then((m) => m.ContentSubscriptionsEditPageModule),
  },
];
