import { createContext, Script } from 'node:vm';

const CALL = new Script('work()');
const SCOPE: { work?: () => unknown } = {};
createContext(SCOPE);

/**
 * Runs work that could hold up the one thread that answers everybody, and throws when it takes
 * longer. Since it may end anywhere, it must not change anything.
 */
export function withinTime<Result>(milliseconds: number, work: () => Result): Result {
  try {
    SCOPE.work = work;
    return CALL.runInContext(SCOPE, { timeout: milliseconds }) as Result;
  } finally {
    delete SCOPE.work;
  }
}
