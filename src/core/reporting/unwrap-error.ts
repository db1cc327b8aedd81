/*
 * Reduces whatever was thrown to one error with a name and a stack. It follows wrapped errors
 * inwards by recursion, then returns a proper Error untouched or builds a replacement from the
 * fields it finds.
 */
import type { ReportedError } from '#platform';

type Thrown = Partial<ReportedError> & { originalError?: unknown; inner?: unknown };

/**
 * Goes by shape as well as by class, so a plain object with a name and a message also counts.
 */
export function isError(value: unknown): value is Error {
  const { name, message } = (value ?? {}) as Thrown;
  return value instanceof Error || !!(name && message);
}

/** Makes a proper error of whatever was thrown, and gives the innermost of wrapped ones. */
export function unwrapError(value: unknown, seen: readonly unknown[] = []): ReportedError {
  if (!value) return Object.assign(new Error('Thrown error was null.'), { name: 'Null error' });
  const thrown: Thrown = isError(value) ? value : fieldsOf(value);
  // originalError goes before inner. The list of those seen ends a cycle: if A and B wrap each
  // other, A leads to B, back to A, and stops there.
  const inner = [thrown.originalError, thrown.inner].find(
    (wrapped) => isError(wrapped) && !seen.includes(wrapped),
  );
  if (inner) return unwrapError(inner, [...seen, inner]);
  if (thrown instanceof Error && thrown.name && thrown.stack !== undefined) return thrown;

  const { message, data }: Thrown = thrown;
  const identity = { name: thrown.name || 'UnknownError', stack: thrown.stack ?? '' };
  // Without a message the result is a plain object that keeps the thrown fields, not an Error.
  if (!message) return { ...thrown, ...identity };
  return Object.assign(new Error(message), identity, { data });
}

/** A thrown text is its own message. */
function fieldsOf(value: unknown): Thrown {
  return typeof value === 'object' ? { ...value } : { message: String(value) };
}
