import {
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  type HttpInterceptorFn,
} from '@angular/common/http';
import { throwError, timeout } from 'rxjs';

/** Long enough for a slow phone whose line is busy with images and the offline copy. */
const PATIENCE_MS = 30_000;
/** A large binder may take minutes to go up on a slow line, which reports no progress meanwhile. */
const UPLOAD_PATIENCE_MS = 300_000;

const IS_UPLOAD = new HttpContextToken(() => false);

/** The context of a POST that sends a lot, or keeps the back end busy for long, as an import does. */
export function uploadContext(): HttpContext {
  return new HttpContext().set(IS_UPLOAD, true);
}

/**
 * Fails a request, as if offline, whose back end stays silent. Each part of a reply that arrives
 * starts the time anew, so a large reply on a slow line comes through.
 */
export const limitSilence: HttpInterceptorFn = (request, next) => {
  const isUpload = /^(PUT|PATCH)$/.test(request.method) || request.context.get(IS_UPLOAD);
  const { urlWithParams: url } = request;
  return next(request.clone({ reportDownloadProgress: true })).pipe(
    timeout({
      each: isUpload ? UPLOAD_PATIENCE_MS : PATIENCE_MS,
      with: () => throwError(() => new HttpErrorResponse({ statusText: 'No answer', url })),
    }),
  );
};
