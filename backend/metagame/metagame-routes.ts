import type { FastifyInstance } from 'fastify';
import type { Deck } from '#decks/core/pure';
import { formatKey, type MetagameArchetype } from '#metagame/core/pure';
import type { Backend } from '../backend';
import { isPrecon } from '../decks/precon-decks';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { populateDeck } from './populate-deck';
import { type DeckConditions, searchDecks } from './search-decks';

interface DeckSearch {
  Querystring: PageQuery & DeckConditions & { populate?: boolean };
}

const DECK_SEARCH = {
  querystring: Schema.record(
    {},
    {
      ...PAGE_QUERY,
      format: Schema.list(Schema.text(100), 50),
      oracle_id: Schema.list(Schema.text(100), 250),
      populate: Schema.flag,
      source: Schema.text(100),
      sourceId: Schema.text(100),
    },
  ),
};

/** Open to everyone. These paths know only the decks that the back end itself publishes. */
export function metagameRoutes(server: FastifyInstance, { catalogue, decks }: Backend): void {
  const published = decks.documents
    .readPublished()
    .sort((a, b) => b.created.localeCompare(a.created));
  const precons = published.filter(isPrecon);
  const played = published.filter((deck) => !isPrecon(deck));
  const shown = (populate?: boolean) => (deck: Deck) =>
    populate ? populateDeck(deck, catalogue) : deck;

  server.get<DeckSearch>('/api/metagame/decks', { schema: DECK_SEARCH }, ({ query }) =>
    pageOf(searchDecks(played, query), query, shown(query.populate)),
  );

  // Devices ask for all precons at once, so a page may be longer here than elsewhere.
  server.get<DeckSearch>('/api/metagame/decks/precons', { schema: DECK_SEARCH }, ({ query }) =>
    pageOf(searchDecks(precons, query), query, shown(query.populate), Infinity),
  );

  server.get('/api/metagame/allowed_values', { schema: {} }, () => {
    const formats = [...new Set(played.map(({ format }) => formatKey(format)))].sort();
    return { doc: { formats, formats_archetypes: formats, formats_decks: formats } };
  });

  server.get<{ Params: { format: string }; Querystring: { populate?: boolean } }>(
    '/api/metagame/archetypes/:format',
    { schema: { querystring: Schema.record({}, { populate: Schema.flag }) } },
    ({ params: { format }, query }) => ({
      docs: searchDecks(played, format === 'all' ? {} : { format: [format] })
        .map(shown(query.populate))
        .map((deck) => archetypeOf(deck, played)),
    }),
  );
}

/** Each sample deck is an archetype of its own. */
function archetypeOf(example: Deck, all: readonly Deck[]): MetagameArchetype {
  const format = formatKey(example.format);
  return {
    id: example.id,
    name: example.name ?? '',
    format,
    colors: example.details?.stats?.colors,
    percentage: 100 / searchDecks(all, { format: [format] }).length,
    instances: 1,
    example,
    sample: true,
  };
}
