import { isObject } from '../objects/kinds';
import { isNumeric } from './reading';

/** A fraction in [0, 1) from the cryptographic source, or the ordinary one where that fails. */
export function randomFraction(): number {
  try {
    const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2));
    // A number holds 53 bits: with more, rounding could reach 1.
    return ((high >>> 11) * 2 ** 32 + low) / 2 ** 53;
  } catch {
    return Math.random();
  }
}

/** A random value, chosen by the shape of the arguments; false when they fit no shape. */
export function rando(): number;
/** A whole number between the bounds, both included, or a real one with "float". */
export function rando(bound: number, otherBound?: number, kind?: 'float'): number;
export function rando(bound: number, kind: 'float'): number;
export function rando(one: boolean, other: boolean): boolean;
export function rando(text: string): string | false;
export function rando<T>(list: readonly T[]): { index: number; value: T } | false;
export function rando<T>(record: Readonly<Record<string, T>>): { key: string; value: T } | false;
export function rando(a?: unknown, b?: unknown, c?: unknown): unknown;
export function rando(a?: unknown, b?: unknown, c?: unknown): unknown {
  if (a === null || b === null || c === null) return false;
  if (a === undefined) return randomFraction();
  if (isNumeric(a)) return randomNumber(a, b, c);
  if (typeof a === 'boolean') return b === !a && c === undefined && randomFraction() < 0.5;
  return b === undefined && randomMember(a);
}

function randomNumber(a: number, b: unknown, c: unknown): number | false {
  if (b === undefined) return wholeBetween(0, a);
  if (isFloatWord(b)) return c === undefined && realBetween(0, a);
  if (!isNumeric(b)) return false;
  if (isFloatWord(c)) return realBetween(a, b);
  return c === undefined && wholeBetween(a, b);
}

function randomMember(source: unknown): unknown {
  if (isObject(source)) {
    const keys = Object.keys(source);
    const key = keys[wholeBetween(0, keys.length - 1)];
    return key !== undefined && { key, value: source[key] };
  }
  if ((typeof source !== 'string' && !Array.isArray(source)) || !source.length) return false;
  const index = wholeBetween(0, source.length - 1);
  return typeof source === 'string' ? source[index] : { index, value: source[index] };
}

function wholeBetween(a: number, b: number): number {
  const lower = Math.floor(Math.min(a, b));
  const upper = Math.floor(Math.max(a, b));
  return Math.floor(randomFraction() * (upper - lower + 1)) + lower;
}

function realBetween(a: number, b: number): number {
  return Math.min(a, b) + randomFraction() * Math.abs(a - b);
}

function isFloatWord(value: unknown): boolean {
  return typeof value === 'string' && value.trim().toLowerCase() === 'float';
}
