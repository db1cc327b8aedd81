/*
 * Maps paths to page modules behind dynamic imports, so the code of a page is loaded when its
 * route is first needed.
 */
import type { Routes } from '@angular/router';

/**
 * Adding and cloning open the same module; only the clone path carries the id of a source binder.
 */
const loadBinderAdd = () =>
  import('./add/binder-add-page-module').then((m) => m.BinderAddPageModule);

/** The pages below "collection" in the detail outlet. */
export const CollectionRoutesDetailModule: Routes = [
  { path: 'binder-add', loadChildren: loadBinderAdd },
  { path: 'binder-clone/:id', loadChildren: loadBinderAdd },
  {
    path: 'edit-details',
    loadChildren: () =>
      import('./details/binder-edit-details-page-module').then(
        (m) => m.BinderEditDetailsPageModule,
      ),
  },
  {
    path: 'binder-tools',
    loadChildren: () =>
      import('./tools/binder-tools-page-module').then((m) => m.BinderToolsPageModule),
  },
  {
    path: 'binder-stats',
    loadChildren: () =>
      import('./stats/binder-stats-page-module').then((m) => m.BinderStatsPageModule),
  },
];
