import { Service } from '@angular/core';
import type { TourStep } from './tour-step';

export interface TourAnchor {
  readonly element: HTMLElement;
  name(): string;
  /** A new record at every call, so that nothing of one run of a tour reaches the next. */
  createStep(): TourStep;
}

/** All living anchors, oldest first. Pages load this much of the tours, and no more. */
@Service()
export class TourAnchors {
  readonly all = new Set<TourAnchor>();
}
