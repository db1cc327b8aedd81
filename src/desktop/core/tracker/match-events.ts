// The handlers of the log events that make and end a match.
import { Uuids } from '#util';
import type { ArenaMatch } from './arena-match';
import { countCardIds, listOf, populateDeck } from './deck-lists';
import type { GameStateProcessor as Tracker } from './game-state-processor';
import type { GameResult } from './gre-messages';
import type { ArenaDeck, ArenaEvent, ArenaMatchPlayer } from './records';

const DIRECT_GAME = 'DirectGame';

interface MatchCreated {
  matchId?: string;
  eventId?: string;
  opponentScreenName?: string;
  opponentRankingClass?: string;
  opponentRankingTier?: number;
}

interface RoomConfig {
  eventId?: string;
  reservedPlayers?: ArenaMatchPlayer[];
}

interface GameConfig {
  players?: ArenaMatchPlayer[];
  stateType?: string;
  gameRoomConfig?: RoomConfig;
  config?: RoomConfig;
}

interface SideboardedDeck {
  deckcardsList?: number[];
  sideboardcardsList?: number[];
}

export function handleEventSelected(tracker: Tracker, event: ArenaEvent): void {
  // An event with any other id is only logged, and the previous current event stays.
  if (event.id === DIRECT_GAME || Uuids.isUUID(event.id)) tracker.setCurrentEvent(event);
  else console.log('Event did not have a UUID ID, wait for it to have one.');
}

export function handleEventJoined(tracker: Tracker, event: ArenaEvent): void {
  handleEventSelected(tracker, event);
  void tracker.saves.saveNewEvent();
}

export function handleDirectGameSelected(tracker: Tracker, event: ArenaEvent): void {
  // Narrower than handleEventSelected: an event with a UUID is ignored here.
  if (event.id === DIRECT_GAME) tracker.setCurrentEvent(event);
}

export function handleDeckSubmitted(tracker: Tracker, submitted: Partial<ArenaDeck>): void {
  // Match and local variable share one deck object. Later sideboarding goes to currentDeck, so
  // this one remains the reference for the changes.
  const deck = (tracker.currentMatch.originalDeck = populateDeck(tracker.arenaDb, submitted));
  console.log('>>> DECK SUBMITTED');
  tracker.controls.resetOverlay();
  tracker.controls.showOverlay(true);
  tracker.showPlayerDeck();
  // Only an event whose deck has no cards takes over the submitted one.
  const event = tracker.currentEvent;
  // The event knows its format even before it has a deck, and the rank goes by that.
  if (event && !event.deck.main.length) event.deck = { format: event.deck.format, ...deck };
}

export function handleMatchCreated(tracker: Tracker, created: MatchCreated): void {
  console.log('>>> MATCH CREATED');
  const last = tracker.currentMatch;
  // A match without an id is filled in below and keeps what it has gathered. A repeated
  // announcement of the same match also keeps its games.
  if (last.id && last.id !== created.matchId) {
    // The last match never ended, as when Arena was closed in the middle of it.
    tracker.beginFreshMatch();
    // handleDeckSubmitted writes to whichever match is current, so a deck submitted before this
    // event sits on the old match and has to be carried over. Games, duration and the sideboarded
    // deck are left behind.
    tracker.currentMatch.originalDeck = last.originalDeck;
    tracker.currentMatch.setPlayers(last.getPlayers());
  }
  // Fields missing from the event are written too, as undefined.
  Object.assign(tracker.currentMatch, {
    id: created.matchId,
    beginTime: tracker.clock.currentLogTime ?? Date.now(),
    oppName: created.opponentScreenName,
    oppRank: created.opponentRankingClass,
    oppTier: created.opponentRankingTier,
    eventId: created.eventId,
  } satisfies Partial<ArenaMatch>);
}

export function handleGameConfig(tracker: Tracker, game: GameConfig): void {
  // Does nothing if the game already exists, so this event and the game's start may come in either
  // order.
  tracker.initGame();
  tracker.currentMatch.setPlayers(game.players);
  // Arena's introductory games.
  if (game.gameRoomConfig?.eventId === 'NPE') return;
  // `config` is read only when `gameRoomConfig` is absent, and the empty object lets an event with
  // neither pass.
  const { reservedPlayers } = game.gameRoomConfig ?? game.config ?? {};
  if (game.stateType !== 'MatchGameRoomStateType_Playing') {
    console.log('Unknown game stateType', String(game.stateType));
  } else if (reservedPlayers) {
    tracker.currentMatch.setPlayers(reservedPlayers);
    console.warn('Set player data in match');
  }
  console.log('>>> GAME CONFIGURED');
}

export function handleProtobufMessage(
  tracker: Tracker,
  { payload }: { payload?: { submitdeckresp?: { deck?: SideboardedDeck } } },
): void {
  if (!payload?.submitdeckresp) return console.log('unhandled protobuf message');
  // A response without a deck becomes an empty object, which the function below turns away,
  // leaving the match as it was.
  handleSubmitSideboardedDeckReq(tracker, payload.submitdeckresp.deck ?? {});
  console.log('NEW DECK POSTBOARD IS', tracker.currentMatch.currentDeck?.name);
}

function handleSubmitSideboardedDeckReq(tracker: Tracker, deck: SideboardedDeck): void {
  // Both lists must be present, but either may be empty: an empty array passes this check.
  if (!deck.deckcardsList || !deck.sideboardcardsList) return;
  const match = tracker.currentMatch;
  console.log('>>> SIDEBOARDED DECK RECEIVED');
  const [main, sb] = [countCardIds(deck.deckcardsList), countCardIds(deck.sideboardcardsList)];
  console.log('>>> SIDEBOARDED DECK CONVERTED');
  // Name and other fields come from the original deck, which is not altered, since handleGameEnded
  // compares against it. A game already running keeps its own deck; the next one gets this deck
  // through getPlayerDeck.
  match.currentDeck = populateDeck(tracker.arenaDb, { ...match.originalDeck, main, sb });
  console.log('>>> SIDEBOARDED DECK SET in MATCH');
}

export function handleMatchEnded(
  tracker: Tracker,
  { finalMatchResult }: { finalMatchResult?: { matchId?: string; resultList?: GameResult[] } },
): void {
  if (!finalMatchResult) throw new Error('The match ended without a result.');
  const match = tracker.currentMatch;
  const results = listOf(finalMatchResult.resultList);
  // Must come before the tally, which can give a winner only to games already in the match's list.
  // It also needs the match id as it was before the assignment further down.
  if (finalMatchResult.matchId === match.id) endRunningGame(tracker, results);
  match.tally(results, (index, winner) => {
    // The list can have gaps, as when tracking began after the first game.
    const game = match.games[index];
    if (game) game.winner = winner;
  });
  if (results.some(({ scope }) => scope === 'MatchScope_Match')) {
    console.log('UNHANDLED: Got matchScope object');
  }
  match.id = finalMatchResult.matchId ?? match.id;
  // Allows for one entry that is the result of the whole match: three game results and one match
  // result give 4 - 1 = 3.
  match.completedOnGameNumber = results.length - 1;
  console.log('>>> MATCH ENDED');
  tracker.controls.showOverlay(false);
  // A repeated line would replace the saved match by one of which nothing is known.
  if (match.beginTime) void tracker.saves.saveMatch(match);
  tracker.controls.resetOverlay();
  // Puts a new object in place instead of clearing the old one, so a save still under way keeps
  // its match intact.
  tracker.beginFreshMatch();
}

/** After a lost connection, the match's result is all that the log says of the last game's end. */
function endRunningGame(tracker: Tracker, results: GameResult[]): void {
  const { currentGame: game, currentMatch: match } = tracker;
  const played = results.filter(({ scope }) => scope === 'MatchScope_Game');
  // Acts only if the game had started and its slot is free. With two game results the slot is
  // index 1; if it is filled, that game was already ended in the normal way.
  if (!game?.isStarted() || !played.length || match.games[played.length - 1]) return;
  // Each call overwrites the winner, so the last one stands. It has to be set before
  // handleGameEnded, which saves the game and lets go of it.
  match.tally(played, (_, winner) => (game.winner = winner));
  tracker.handleGameEnded({ gameInfo: { matchID: match.id, gameNumber: played.length } });
}
