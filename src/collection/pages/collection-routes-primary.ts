import type { Routes } from '@angular/router';

const loadBinderView = () =>
  import('./view/binder-view-page-module').then((m) => m.BinderViewPageModule);

/** The pages below "collection" in the main outlet. */
export const CollectionRoutesPrimaryModule: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () =>
      import('./overview/collection-overview-page-module').then(
        (m) => m.CollectionOverviewPageModule,
      ),
  },
  // Before ":id", so that "arena" is never taken for an id.
  { path: 'arena', loadChildren: loadBinderView },
  { path: ':id', loadChildren: loadBinderView },
];
