/*
 * Serves the card routes: searches, recent and random cards, single printings, and sets. Searches
 * work on row numbers of the index, and cards are read only for the rows that a reply shows.
 * Replies that depend on the catalogue alone are made at the first request and kept in the cache
 * until they are cleared.
 */
import type { FastifyInstance } from 'fastify';
import { randomInt } from 'node:crypto';
import type { Backend } from '../backend';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import { Schema } from '../http/schema';
import { withPriceMotion } from '../prices/price-motion';
import type { CardIndex } from '../search/card-index';
import { searchRows } from '../search/search-rows';
import { allowedValues } from './allowed-values';
import { CONDITIONS, pageOfCards, SEARCH_QUERY, type SearchQuery } from './search-request';

const MAX_RANDOM = 100;

interface SearchRequest {
  Querystring: SearchQuery;
  Body: { q?: string[] };
}

/** Newest first, by the day on which a card was first shown. */
function recentRows(index: CardIndex, since = ''): number[] {
  // Cuts a timestamp down to its day, so "2026-03-01T12:00" becomes "2026-03-01". Without a date
  // this is empty, and every day passes the filter.
  const firstDay = since.slice(0, 10);
  const dayOf = (row: number) =>
    index.valueAt('preview.previewed_at', row) || index.valueAt('released_at', row);
  // Only the distinct days get sorted, not all rows, and rows of one day keep their order in the
  // index. Comparing as text works because calendar dates have the year first.
  return [...Map.groupBy(index.rows, dayOf)]
    .filter(([day]) => day >= firstDay)
    .sort(([a], [b]) => b.localeCompare(a))
    .flatMap(([, rows]) => rows);
}

/**
 * Each pick is spliced out of the array, so no card comes twice. The length never exceeds the
 * number of cards, which also keeps randomInt from being called with 0, where it would throw.
 */
function randomRows(index: CardIndex, count: number): number[] {
  const cards = searchRows(index, { unique: 'true' });
  const length = Math.min(count, cards.length, MAX_RANDOM);
  return Array.from({ length }).flatMap(() => cards.splice(randomInt(cards.length), 1));
}

function searchRoutes(server: FastifyInstance, { catalogue, cache }: Backend): void {
  const { index } = catalogue;
  const schema = { querystring: SEARCH_QUERY, body: Schema.record({}, { q: CONDITIONS }) };

  server.post<SearchRequest>('/api/cards', { schema }, ({ query, body }) =>
    pageOfCards(catalogue, searchRows(index, { ...query, ...body }), query),
  );

  // Page 1 holds the newest cards, each once. A page ends on its newest: the client reverses it.
  server.post<SearchRequest>('/api/cards/recent', { schema }, ({ query, body }) => {
    // The query comes after the default, so a request may set its own unique.
    const search = { unique: 'true', ...query, ...body };
    const rows = searchRows(index, search, recentRows(index, query.date));
    const page = pageOfCards(catalogue, rows, query);
    return { ...page, docs: [...page.docs].reverse() };
  });

  server.get<{ Querystring: { sample?: number } }>(
    '/api/cards/random',
    { schema: { querystring: Schema.record({}, { sample: Schema.integer(0, 1e9) }) } },
    ({ query }) => randomRows(index, query.sample ?? 1).map((row) => catalogue.cardAt(row)),
  );

  // The handler takes no arguments, so nothing of the request can find its way into the kept
  // reply.
  const allowed = cache.single('allowed_values', () => ({ doc: allowedValues(index) }));
  server.get('/api/cards/allowed_values', { schema: {} }, allowed);

  // Without an id, so that the device chooses the printing by its user's preferences.
  const names = cache.single('quick_search_values', () => ({
    docs: searchRows(index, { unique: 'name' }).map((row) => ({
      oracle_id: index.valueAt('oracle_id', row),
      name: index.valueAt('name', row),
    })),
  }));
  server.get('/api/cards/quick_search_values', { schema: {} }, names);
}

function singleCardRoutes(server: FastifyInstance, catalogue: Catalogue): void {
  // An unknown card is an ordinary reply with a null doc, not a 404.
  const docOf = (card: FullCard | undefined) => ({
    doc: card ? withPriceMotion(card, catalogue) : null,
  });

  // Fastify prefers fixed path segments to parameters, so "/api/cards/random" and
  // "/api/cards/sets" reach their own handlers whatever the order of registration.
  server.get<{ Params: { id: string } }>(
    '/api/cards/:id',
    { schema: { params: Schema.record({ id: Schema.id }) } },
    // Anything but a UUID is an unknown path rather than an unknown card.
    ({ params: { id } }, reply) =>
      /^[\da-f-]{36}$/i.test(id) ? docOf(catalogue.byId(id)) : reply.callNotFound(),
  );

  // The name is there for people to read, and may be missing or hold slashes.
  for (const path of ['/api/cards/:set/:number', '/api/cards/:set/:number/*']) {
    server.get<{ Params: { set: string; number: string } }>(
      path,
      { schema: { params: Schema.record({ set: Schema.id, number: Schema.id }) } },
      ({ params }) => docOf(catalogue.byNumber(params.set, params.number)),
    );
  }
}

function setRoutes(server: FastifyInstance, { catalogue, cache }: Backend): void {
  const { index } = catalogue;
  const { sets } = catalogue.facts;
  const dictionary = cache.group<{ id: string; oracle_id: string }[]>('set_dictionary');
  // Only the request's code is trimmed and lowered, so this relies on the sets having lower-case
  // codes.
  const setOf = (code: string) => sets.find((set) => set.code === code.trim().toLowerCase());
  // With the former printings, so that a list that holds one counts towards the set.
  const printingsOf = (code: string) =>
    dictionary(code, () =>
      [...index.rowsWith('set_code', code), ...index.formerRowsIn(code)].map((row) => ({
        id: index.valueAt('id', row),
        oracle_id: index.valueAt('oracle_id', row),
      })),
    );

  const allSets = cache.single('sets', () => ({ docs: sets }));
  server.get('/api/cards/sets', { schema: {} }, allSets);

  server.get<{ Querystring: { codes?: string } }>(
    '/api/cards/sets/dictionary',
    { schema: { querystring: Schema.record({}, { codes: Schema.text(4000) }) } },
    ({ query: { codes = '' } }) => {
      // Unknown codes are dropped and spellings merged: with a set "lea", the text "LEA, lea,none"
      // leaves just "lea". The cache gets its keys from here, so there can't be more of them than
      // there are sets.
      const known = new Set(codes.split(',').flatMap((code) => setOf(code)?.code ?? []));
      return { doc: Object.fromEntries([...known].map((code) => [code, printingsOf(code)])) };
    },
  );

  // A code that no set has gives a null doc, as an unknown card does.
  server.get<{ Params: { code: string } }>(
    '/api/cards/sets/:code',
    { schema: { params: Schema.record({ code: Schema.id }) } },
    ({ params }) => ({ doc: setOf(params.code) ?? null }),
  );
}

export function cardRoutes(server: FastifyInstance, backend: Backend): void {
  searchRoutes(server, backend);
  singleCardRoutes(server, backend.catalogue);
  setRoutes(server, backend);
}
