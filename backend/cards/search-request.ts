import type { Card } from '#cards/core/pure';
import type { PagedResult } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { withPriceMotion } from '../prices/price-motion';

export interface SearchQuery extends PageQuery {
  unique?: string;
  select?: string[];
  sort?: string[];
  /** A day, before which cards are left out. */
  date?: string;
}

export const SEARCH_QUERY = Schema.record(
  {},
  {
    ...PAGE_QUERY,
    unique: Schema.text(),
    select: Schema.list(Schema.text(), 100),
    sort: Schema.list(Schema.text(), 20),
    date: Schema.text(),
  },
);

export const CONDITIONS = Schema.list({ type: 'string' }, 200);

/** The bulky fields, which a list of cards carries only where `select` names them. */
const ON_REQUEST = ['all_parts', 'annotations', 'purchase_uris', 'rulings'] as const;

/** The page of the rows that a query asks for, with the fields that it selects. */
export function pageOfCards(
  catalogue: Catalogue,
  rows: number[],
  query: SearchQuery,
): PagedResult<Card> {
  const selected = new Set(query.select?.flatMap((fields) => fields.split(',')));
  const page = pageOf(rows, query, (row) => row);
  const docs = catalogue.cardsAt(page.docs).map((full) => {
    const card: Card = selected.has('price_motion') ? withPriceMotion(full, catalogue) : full;
    for (const field of ON_REQUEST) if (!selected.has(field)) card[field] = undefined;
    return card;
  });
  return { ...page, docs };
}
