import { CardPopulater, type GamesMode, QueryParser, type SearchOptions } from '#cards/core';

const PAGE_SIZE = 50;

const GAMES: Record<GamesMode, SearchOptions> = {
  all: {},
  digital: { games: ['arena,astral,mtgo,sega'] },
  paper: { games: 'paper' },
};

/** The search for the printings of a card. All have its name, so bare words mean the set's. */
export function versionsQuery(oracleId: string, filter: string, games: GamesMode): SearchOptions {
  const { '~name': words, ...terms } = new QueryParser().parseQuery(filter.trim().toLowerCase());
  return {
    ...terms,
    ...(words && { '~set_name': words }),
    ...GAMES[games],
    oracle_id: oracleId,
    select: CardPopulater.SELECTED_FIELDS,
    sort: '-released_at',
    limit: PAGE_SIZE,
  };
}
