import { inject, PLATFORM_ID, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, type Observable, of } from 'rxjs';
import { TourControlService } from './tour-control-service';
import type { TourOptions } from './tour-options';
import { TourOptionsService } from './tour-options-service';
import type { TourStepEvent } from './tour-step';
import { TourStepService } from './tour-step-service';

/** Starts guided tours, one at a time. Inject it only in code that is loaded on demand. */
@Service()
export class TourService {
  private readonly isBrowser = inject(PLATFORM_ID) !== 'server';
  private readonly control = inject(TourControlService);
  private readonly options = inject(TourOptionsService);

  private tour$: Observable<TourStepEvent> = EMPTY;

  constructor() {
    inject(TourStepService)
      .tourStarted$.pipe(takeUntilDestroyed())
      .subscribe((tour$) => {
        this.control.isTourInProgress = true;
        this.tour$ = tour$;
        tour$.subscribe({ complete: () => (this.control.isTourInProgress = false) });
      });
  }

  /**
   * Returns the steps that were shown so far and those to come; it completes when the tour has
   * ended. The tour runs without a subscriber too. While one runs, this returns that one.
   */
  startTour(options?: TourOptions): Observable<Partial<TourStepEvent>> {
    if (!this.isBrowser) return of({});
    if (this.control.isTourInProgress) return this.tour$;
    if (options) this.options.setOptions(options);
    this.control.startTour();
    return this.tour$;
  }

  closeTour(): void {
    if (this.control.isTourInProgress) this.control.close();
  }

  isTourInProgress(): boolean {
    return this.control.isTourInProgress;
  }
}
