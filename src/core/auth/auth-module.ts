import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { type EnvironmentProviders, inject, type Provider } from '@angular/core';
import type { ServiceAddressOptions } from '../api';
import { AuthForRootOptions } from './auth-service-address';
import { JwtInterceptor } from './jwt-interceptor';

export const AuthModule = {
  /** Provides the HTTP client with the interceptor that signs requests to our back ends. */
  forRoot: (options?: ServiceAddressOptions): (Provider | EnvironmentProviders)[] => [
    { provide: AuthForRootOptions, useValue: options },
    provideHttpClient(
      withInterceptors([(request, next) => inject(JwtInterceptor).intercept(request, next)]),
    ),
  ],
};
