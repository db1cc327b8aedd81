import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MediaService } from './media-service';

/** Whether a breakpoint query matches, as a field of a component: `wide = mediaSignal('>md')`. */
export function mediaSignal(query: string): Signal<boolean> {
  return toSignal(inject(MediaService).whenMedia(query), { requireSync: true });
}
