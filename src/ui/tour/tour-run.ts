import { firstValueFrom, ReplaySubject, takeUntil, timer } from 'rxjs';
import type { TourStep, TourStepEvent } from './tour-step';

/** Stops the sequence of a run that was closed while it waited. */
export class TourClosedError extends Error {}

/** The state of one run of a tour. Nothing of it reaches the next run. */
export class TourRun {
  readonly events = new ReplaySubject<TourStepEvent>();
  readonly closed$ = new ReplaySubject<void>(1);
  isClosed = false;
  /** The step that was found last. It stays while the tour moves on, until its `beforeHide`. */
  step?: TourStep;
  /** Whether that step's box is on screen. */
  isShowing = false;

  close(): void {
    this.isClosed = true;
    this.isShowing = false;
    this.closed$.next();
  }

  /** Waits for `work`, and fails with a `TourClosedError` if the run was closed meanwhile. */
  async survive(work: Promise<unknown>): Promise<void> {
    await work;
    if (this.isClosed) throw new TourClosedError();
  }

  wait(ms: number): Promise<void> {
    const due$ = timer(ms).pipe(takeUntil(this.closed$));
    return this.survive(firstValueFrom(due$, { defaultValue: undefined }));
  }
}
