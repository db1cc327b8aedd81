/*
 * Routes the empty path to the page that rates synergies.
 */
import type { Routes } from '@angular/router';
import { CardsSynergyAddPage } from './cards-synergy-add-page';

export const CardsSynergyAddPageModule: Routes = [{ path: '', component: CardsSynergyAddPage }];
