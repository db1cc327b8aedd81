/*
 * Shows the binder view page at this route table's empty path.
 */
import type { Routes } from '@angular/router';
import { BinderViewPage } from './binder-view-page';

export const BinderViewPageModule: Routes = [{ path: '', component: BinderViewPage }];
