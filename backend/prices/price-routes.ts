/*
 * Serves the movers, the trends of requested cards and the exchange rates. The mover lists are
 * fetched once, when the routes are registered, and each request for them shares that object;
 * cards and trends are looked up per request.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { exchangeRates } from './exchange-rates';
import { type MoverLists, moversOf } from './movers';
import { priceTrendsOf } from './price-motion';

function moverIds(lists: MoverLists): string[] {
  const movers = Object.values(lists)
    .flatMap((periods) => Object.values(periods))
    .flatMap((metrics) => Object.values(metrics))
    .flatMap((points) => Object.values(points).flat());
  // A printing can stand in several lists, say under both modern and legacy, but its card is sent
  // once, at its first place.
  return [...new Set(movers.map(({ id }) => id))];
}

/** Real cards have movers and trends once bulk files of two days have been loaded. */
export function priceRoutes(server: FastifyInstance, { catalogue, database }: Backend): void {
  const { priceDays } = catalogue;
  // An id that the catalogue doesn't know is dropped without an error, so the result can be
  // shorter than the list of ids.
  const cardsOf = (ids: string[]) => ids.flatMap((id) => catalogue.byId(id) ?? []);
  const categories = moversOf(catalogue, database);

  server.get<{ Querystring: { populate?: boolean } }>(
    '/api/cards/movers',
    { schema: { querystring: Schema.record({}, { populate: Schema.flag }) } },
    ({ query }) => {
      const population = query.populate ? cardsOf(moverIds(categories)) : [];
      return { doc: { categories, population, queried: new Date().toISOString() } };
    },
  );

  // Ids are put in lower case before duplicates go, so "AB1" and "ab1" count as one. Without price
  // days the page is built from an empty list.
  server.post<{ Querystring: PageQuery; Body: { ids: string[] } }>(
    '/api/cards/movers/bulk',
    {
      schema: {
        querystring: Schema.record({}, PAGE_QUERY),
        body: Schema.record({ ids: Schema.list(Schema.id) }),
      },
    },
    ({ query, body }) =>
      pageOf(
        priceDays ? cardsOf([...new Set(body.ids.map((id) => id.toLowerCase()))]) : [],
        query,
        (card) => ({
          id: card.id,
          trends: priceDays && priceTrendsOf(card, priceDays),
        }),
      ),
  );

  server.get('/api/v1/exchange-rates', { schema: {} }, exchangeRates);
}
