import { type MonoTypeOperatorFunction, tap } from 'rxjs';
import type { Nil, PagedResult } from '#util';

// The type lives in `util`, where the back end can reach it too.
export type { PagedResult };

/** The reply of every single-document endpoint. */
export interface DocResult<T> {
  doc: T | null;
}

export { NIL_UUID } from '#util';

export function emptyDocResult<T = never>(): DocResult<T> {
  return { doc: null };
}

export function emptyPageResult<T = never>(limit = 10): PagedResult<T> {
  return {
    docs: [],
    hasNextPage: false,
    hasPrevPage: false,
    limit,
    nextPage: null,
    offset: 0,
    page: 0,
    pagingCounter: 0,
    prevPage: 0,
    totalDocs: 0,
    totalPages: 0,
  };
}

/**
 * Fails an empty reply, and one that lacks the given field. It comes from something on the way, such
 * as a proxy, and caches would keep it as if the back end had nothing.
 */
export function requireContent<Reply>(field?: keyof Reply): MonoTypeOperatorFunction<Reply> {
  return tap((reply) => {
    if ((reply as Reply | Nil) == null || (field && reply[field] === undefined))
      throw new Error('The answer lacks its content.');
  });
}
