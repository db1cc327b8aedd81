import { defaultIfEmpty, defer, EMPTY, expand, last, map, type Observable, take } from 'rxjs';
import type { PagedResult } from './results';

export interface PageWalkOptions {
  /**
   * For callers that take "not listed" to mean "deleted": a missing or malformed reply, or fewer
   * documents than the back end counted, fails the walk instead of ending it.
   */
  strict?: boolean;
  /** Asks for no further page once this many documents are in. The last page is not cut. */
  wanted?: number;
}

export class IncompleteListingError extends Error {
  override readonly name = 'IncompleteListingError';
}

type Page<T> = Pick<PagedResult<T>, 'docs'> & Partial<PagedResult<T>>;

/** Reads page 1 and every page after it, and gives all their documents once, in order. */
export function readAllPages<T>(
  requestPage: (page: number) => Observable<Page<T> | null | undefined>,
  { strict = false, wanted = Infinity }: PageWalkOptions = {},
): Observable<T[]> {
  return defer(() => {
    const docs: T[] = [];
    let counted = 0;

    /** Takes in one page and gives the number of the next, if there is one to ask for. */
    const read = (page: number): Observable<number | null> =>
      requestPage(page).pipe(
        take(1),
        defaultIfEmpty(null),
        map((reply) => {
          if (strict && !(Array.isArray(reply?.docs) && Number.isInteger(reply.totalDocs))) {
            throw new IncompleteListingError(`Page ${page} of the listing could not be read.`);
          }
          // The highest count, since a deletion between two pages makes the walk skip a document.
          counted = Math.max(counted, reply?.totalDocs ?? 0);
          if (!Array.isArray(reply?.docs) || !reply.docs.length) return null;
          for (const doc of reply.docs) docs.push(doc);
          const next = reply.nextPage ?? 0;
          return next > page && docs.length < wanted ? next : null;
        }),
      );

    return read(1).pipe(
      expand((next) => (next ? read(next) : EMPTY)),
      last(),
      map(() => {
        if (strict && countDistinct(docs) < Math.min(counted, wanted)) {
          throw new IncompleteListingError(`The listing lacks some of its ${counted} documents.`);
        }
        return docs;
      }),
    );
  });
}

/** A document that moved between two pages comes twice, and must not hide the one it displaced. */
function countDistinct(docs: readonly unknown[]): number {
  return new Set(docs.map((doc) => (doc as { id?: unknown } | null)?.id ?? doc)).size;
}
