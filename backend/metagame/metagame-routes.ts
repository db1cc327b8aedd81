/*
 * Registers the GET paths for published decks, archetypes, top cards and event results. Handlers
 * fetch the current metagame on each request, while precons and hand-made decks are read once, at
 * registration. Deck searches join the hand-made decks with those of the events and leave
 * filtering and paging to shared helpers. An unknown id ends in a 404 through `found`, but an
 * unknown format just gives empty lists.
 */
import type { FastifyInstance } from 'fastify';
import type { Deck } from '#decks/core/pure';
import { formatKey } from '#metagame/core/pure';
import type { Backend } from '../backend';
import { isPrecon } from '../decks/precon-decks';
import { HttpError } from '../http/http-error';
import { PAGE_QUERY, pageFromZero, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import type { ArchetypeQuery, ResultQuery } from './metagame';
import { populateDeck } from './populate-deck';
import { type DeckConditions, searchDecks } from './search-decks';

interface DeckSearch {
  Querystring: PageQuery & DeckConditions & { populate?: boolean };
}

interface ById {
  Params: { id: string };
}

interface ByFormat {
  Params: { format: string };
}

const RESULTS_PER_PAGE = 25;
/** With its cards, a deck takes a hundred kilobytes. */
const MAX_POPULATED = 100;
const NAMES = Schema.list(Schema.text(100), 50);

const withQuery = (members: Parameters<typeof Schema.record>[1]) => ({
  schema: { querystring: Schema.record({}, members) },
});
const DECK_SEARCH = withQuery({
  ...PAGE_QUERY,
  format: NAMES,
  oracle_id: Schema.list(Schema.text(100), 250),
  populate: Schema.flag,
  source: Schema.text(100),
  sourceId: Schema.text(100),
});
/**
 * `deckLimit` has no default here, because its absence means different things: no decks in a list
 * of archetypes, all decks for a single one.
 */
const ARCHETYPES = withQuery({ populate: Schema.flag, deckLimit: Schema.integer(0, 1e9) });
const RESULTS = withQuery({
  page: PAGE_QUERY.page,
  format: NAMES,
  size: NAMES,
  name: Schema.text(),
});

/** Open to everyone. These paths know only the decks that the back end itself publishes. */
export function metagameRoutes(server: FastifyInstance, backend: Backend): void {
  deckSearchRoutes(server, backend);
  // A function and not a value, so that no handler holds on to the metagame of an earlier request.
  const metagame = () => backend.metagame.current();
  // Throws the 404 itself, so both paths below can use the event without a check.
  const eventOf = (id: string) => found(metagame().events.find((event) => event.id === id));

  server.get<ByFormat & { Querystring: ArchetypeQuery }>(
    '/api/metagame/archetypes/:format',
    ARCHETYPES,
    ({ params, query }) => ({ docs: metagame().archetypes(params.format, query) }),
  );

  server.get<ById & { Querystring: ArchetypeQuery }>(
    '/api/metagame/archetypes/id/:id',
    ARCHETYPES,
    ({ params, query }) => ({ doc: found(metagame().archetype(params.id, query)) }),
  );

  // The format from the path becomes the key of the answer, spelled as it was sent.
  server.get<ByFormat>('/api/metagame/cards/:format', { schema: {} }, ({ params: { format } }) => ({
    [format]: metagame().topCards(format),
  }));

  // `page` is split off so that only the filters reach `findEvents`. The page length is fixed: 100
  // events fill pages 0 to 3.
  server.get<{ Querystring: PageQuery & ResultQuery }>(
    '/api/metagame/results',
    RESULTS,
    ({ query: { page, ...query } }) =>
      pageFromZero(metagame().findEvents(query), { page, limit: RESULTS_PER_PAGE }, (event) =>
        metagame().resultOf(event),
      ),
  );

  server.get<ById>('/api/metagame/results/:id', { schema: {} }, ({ params }) =>
    metagame().resultOf(eventOf(params.id)),
  );

  server.get<ById>('/api/metagame/results/:id/decks', { schema: {} }, ({ params }) => ({
    docs: eventOf(params.id).finishes.map(({ deck }) => deck),
  }));
}

function deckSearchRoutes(server: FastifyInstance, backend: Backend): void {
  const { catalogue, decks, metagame, settings } = backend;
  // `created` is compared as text, newest first. Both lists below keep this order, and a deck
  // published after registration is not in them.
  const published = decks.documents
    .readPublished()
    .sort((a, b) => b.created.localeCompare(a.created));
  const precons = published.filter(isPrecon);
  // The tour deck is published too, but it is recognised by its id and kept out of the searches.
  const handMade = published.filter((deck) => !isPrecon(deck) && deck.id !== settings.tourDeckId);
  // The few hand-made decks come first, or they would be lost among those of the events.
  const played = () => [...handMade, ...metagame.current().decks];
  // Returns the mapping for one request; without `populate` the deck goes out as it is.
  const shown = (populate?: boolean) => (deck: Deck) =>
    populate ? populateDeck(deck, catalogue) : deck;

  server.get<DeckSearch>('/api/metagame/decks', DECK_SEARCH, ({ query }) =>
    pageFromZero(
      searchDecks(played(), query),
      query,
      shown(query.populate),
      query.populate ? MAX_POPULATED : undefined,
    ),
  );

  // Devices ask for all precons at once, so a page may be longer here than elsewhere.
  server.get<DeckSearch>('/api/metagame/decks/precons', DECK_SEARCH, ({ query }) =>
    pageFromZero(searchDecks(precons, query), query, shown(query.populate), Infinity),
  );

  server.get('/api/metagame/allowed_values', { schema: {} }, () => {
    const { formats } = metagame.current();
    // Also covers formats that only hand-made decks have, which `formats` lacks as it comes from
    // the events. `formatKey` merges spellings, so `Modern` and `modern` give one entry.
    const formats_decks = [...new Set(played().map(({ format }) => formatKey(format)))].sort();
    return { doc: { formats, formats_archetypes: formats, formats_decks } };
  });
}

function found<T>(record: T | undefined): T {
  if (!record) throw new HttpError(404, 'The metagame has nothing with this id.');
  return record;
}
