/*
 * Connects the deck functions to their HTTP routes. Stored decks go through the shared document
 * routes and their history through the deck store, which decides what a reader gets. Validation,
 * bracket assessment and conversion store nothing: a schema bounds the request, a time limit made
 * for that request bounds the work, and the result goes straight back. Validation and assessment
 * first turn the listed ids into played cards.
 */
import type { FastifyInstance } from 'fastify';
import { BRACKETS, type ValidationDeckBody } from '#decks/core/pure';
import type { Backend } from '../backend';
import { BRACKET_TAGS } from '../catalogue/bracket-tags';
import { documentRoutes } from '../documents/document-routes';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { type JsonSchema, Schema } from '../http/schema';
import { TimeLimit } from '../search/time-limit';
import { assessBracket } from './assess-bracket';
import { convertDeck, type OldDeck } from './convert-deck';
import { type ListedDeck, readPlayedCards } from './played-cards';
import { validateDeck } from './validate-deck';

const MAX_ASSESSED_ENTRIES = 5000;
const MAX_CONVERTED_DECKS = 1000;

const TOO_MUCH = 'This is too much to work through at once.';

const TEXT = { type: 'string' };
const named = (names: string[], schema: JsonSchema) =>
  Object.fromEntries(names.map((name) => [name, schema]));

/**
 * Asks no more than the diff and the pages of those who open the deck need: a deck that is refused
 * would stay on its device for good.
 */
const TAGGED = Schema.openRecord({ tags: Schema.list(TEXT) });
/** An entry has some twenty details. The diff would take seconds for some hundred thousand. */
const ENTRY_DETAILS = { ...TAGGED, maxProperties: 100 };
const STORED_MEMBERS = {
  ...named(['name', 'description', 'format', 'notes'], TEXT),
  featuredCard: Schema.openRecord({ refId: TEXT }),
  details: TAGGED,
  ...named(
    ['main', 'sb', 'command', 'maybe', 'tokens'],
    Schema.list(
      Schema.openRecord({ id: TEXT, oracle_id: TEXT, refId: TEXT, details: ENTRY_DETAILS }),
    ),
  ),
  tags: Schema.list(TEXT),
};

/**
 * The cap on entries holds for each zone, so the four zones of a deck may bring 20,000 together.
 */
const ASSESSED_ZONE = Schema.list(
  Schema.record({ id: Schema.id, quantity: Schema.integer(0, 1e9) }, { name: Schema.text() }),
  MAX_ASSESSED_ENTRIES,
);
const ASSESSED_DECK = Schema.openRecord({
  format: TEXT,
  ...named(['main', 'sb', 'command', 'companion'], ASSESSED_ZONE),
});

export function deckRoutes(server: FastifyInstance, backend: Backend): void {
  const { catalogue, decks, sessions } = backend;
  // The limit is checked before each lookup, so a long list is measured card by card. An unknown
  // id passes through as a missing card.
  const catalogueWithin = (limit: TimeLimit) => ({
    byId: (id: string) => {
      limit.check();
      const card = catalogue.byId(id);
      // Copies from an older list count together with those of the present catalogue.
      return card && { ...card, oracle_id: catalogue.index.currentOracleId(card.oracle_id) };
    },
  });
  documentRoutes(server, sessions, decks.documents, { members: STORED_MEMBERS });

  // A reader without a session is passed on as undefined. He gets an empty page, like anyone else
  // who does not own the deck, instead of a refusal.
  server.get<{ Params: { id: string }; Querystring: PageQuery }>(
    '/api/decks/:id/changes',
    { schema: { querystring: Schema.record({}, PAGE_QUERY) } },
    (request) => decks.changes(request.params.id, sessions.find(request)?.userId, request.query),
  );

  // The rest read nothing but the request and the catalogue, and so are open to everyone.
  server.post<{ Querystring: { formats?: string[] }; Body: Partial<ValidationDeckBody> }>(
    '/api/v1/decks/validate',
    {
      schema: {
        querystring: Schema.record({}, { formats: Schema.list(Schema.text(100), 50) }),
        body: ASSESSED_DECK,
      },
    },
    ({ query, body }) => {
      // The card lookups and all the formats draw on this one limit.
      const limit = new TimeLimit(TOO_MUCH);
      const cards = readPlayedCards(body, catalogueWithin(limit));
      // If no format is named, or just empty ones are, the deck's own format counts. The set
      // checks a format that is named twice only once.
      const formats = new Set(query.formats?.some(Boolean) ? query.formats : [body.format ?? '']);
      return [...formats].flatMap((format) => {
        limit.check();
        return validateDeck(cards, format);
      });
    },
  );

  // Null, 0 and a missing tier mean the same, namely that the owner chose none and the cards
  // decide.
  const tier = { ...Schema.integer(0, BRACKETS.COMPETITIVE.tier), nullable: true };
  server.post<{ Body: { deck: ListedDeck; tier?: number | null } }>(
    '/api/decks/bracket',
    { schema: { body: Schema.record({ deck: ASSESSED_DECK }, { tier }) } },
    ({ body }) => {
      const cards = readPlayedCards(body.deck, catalogueWithin(new TimeLimit(TOO_MUCH)));
      return { doc: assessBracket(cards, body.tier ?? 0) };
    },
  );

  server.get('/api/decks/brackets/tags', () =>
    pageOf(Object.values(BRACKET_TAGS), {}, (tag) => tag),
  );

  // Only the id is required, because convertDeck drops or replaces whatever else does not fit.
  const oldDeck = Schema.openRecord({}, { id: Schema.id });
  server.post<{ Body: { decks: OldDeck[] } }>(
    '/api/decks/convert/v1',
    { schema: { body: Schema.record({ decks: Schema.list(oldDeck, MAX_CONVERTED_DECKS) }) } },
    ({ body }) => {
      const limit = new TimeLimit(TOO_MUCH);
      // The page is as large as the longest list that the schema admits, so its limit cuts off no
      // deck.
      return pageOf(body.decks, { limit: MAX_CONVERTED_DECKS }, (old) =>
        convertDeck(old, catalogue, limit),
      );
    },
  );
}
