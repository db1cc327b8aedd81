import { interval, type MonoTypeOperatorFunction, Observable } from 'rxjs';

/**
 * Fails a stream that emits nothing for so many seconds. Ticks are counted: a phone may stop the
 * page for longer than that, and the answer arrives only after it has woken.
 */
export function failWhenSilent<T>(seconds: number): MonoTypeOperatorFunction<T> {
  return (source) =>
    new Observable<T>((subscriber) => {
      let left = seconds;
      const ticks = interval(1000).subscribe(() => {
        if (--left <= 0) subscriber.error(new Error(`No answer for ${seconds} seconds.`));
      });
      ticks.add(
        source.subscribe({
          next: (value) => {
            left = seconds;
            subscriber.next(value);
          },
          error: (error: unknown) => subscriber.error(error),
          complete: () => subscriber.complete(),
        }),
      );
      return ticks;
    });
}
