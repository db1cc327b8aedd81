import { type EnvironmentProviders, inject, provideEnvironmentInitializer } from '@angular/core';
import { RecentItemsService } from './recent-items-service';

export const RecentItemsModule = {
  /** Starts the service with the application, so that it hears of the first sync's deletions. */
  forRoot: (): EnvironmentProviders[] => [
    provideEnvironmentInitializer(() => void inject(RecentItemsService)),
  ],
};
