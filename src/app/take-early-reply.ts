import { type HttpInterceptorFn, type HttpRequest, HttpResponse } from '@angular/common/http';
import { catchError, from, map } from 'rxjs';

/** The cards page's first search, which index.html sends while the application still loads. */
export interface EarlyRequest {
  url: string;
  body: string;
  /** The parsed reply. Missing where the request was not sent, or its reply is used up or stale. */
  reply?: Promise<unknown>;
  /** Tells index.html that the guess was right, so that it sends the request at the next start. */
  confirm(): void;
}

function isSame(request: HttpRequest<unknown>, early: EarlyRequest): boolean {
  return (
    request.method === 'POST' &&
    request.urlWithParams === early.url &&
    request.serializeBody() === early.body &&
    // The early request had no token, and a user may be answered otherwise.
    !request.headers.has('authorization')
  );
}

/** Answers the very request that index.html has sent with its reply. Must be the last interceptor. */
export const takeEarlyReply: HttpInterceptorFn = (request, next) => {
  const early = (window as { earlyRequest?: EarlyRequest }).earlyRequest;
  if (!early || !isSame(request, early)) return next(request);
  early.confirm();
  const { reply, url } = early;
  if (!reply) return next(request);
  early.reply = undefined;
  return from(reply).pipe(
    map((body) => new HttpResponse({ body, url })),
    catchError(() => next(request)),
  );
};
