import type { HttpInterceptorFn } from '@angular/common/http';
import { computed, inject, Service, signal, untracked } from '@angular/core';
import { defer, finalize } from 'rxjs';

/** The URLs of background requests, which don't show the progress bar. */
const QUIET_URLS = /users|validate/i;

/** Counts the work that the user is waiting for. */
@Service()
export class RequestProgress {
  private readonly open = signal(0);
  private readonly known = signal<number | null>(null);

  readonly percent = this.known.asReadonly();
  readonly isBusy = computed(() => this.open() > 0);

  /** Shows the progress bar until the returned function is called. */
  start(): () => void {
    let isOpen = true;
    this.count(1);
    return () => {
      if (isOpen) this.count(-1);
      isOpen = false;
    };
  }

  /** Sets the progress, for work that knows how far it is. Null lets the bar creep again. */
  set(percent: number | null): void {
    this.known.set(percent);
  }

  private count(step: number): void {
    // A request may start while a template is read, where signals must not be written.
    untracked(() => this.open.update((open) => open + step));
  }
}

export const watchRequests: HttpInterceptorFn = (request, next) => {
  if (QUIET_URLS.test(request.url)) return next(request);
  const progress = inject(RequestProgress);
  return defer(() => {
    const finish = progress.start();
    return next(request).pipe(finalize(finish));
  });
};
