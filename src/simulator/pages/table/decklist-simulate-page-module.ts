/*
 * Routes the empty path to the game table, behind the access guard only while beta access is
 * required, and consults the page before it is left.
 */
import type { Routes } from '@angular/router';
import { AccessGuard, BETA_ACCESS_REQUIRED } from '#core';
import { CanDeactivateGuard } from '#navigation';
import { DecklistSimulatePage } from './decklist-simulate-page';

export const DecklistSimulatePageModule: Routes = [
  {
    path: '',
    component: DecklistSimulatePage,
    canActivate: BETA_ACCESS_REQUIRED ? [AccessGuard] : [],
    canDeactivate: [CanDeactivateGuard],
    data: { accessGuard: { allowedRoles: ['admin', 'beta', 'anonymous'], silent: true } },
  },
];
