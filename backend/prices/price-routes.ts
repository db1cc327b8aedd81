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
  return [...new Set(movers.map(({ id }) => id))];
}

/** Only the sample has a price history: with real cards there are no movers and no trends. */
export function priceRoutes(server: FastifyInstance, { catalogue }: Backend): void {
  const { isSample } = catalogue.facts;
  const cardsOf = (ids: string[]) => ids.flatMap((id) => catalogue.byId(id) ?? []);
  let categories: MoverLists | undefined;

  server.get<{ Querystring: { populate?: boolean } }>(
    '/api/cards/movers',
    { schema: { querystring: Schema.record({}, { populate: Schema.flag }) } },
    ({ query }) => {
      categories ??= moversOf(
        isSample ? catalogue.index.rows.map((row) => catalogue.cardAt(row)) : [],
      );
      const population = query.populate ? cardsOf(moverIds(categories)) : [];
      return { doc: { categories, population, queried: new Date().toISOString() } };
    },
  );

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
        isSample ? cardsOf([...new Set(body.ids.map((id) => id.toLowerCase()))]) : [],
        query,
        (card) => ({
          id: card.id,
          trends: priceTrendsOf(card),
        }),
      ),
  );

  server.get('/api/v1/exchange-rates', { schema: {} }, exchangeRates);
}
