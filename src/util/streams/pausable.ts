import {
  BehaviorSubject,
  dematerialize,
  materialize,
  NEVER,
  type Observable,
  switchMap,
} from 'rxjs';

export interface PausableObservable<T> extends Observable<T> {
  /** Whether the stream is paused. */
  readonly pauser: BehaviorSubject<boolean>;
  pause(): PausableObservable<T>;
  resume(): PausableObservable<T>;
}

/** Lets go of the source while paused, and subscribes to it afresh at each `resume`. */
export function pausable<T>(source: Observable<T>, paused = false): PausableObservable<T> {
  const pauser = new BehaviorSubject(paused);
  const setPaused = (value: boolean) => {
    pauser.next(value);
    return stream;
  };
  const stream: PausableObservable<T> = Object.assign(
    pauser.pipe(
      // As a notification the end of the source gets through the switch, which would swallow it.
      switchMap((isPaused) => (isPaused ? NEVER : source.pipe(materialize()))),
      dematerialize(),
    ),
    { pauser, pause: () => setPaused(true), resume: () => setPaused(false) },
  );
  return stream;
}
