import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { CONDITIONS, pageOfCards, SEARCH_QUERY, type SearchQuery } from '../cards/search-request';
import { HttpError } from '../http/http-error';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { searchRows } from '../search/search-rows';
import { Ratings, type Synergy } from './ratings';
import { filterSynergies, recommend, scoreDeck } from './synergy-rules';

const IDS = Schema.list(Schema.id);
const FORMATS = Schema.list(Schema.text(100), 50);

interface SynergyRequest {
  Params: { oracleId?: string };
  Querystring: PageQuery & {
    orderBy?: string;
    userId?: string;
    populate?: boolean;
    strict?: boolean;
  };
  /** The cards to look among, those to leave out, and those required. */
  Body: { w?: string[]; we?: string[]; r?: string[] } | null;
}

const SYNERGY_REQUEST = {
  querystring: Schema.record(
    {},
    {
      ...PAGE_QUERY,
      orderBy: Schema.text(),
      userId: Schema.id,
      populate: Schema.flag,
      strict: Schema.flag,
    },
  ),
  body: { ...Schema.record({}, { w: IDS, we: IDS, r: IDS }), nullable: true },
};

export function synergyRoutes(server: FastifyInstance, backend: Backend): void {
  const { catalogue, sessions } = backend;
  const ratings = new Ratings(backend.database);
  const populated = (synergy: Synergy) => ({
    ...synergy,
    cards: synergy.oracle_ids.flatMap((id) => catalogue.byOracleId(id) ?? []),
  });
  const decksOf = (formats: string[]) =>
    backend.decks.publicDecks().filter(({ format }) => !formats.length || formats.includes(format));

  server.post<{ Body: { oracle_ids: string[]; score: number } }>(
    '/api/cards/synergy',
    {
      schema: {
        body: Schema.record({
          oracle_ids: Schema.list(Schema.id, 10),
          score: Schema.integer(-5, 5),
        }),
      },
    },
    (request) => {
      const { userId } = sessions.require(request);
      const { oracle_ids, score } = request.body;
      const ids = [...new Set(oracle_ids.map((id) => id.toLowerCase()))];
      // A rating can still be withdrawn when its cards have left the catalogue.
      if (ids.length < 2 || (score && !ids.every((id) => catalogue.byOracleId(id)))) {
        throw new HttpError(400, 'A synergy needs two or more cards of the catalogue.');
      }
      return { doc: populated(ratings.save(userId, ids, score)) };
    },
  );

  for (const path of ['/api/cards/synergy/query', '/api/cards/:oracleId/synergy/query']) {
    server.post<SynergyRequest>(path, { schema: SYNERGY_REQUEST }, (request) => {
      const { query, body, params } = request;
      if (query.userId) sessions.require(request, query.userId);
      const found = filterSynergies(ratings.synergies(query.userId), {
        subject: params.oracleId,
        // A user's own history is asked for strictly too, but among no cards in particular.
        among: query.userId && !body?.w?.length ? undefined : body?.w,
        strict: query.strict,
        without: body?.we,
        required: body?.r,
      }).sort((a, b) =>
        query.orderBy === 'updated' ? b.updated.localeCompare(a.updated) : b.score - a.score,
      );
      return pageOf(found, query, (synergy) => (query.populate ? populated(synergy) : synergy));
    });
  }

  server.post<{
    Querystring: SearchQuery;
    Body: { q?: string[]; w?: string[]; formats?: string[] };
  }>(
    '/api/cards/recommendation',
    {
      schema: {
        querystring: SEARCH_QUERY,
        body: Schema.record({}, { q: CONDITIONS, w: IDS, formats: FORMATS }),
      },
    },
    ({ query, body: { q = [], w = [], formats = [] } }) => {
      const { index } = catalogue;
      const rows = recommend(w, decksOf(formats), ratings.synergies()).flatMap((id) =>
        index.rowsWith('oracle_id', id),
      );
      // Basic lands share a deck with everything, and need nobody's advice.
      const conditions = [...q, '!card_faces.supertypes=Basic', `legalities=${formats.join(',')}`];
      return pageOfCards(
        catalogue,
        searchRows(index, { q: conditions, unique: query.unique }, rows),
        query,
      );
    },
  );

  const deckCard = Schema.record(
    { oracle_id: Schema.id },
    { quantity: { ...Schema.integer(0, 1e6), default: 1 } },
  );
  server.post<{ Body: { cards: { oracle_id: string; quantity: number }[]; formats?: string[] } }>(
    '/api/cards/synergy-power',
    {
      schema: { body: Schema.record({ cards: Schema.list(deckCard, 5000) }, { formats: FORMATS }) },
    },
    ({ body: { cards, formats = [] } }) => ({
      doc: scoreDeck(cards, decksOf(formats), ratings.synergies()),
    }),
  );
}
