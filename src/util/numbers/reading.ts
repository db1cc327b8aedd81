const NUMBER_WORDS = (
  'zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen ' +
  'fifteen sixteen seventeen eighteen nineteen twenty'
).split(' ');

/** The decimal number with which the value's text begins, or the fallback. Never fails. */
export function ensureFloat(value: unknown, fallback?: number): number;
export function ensureFloat<F>(value: unknown, fallback: F): number | F;
export function ensureFloat(value: unknown, fallback: unknown = 0): unknown {
  // Adding 0 turns -0 into 0, as reading its text would.
  const read = typeof value === 'number' ? value + 0 : parseFloat(textOf(value));
  return Number.isFinite(read) ? read : fallback;
}

/** The whole number with which the value's text begins, or the fallback. Never fails. */
export function ensureInteger(value: unknown, fallback?: number): number;
export function ensureInteger<F>(value: unknown, fallback: F): number | F;
export function ensureInteger(value: unknown, fallback: unknown = 0): unknown {
  if (Number.isSafeInteger(value)) return (value as number) + 0;
  const read = parseInt(textOf(value), 10);
  return Number.isInteger(read) ? read : fallback;
}

/** Whether the value is a finite number: false for NaN and for numeric strings. */
export function isNumeric(value: unknown): value is number {
  return Number.isFinite(value);
}

export function isInteger(value: unknown): value is number {
  return Number.isInteger(value);
}

/** The number that a lower-case word from "zero" to "twenty" names; 0 for any other text. */
export function parse(text: string | null | undefined): number {
  return Math.max(NUMBER_WORDS.indexOf(text?.trim() ?? ''), 0);
}

function textOf(value: unknown): string {
  try {
    return String(value);
  } catch {
    // A record without a prototype, or with "toString" as a key, has no text.
    return '';
  }
}
