/*
 * Routes the empty path to the overview of the binders.
 */
import type { Routes } from '@angular/router';
import { CollectionOverviewPage } from './collection-overview-page';

export const CollectionOverviewPageModule: Routes = [
  { path: '', component: CollectionOverviewPage },
];
