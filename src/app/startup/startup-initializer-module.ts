/*
 * Puts the start-up component at the empty path, with a guard on leaving it.
 */
import type { Routes } from '@angular/router';
import { CanDeactivateGuard } from '#navigation';
import { StartupInitializer } from './startup-initializer';

export const StartupInitializerModule: Routes = [
  { path: '', component: StartupInitializer, canDeactivate: [CanDeactivateGuard] },
];
