import type { Routes } from '@angular/router';
import { AuthGuard } from '#core';
import { PreferencesCardsPageModule } from './cards/preferences-cards-page-module';
import { PreferencesContentPageModule } from './content/preferences-content-page-module';
import { PreferencesNotificationsPageModule } from './notifications/preferences-notifications-page-module';
import { PreferencesSocialPageModule } from './social/preferences-social-page-module';
import { PreferencesStoragePageModule } from './storage/preferences-storage-page-module';

/** The pages below "preferences" in the detail outlet, which are for signed-in users. */
export const PreferencesRoutesDetailModule: Routes = [
  { path: 'cards', children: PreferencesCardsPageModule },
  { path: 'content', children: PreferencesContentPageModule },
  { path: 'notifications', children: PreferencesNotificationsPageModule },
  { path: 'social', children: PreferencesSocialPageModule },
  { path: 'storage', children: PreferencesStoragePageModule },
].map((route) => ({ ...route, canActivate: [AuthGuard] }));
