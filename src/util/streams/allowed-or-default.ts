import {
  distinctUntilChanged,
  identity,
  map,
  type OperatorFunction,
  pipe,
  shareReplay,
  type ShareReplayConfig,
} from 'rxjs';
import { equal } from '../objects';

export interface AllowedOrDefaultOptions<T, Result = T> extends Partial<ShareReplayConfig> {
  /** The allowed values. Without any, every present value is allowed. */
  allowed?: readonly T[];
  default?: T;
  /** Applied to the distinct values before they are shared. */
  pipe?: OperatorFunction<T, Result>;
}

/** A shared stream of a setting, with the default in place of a missing or unknown value. */
export function allowedOrDefault<T, Result = T>({
  allowed,
  default: fallback,
  pipe: refine,
  ...sharing
}: AllowedOrDefaultOptions<T, Result> = {}): OperatorFunction<T | null | undefined, Result> {
  const accepts = (value: T | null | undefined) =>
    allowed?.length ? allowed.includes(value as T) : value != null;
  return pipe(
    map((value) => (accepts(value) ? value : fallback) as T),
    distinctUntilChanged<T>(equal),
    refine ?? (identity as OperatorFunction<T, Result>),
    shareReplay({ bufferSize: 1, refCount: true, ...sharing }),
  );
}
