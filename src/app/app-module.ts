import { provideHttpClient, withInterceptors, withNoXsrfProtection } from '@angular/common/http';
import {
  type EnvironmentProviders,
  ErrorHandler,
  inject,
  Injector,
  provideBrowserGlobalErrorListeners,
  type Provider,
} from '@angular/core';
import { REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import { defer, type Observable, switchMap } from 'rxjs';
import { watchRequests } from '#navigation';
import {
  BINDER_ACCESS,
  type BinderAccess,
  COLLECTED_BY_SET,
  type CollectedBySet,
} from '#cards/components';
import {
  AppConstants,
  AuthModule,
  CrashReportErrorHandler,
  Environment,
  provideUnsentItems,
  RecentItemsModule,
} from '#core';
import { provideGestures } from '#platform';
import { ConsoleErrorHandler } from './console-error-handler';
import { ShellServicesModule } from './shell-services-module';
import { provideIonic } from './provide-ionic';
import { takeEarlyReply } from './take-early-reply';

/**
 * All providers of the application but its routes. The back-end areas need none: each knows its
 * own default URL.
 */
export const AppModule: (Provider | EnvironmentProviders)[] = [
  provideBrowserGlobalErrorListeners(),
  Environment.production
    ? { provide: ErrorHandler, useExisting: CrashReportErrorHandler }
    : { provide: ErrorHandler, useClass: ConsoleErrorHandler },
  // HTML in alerts and toasts stays off: they carry names and tags that other people wrote.
  provideIonic({ scrollAssist: true, swipeBackEnabled: AppConstants.SWIPE_GESTURE }),
  provideGestures(),
  // A style sheet that comes or goes has the browser look at every element of the page again.
  { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
  AuthModule.forRoot({ serviceUrl: Environment.API_URL_LEGACY }),
  provideUnsentItems(),
  // Sign-in is by a header, which other sites can't send. The cookie for it would be read each time.
  provideHttpClient(withInterceptors([watchRequests, takeEarlyReply]), withNoXsrfProtection()),
  { provide: COLLECTED_BY_SET, useFactory: deferredCollectedBySet },
  { provide: BINDER_ACCESS, useFactory: deferredBinderAccess },
  ...RecentItemsModule.forRoot(),
  ...ShellServicesModule,
];

function deferredBinderAccess(): () => Promise<BinderAccess> {
  const injector = inject(Injector);
  return async () => (await import('./binder-access')).binderAccess(injector);
}

function deferredCollectedBySet(): Observable<CollectedBySet> {
  const injector = inject(Injector);
  return defer(() => import('./collected-by-set')).pipe(
    switchMap(({ collectedBySet }) => collectedBySet(injector)),
  );
}
