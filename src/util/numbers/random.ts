import { rando } from './rando';
import { ensureInteger } from './reading';

/** A fraction in [0, 1). */
export function getRandom(): number {
  return rando();
}

/** A whole number from `min` to `max`, both included. */
export function getRandomIntInclusive(min?: number, max?: number): number {
  return rando(ensureInteger(min), ensureInteger(max));
}

/** A whole number strictly between `min` and `max`. */
export function getRandomInt(min?: number, max?: number): number {
  return rando(ensureInteger(min, -1) + 1, ensureInteger(max, 1) - 1);
}

/** A real number in [min, max), the bounds read as whole numbers. */
export function getRandomInclusive(min?: number, max?: number): number {
  return rando(ensureInteger(min), ensureInteger(max), 'float');
}
