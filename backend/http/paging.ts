import type { PagedResult } from '#util';
import { Schema } from './schema';

const DEFAULT_LIMIT = 50;
const MAX_LIMIT = 1000;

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
