/*
 * Routes to the same page with or without a segment after the binder's id.
 */
import type { Routes } from '@angular/router';
import { BinderEditDetailsPage } from './binder-edit-details-page';

export const BinderEditDetailsPageModule: Routes = [
  { path: ':id', component: BinderEditDetailsPage },
  { path: ':id/:segment', component: BinderEditDetailsPage },
];
