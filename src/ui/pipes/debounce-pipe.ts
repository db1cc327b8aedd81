import { Pipe, type PipeTransform } from '@angular/core';
import { debounceTime, isObservable, type Observable, of } from 'rxjs';
import { Numbers } from '#util';

/** Passes a stream's value on once no newer one has come for a while. */
@Pipe({ name: 'debounce' })
export class DebouncePipe implements PipeTransform {
  transform<T>(value: Observable<T> | T, ms: number | string = 100): Observable<T> {
    const stream = isObservable(value) ? value : of(value);
    return stream.pipe(debounceTime(Numbers.ensureInteger(ms, 100)));
  }
}
