import { HttpErrorResponse } from '@angular/common/http';
import { isPlainRecord } from '#util';

/** The error of a failed request to our back ends while a user is signed in. */
export class HttpRequestError extends Error {
  override readonly name = 'HttpRequestError';

  constructor(
    message: string,
    readonly data: HttpErrorResponse,
  ) {
    super(message);
  }
}

/** The error response behind a failed request, whether or not anybody was signed in. */
export function errorResponseOf(error: unknown): HttpErrorResponse | undefined {
  if (error instanceof HttpRequestError) return error.data;
  return error instanceof HttpErrorResponse ? error : undefined;
}

/** The status of a failed request (0 when offline); nothing for any other failure. */
export function httpStatusOf(error: unknown): number | undefined {
  return errorResponseOf(error)?.status;
}

/**
 * The status with which the back end itself has refused a request, and said why in a record. A
 * company's filter, a bot check or a hotel's sign-in answers in its place with a page, which says no
 * more about the user than a lost connection does.
 */
export function refusalStatusOf(error: unknown): number | undefined {
  const { status = 0, error: reason } = errorResponseOf(error) ?? {};
  return status >= 400 && status < 500 && isPlainRecord(reason) ? status : undefined;
}
