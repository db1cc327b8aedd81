import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/**
 * Carries the commands of the step box and the backdrop to whoever runs the tour, and tells whether
 * one runs to code that must not load `TourService`.
 */
@Service()
export class TourControlService {
  isTourInProgress = false;

  private readonly starts = new Subject<void>();
  private readonly closes = new Subject<void>();
  private readonly prevs = new Subject<void>();
  private readonly nexts = new Subject<void>();

  readonly startTour$ = this.starts.asObservable();
  readonly close$ = this.closes.asObservable();
  readonly prev$ = this.prevs.asObservable();
  readonly next$ = this.nexts.asObservable();

  startTour(): void {
    this.starts.next();
  }

  close(): void {
    this.closes.next();
  }

  prev(): void {
    this.prevs.next();
  }

  next(): void {
    this.nexts.next();
  }
}
