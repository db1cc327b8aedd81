/*
 * Shows the search page at the empty path of its parent route.
 */
import type { Routes } from '@angular/router';
import { GlobalSearchPage } from './global-search-page';

export const GlobalSearchPageModule: Routes = [{ path: '', component: GlobalSearchPage }];
