import { EMPTY, type Observable, of } from 'rxjs';
import { queryText, type QueryValue } from './request-url';

type FailureCallback = (error: unknown) => void;

export class ApiUtil {
  /** The query text for the values that are set; the empty text when none is. */
  static toQueryParam(name: string, values: QueryValue | readonly QueryValue[]): string {
    if (!name?.trim()) throw new Error('Query parameter name must not be nil or empty');
    return queryText({ [name]: [values].flat().filter(Boolean) });
  }

  /**
   * For `catchError`: logs the failure, then gives the fallback in place of the reply. A fallback
   * that is a function is told of the failure instead, and the stream ends without a value.
   */
  static handleError(
    operation: string,
    fallback: FailureCallback,
  ): (error: unknown) => Observable<never>;
  static handleError<T = undefined>(
    operation?: string,
    fallback?: T,
  ): (error: unknown) => Observable<T>;
  static handleError(operation = 'operation', fallback?: unknown) {
    return (error: unknown) => {
      console.error(error);
      ApiUtil.log(`${operation} failed: ${(error as Error | undefined)?.message}`);
      if (typeof fallback !== 'function') return of(fallback);
      fallback(error);
      return EMPTY;
    };
  }

  /** Silent: a place for a breakpoint or a spy while tracing requests. */
  static log(..._values: unknown[]): void {}
}
