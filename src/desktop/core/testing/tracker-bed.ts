/*
 * Builds a tracker for tests whose save callbacks append to in-memory arrays and whose overlay
 * callbacks do nothing unless the caller passes its own. A test sends events to `tracker` and
 * reads the outcome from `saved`, once the asynchronous saves have run.
 */
import {
  ArenaCardDatabase,
  type ArenaGameRecord,
  type ArenaMatchRecord,
  GameStateProcessor,
  type OverlayControls,
} from '../tracker';
import type { PoolCard } from './made-up-game';
import { tablesOf } from './made-up-log';

const ignore = () => undefined;

/** A tracker over the given cards, and what it has saved. */
export function trackerBed(pool: readonly PoolCard[], controls: Partial<OverlayControls> = {}) {
  const saved = {
    events: [] as string[],
    picks: [] as (number | undefined)[],
    games: [] as ArenaGameRecord[],
    matches: [] as ArenaMatchRecord[],
  };
  const tracker = new GameStateProcessor(
    new ArenaCardDatabase(tablesOf(pool)),
    {
      saveEvent: async ({ id }, account) => saved.events.push(`${id} ${account}`),
      // An unknown card is kept as undefined, so the length still counts each saved pick.
      saveDraftPick: async (_, { pickedCard }) => saved.picks.push(pickedCard?.arena_id),
      saveGame: async (_event, _match, game) => saved.games.push(game),
      saveMatch: async (_, match) => saved.matches.push(match),
      getUserRank: async () => undefined,
    },
    {
      requestOverlayAction: ignore,
      resetOverlay: ignore,
      showOverlay: ignore,
      setPinned: ignore,
      setDraftPackCards: ignore,
      ...controls,
    },
  );
  return { tracker, saved };
}
