import type { EventEmitter } from '@angular/core';
import { DomEvents } from '#util';

/**
 * Ends an event here and reports it on an output, provided that somebody listens there. An event
 * that nobody wants travels on to the enclosing elements.
 */
export function claimEvent<T>(event: Event, output: EventEmitter<T>, value: T): void {
  if (!output.observed) return;
  DomEvents.stopPropagation(event);
  output.emit(value);
}
