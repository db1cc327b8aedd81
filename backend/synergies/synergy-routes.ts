/*
 * Registers the routes that rate card combinations, list rated ones, recommend cards for a deck
 * and score a deck. One Ratings and one PublicDecks are made at registration and shared by the
 * handlers, so what one request saves can be read by the next. Only saving a rating, or listing
 * one user's ratings, goes through a session; recommendations and scores are worked out from the
 * request, the ratings and the public decks.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { CONDITIONS, pageOfCards, SEARCH_QUERY, type SearchQuery } from '../cards/search-request';
import { HttpError } from '../http/http-error';
import { MAX_LIMIT, PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { searchRows } from '../search/search-rows';
import { kindredRows } from './kindred-rows';
import { PublicDecks } from './public-decks';
import { Ratings, type Synergy } from './ratings';
import { sampleRatings } from './sample-ratings';
import { scoreDeck } from './score-deck';
import { filterSynergies, recommend } from './synergy-rules';

const IDS = Schema.list(Schema.id);
const FORMATS = Schema.list(Schema.text(100), 50);

/**
 * The two query paths share this shape. On the path without an id, oracleId is undefined, and
 * filterSynergies then keeps synergies of whatever card.
 */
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

/**
 * The body may be null, so the handler must read it through optional chaining.
 */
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
  const ratings = new Ratings(backend.database, sampleRatings(catalogue));
  const publicDecks = new PublicDecks(backend.database, backend.decks.documents);
  const isBasicLand = (oracleId: string) => {
    // The first row stands for the card. An id without a row counts as not basic instead of
    // failing.
    const [row] = catalogue.index.rowsWith('oracle_id', oracleId);
    const supertypes = catalogue.index.column('card_faces.supertypes');
    return row !== undefined && supertypes.entryAt(row).includes('Basic');
  };
  // Ids that the catalogue no longer knows are dropped, so cards can be shorter than oracle_ids
  // and must not be matched to it by position.
  const populated = (synergy: Synergy) => ({
    ...synergy,
    cards: synergy.oracle_ids.flatMap((id) => catalogue.byOracleId(id) ?? []),
  });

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
      // The rating is saved under the session's user; the body has no say in whose it is.
      const { userId } = sessions.require(request);
      const { oracle_ids, score } = request.body;
      // Lower case comes before the Set, so one id sent twice in different case counts once. Such
      // a pair leaves a single id and gets the 400 below.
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
      // This must come before the ratings are read, since userId picks whose ratings they are.
      if (query.userId) sessions.require(request, query.userId);
      // With subject A, w [B] and a synergy of A, B and C, the plain filter keeps it because B is
      // listed, while strict drops it because C is not. The filter returns a new array, so sorting
      // in place leaves the list from ratings as it was.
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
      // A deck's total and its anti-synergies, which come last, need the whole list.
      const page = { ...query, limit: query.limit || MAX_LIMIT };
      return pageOf(found, page, (synergy) => (query.populate ? populated(synergy) : synergy));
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
      // One flat list, as recommend counts deck by deck. With w [A, B], a deck of A, B and C gives
      // C two points and a deck of A and C one more; a synergy of A and C scored -3 then brings C
      // to 0, which drops it.
      const decks = publicDecks.poolsOf(formats).flatMap((pool) => [...pool.decks()]);
      const partners = recommend(w, decks, ratings.synergies()).flatMap((id) =>
        index.rowsWith('oracle_id', id),
      );
      // Many formats have no public deck, so cards that resemble the deck's own fill up the list.
      const rows = [...new Set([...partners, ...kindredRows(index, w)])];
      // Basic lands share a deck with everything, and need nobody's advice.
      const conditions = [...q, '!card_faces.supertypes=Basic', `legalities=${formats.join(',')}`];
      // The Set above keeps the first place of a repeated row, so partners stay ahead of cards
      // that merely resemble the deck.
      return pageOfCards(
        catalogue,
        searchRows(index, { q: conditions, unique: query.unique }, rows),
        query,
      );
    },
  );

  // A card sent without a quantity counts as one copy, so the handler can take the number as
  // given.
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
      doc: scoreDeck(cards, publicDecks.peersOf(formats), isBasicLand),
    }),
  );
}
