import {
  distinctUntilChanged,
  map,
  type MonoTypeOperatorFunction,
  pipe,
  throttle,
  timer,
} from 'rxjs';

const WAIT_OF_ONE_LETTER_MS = 700;
const SHORTEST_WAIT_MS = 100;

/**
 * Turns the raw text of a search bar into trimmed, lower-case search terms. Short terms match many
 * items, so they wait longer: "g" 700 ms, "gob" 233 ms, an emptied bar not at all.
 */
export function debounceSearchTerm<
  T extends string | null | undefined,
>(): MonoTypeOperatorFunction<T> {
  return pipe(
    map((text) => (text?.trim().toLowerCase() ?? text) as T),
    distinctUntilChanged(),
    throttle((term) => timer(waitFor(term)), { leading: false, trailing: true }),
  );
}

function waitFor(term: string | null | undefined): number {
  return term ? Math.max(WAIT_OF_ONE_LETTER_MS / term.length, SHORTEST_WAIT_MS) : 0;
}
