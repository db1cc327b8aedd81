/*
 * Assembles the provider list for tests that talk to a running back end: storage on the given
 * disk, the API, account and sign-in modules, and the unsent items. Three of the modules get the
 * same legacy address, so they cannot point at different servers.
 */
import type { EnvironmentProviders, Provider } from '@angular/core';
import { provideTestStorage, type TestDisk } from '#platform/testing';
import { LegacyModule, QvApiModule } from '../api';
import { AuthModule } from '../auth';
import { provideUnsentItems } from '../sync';
import { LegacyUsersModule } from '../users';

/** In place of `provideTestCore`: real requests, to a `TestBackend` of `#backend/testing`. */
export function provideLocalBackend(
  { api, legacyApi }: { api: string; legacyApi: string },
  disk?: TestDisk,
): (Provider | EnvironmentProviders)[] {
  const legacy = { serviceUrl: legacyApi };
  return [
    provideTestStorage(disk),
    QvApiModule.forRoot({ serviceUrl: api }),
    LegacyModule.forRoot(legacy),
    LegacyUsersModule.forRoot(legacy),
    ...AuthModule.forRoot(legacy),
    provideUnsentItems(),
  ];
}
