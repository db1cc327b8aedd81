/*
 * Clones a request with authorization and JSON headers when the user's token is active and the
 * configuration selects the request; otherwise it goes on as it came. Failures of signed requests
 * are logged and rethrown as `HttpRequestError`, while unsigned ones skip this handling and fail
 * with the raw error.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandlerFn,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import { HttpRequestError } from '../api';
import { AuthService } from './auth-service';
import { AuthServiceAddress } from './auth-service-address';
import { authorizationOf, isTokenActive } from './auth-token';
import { HttpInterceptConfig } from './http-intercept-config';

/** Signs the requests of a signed-in user to our own back ends, and touches no other. */
@Service()
export class JwtInterceptor {
  private readonly auth = inject(AuthService);
  private readonly config = inject(HttpInterceptConfig);
  /**
   * The closing slash keeps a path such as `/authors` from counting as a sign-in.
   */
  private readonly signInPaths = `${inject(AuthServiceAddress)}/auth/`;

  intercept(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    const token = this.auth.getUser()?.token;
    if (!isTokenActive(token) || !this.config.shouldIntercept(request)) return next(request);

    // `setHeaders` replaces headers of the same name, so a content type chosen by the caller has
    // to be left out here; `Accept` is replaced regardless.
    const setHeaders = {
      ...authorizationOf(token),
      ...(!request.headers.has('Content-Type') && { 'content-type': 'application/json' }),
      Accept: 'application/json',
    };
    return next(request.clone({ setHeaders })).pipe(
      catchError((error: unknown) => {
        if (!(error instanceof HttpErrorResponse)) throw error;
        // eslint-disable-next-line @typescript-eslint/no-deprecated -- only for the log
        const { status, statusText } = error;
        const message = `http -->>> ${request.method} ${request.url} -- Status: ${status} ${statusText}`;
        // There it means a wrong password, or the refusal of the renewal itself.
        const isSignIn = request.url.startsWith(this.signInPaths);
        // The renewal is not awaited and the request is not repeated: its caller gets the error
        // below either way.
        if (status === 401 && !isSignIn) void this.auth.renewAfterRefusal();
        console.error(`${status === 401 ? 'NOT AUTHENTICATED' : 'FAILED http'} ${message}`, error);
        throw new HttpRequestError(message, error);
      }),
    );
  }
}
