/*
 * Routes the empty path to the page of preconstructed decks.
 */
import type { Routes } from '@angular/router';
import { PreconsOverviewPage } from './precons-overview-page';

export const PreconsOverviewPageModule: Routes = [{ path: '', component: PreconsOverviewPage }];
