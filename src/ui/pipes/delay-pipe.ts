import { Pipe, type PipeTransform } from '@angular/core';
import { delay, isObservable, type Observable, of } from 'rxjs';
import { Numbers } from '#util';

/** Gives a value, or each value of a stream, a while later. */
@Pipe({ name: 'delay' })
export class DelayPipe implements PipeTransform {
  transform<T>(value: Observable<T> | T, ms: number | string = 100): Observable<T> {
    const stream = isObservable(value) ? value : of(value);
    return stream.pipe(delay(Numbers.ensureInteger(ms, 100)));
  }
}
