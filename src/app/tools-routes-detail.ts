/*
 * Loads the code of each tool through a dynamic import when the router asks for it, rather than
 * together with this table of routes.
 */
import type { Routes } from '@angular/router';

/** The pages below "tools" in the tools outlet. */
export const ToolsRoutesDetailModule: Routes = [
  {
    path: 'search',
    loadChildren: () => import('#search/global').then((m) => m.GlobalSearchPageModule),
    data: { preload: 3500 },
  },
  { path: 'life', loadChildren: () => import('#lifecounter').then((m) => m.LifeCounterModule) },
  { path: 'admin', loadChildren: () => import('#settings').then((m) => m.AdminToolsPageModule) },
];
