import { identity, type MonoTypeOperatorFunction, tap } from 'rxjs';
import { Environment } from '../config';

export interface DebugTapOptions {
  enabled?: boolean;
  level?: 'debug' | 'log' | 'info' | 'warn' | 'error';
}

/** Writes the values of a stream to the console, when enabled and never in a production build. */
export function debugTap<T>(
  label?: string,
  { enabled, level = 'log' }: DebugTapOptions = {},
): MonoTypeOperatorFunction<T> {
  if (!enabled || Environment.production) return identity;
  return tap((value) => console[level](...[label, value].filter(Boolean)));
}
