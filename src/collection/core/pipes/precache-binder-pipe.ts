import { inject, Pipe, type PipeTransform } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { Nil } from '#util';
import type { Binder, PopulatedBinder } from '../records';
import { BinderPrecacher } from './binder-precacher';

/** Gives the binder populated, when its turn in the background has come. */
@Pipe({ name: 'precacheBinder' })
export class PrecacheBinderPipe implements PipeTransform {
  private readonly precacher = inject(BinderPrecacher);

  transform(binder: Binder | Nil): Observable<PopulatedBinder | null> {
    return binder ? this.precacher.precache(binder) : of(null);
  }
}
