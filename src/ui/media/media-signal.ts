import { inject, type Signal } from '@angular/core';
import { signalOf } from '#platform';
import { MediaService } from './media-service';

/** Whether a breakpoint query matches, as a field of a component: `wide = mediaSignal('>md')`. */
export function mediaSignal(query: string): Signal<boolean> {
  return signalOf(inject(MediaService).whenMedia(query));
}
