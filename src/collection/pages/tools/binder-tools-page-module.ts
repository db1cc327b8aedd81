import type { Routes } from '@angular/router';
import { SegmentManagerService } from '#ui';
import { BinderToolsPage } from './binder-tools-page';

/** The segment belongs to the routes, so the page opens again on the one chosen last. */
export const BinderToolsPageModule: Routes = [
  {
    path: '',
    providers: [SegmentManagerService],
    children: [
      { path: '', component: BinderToolsPage },
      { path: ':id', component: BinderToolsPage },
    ],
  },
];
