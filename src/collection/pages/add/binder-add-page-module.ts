/*
 * Routes the empty child path to the page that creates binders.
 */
import type { Routes } from '@angular/router';
import { BinderAddPage } from './binder-add-page';

export const BinderAddPageModule: Routes = [{ path: '', component: BinderAddPage }];
