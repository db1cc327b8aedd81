import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { type EnvironmentProviders, inject, type Provider } from '@angular/core';
import { limitSilence, type ServiceAddressOptions } from '../api';
import { noteCatalogue } from '../cache';
import { AuthForRootOptions } from './auth-service-address';
import { JwtInterceptor } from './jwt-interceptor';

export const AuthModule = {
  /** Provides the HTTP client, with the token for our back ends and a limit to their silence. */
  forRoot: (options?: ServiceAddressOptions): (Provider | EnvironmentProviders)[] => [
    { provide: AuthForRootOptions, useValue: options },
    provideHttpClient(
      withInterceptors([
        (request, next) => inject(JwtInterceptor).intercept(request, next),
        limitSilence,
        noteCatalogue,
      ]),
    ),
  ],
};
