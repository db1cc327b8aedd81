import type { PagedResult } from '#util';
import { Schema } from './schema';

const DEFAULT_LIMIT = 50;
export const MAX_LIMIT = 1000;

export interface PageQuery {
  page?: number;
  limit?: number;
}

/** The members of `PageQuery`, for a route's query schema. */
export const PAGE_QUERY = { page: Schema.integer(0, 1e9), limit: Schema.integer(0, 1e9) };

/** One page of the items, made into documents. Pages count from 1, and 0 reads as 1. */
export function pageOf<Item, Doc>(
  items: readonly Item[],
  query: PageQuery,
  toDoc: (item: Item) => Doc,
  maxLimit = MAX_LIMIT,
): PagedResult<Doc> {
  const page = query.page || 1;
  const limit = Math.min(query.limit || DEFAULT_LIMIT, maxLimit);
  const offset = (page - 1) * limit;
  const totalPages = Math.ceil(items.length / limit);
  return {
    docs: items.slice(offset, offset + limit).map((item) => toDoc(item)),
    hasNextPage: page < totalPages,
    hasPrevPage: page > 1,
    limit,
    nextPage: page < totalPages ? page + 1 : null,
    offset,
    page,
    pagingCounter: offset + 1,
    prevPage: page > 1 ? page - 1 : null,
    totalDocs: items.length,
    totalPages,
  };
}

/** Like `pageOf`, for the paths whose pages count from 0. */
export const pageFromZero: typeof pageOf = (items, { page = 0, limit }, toDoc, maxLimit) => {
  const result = pageOf(items, { page: page + 1, limit }, toDoc, maxLimit);
  return {
    ...result,
    page,
    nextPage: result.hasNextPage ? page + 1 : null,
    prevPage: result.hasPrevPage ? page - 1 : null,
  };
};

const PAGE_BYTES = 8 * 2 ** 20;

/** Like `pageOf`, but a page also ends before it outgrows 8 MB. It holds at least one item. */
export function pageWithin<Item>(
  items: readonly Item[],
  query: PageQuery,
  sizeOf: (item: Item) => number,
): PagedResult<Item> {
  const limit = Math.min(query.limit || DEFAULT_LIMIT, MAX_LIMIT);
  const starts: number[] = [];
  let used = Infinity;
  for (const [at, item] of items.entries()) {
    const size = sizeOf(item);
    if (used + size > PAGE_BYTES || at - (starts.at(-1) ?? 0) >= limit) {
      starts.push(at);
      used = 0;
    }
    used += size;
  }
  const pages = pageOf(starts, { page: query.page, limit: 1 }, (start) => start);
  const [offset = items.length] = pages.docs;
  const docs = items.slice(offset, starts[query.page || 1]);
  return { ...pages, docs, limit, offset, pagingCounter: offset + 1, totalDocs: items.length };
}
