import { inject, InjectionToken } from '@angular/core';
import { type IdentityService, loadIdentityService } from '#platform';
import { FirebaseAppService } from '../../runtime';

/** Loads the cloud identity service; null in a build without a cloud project. */
export const IDENTITY_LOADER = new InjectionToken<(() => Promise<IdentityService>) | null>(
  'IDENTITY_LOADER',
  {
    factory: () => {
      const cloud = inject(FirebaseAppService);
      return cloud.isConfigured() ? () => loadIdentityService(() => cloud.getApp()) : null;
    },
  },
);
