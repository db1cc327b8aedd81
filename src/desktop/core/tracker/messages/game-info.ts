/*
 * Reads the game info of a state message in two passes over the same game. The first stores a
 * changed stage, starts the game when needed and sets how many games the match goes to. The second
 * acts on a message whose own stage is game over: it sets the winner, logs the result and hands
 * the message to the tracker, or marks the whole match as complete.
 */
import { listOf } from '../deck-lists';
import type { GameInfo, GameResult, GameStateMessage } from '../gre-messages';
import type { GameContext } from './game-context';

const BEST_OF = new Map([
  ['MatchWinCondition_SingleElimination', 1],
  ['MatchWinCondition_Best2of3', 3],
]);

export function processGameInfoAndStage(context: GameContext, info: GameInfo): void {
  const { game, match, tracker } = context;
  const { stage, matchWinCondition } = info;
  if (stage && stage !== game.gameStage) {
    game.gameStage = stage;
    console.log('>>> GAMESTAGE CHANGED', stage);
    // A game with no start yet is started at whatever stage is seen first, so one that is joined
    // midway still gets its start.
    if (game.started === undefined || stage === 'GameStage_Start') tracker.handleGameStarted();
  }
  if (!matchWinCondition) return;
  // A condition missing from the map sets the number to undefined, which the check below reports.
  match.currentMatchBestOfNumber = BEST_OF.get(matchWinCondition);
  if (!match.currentMatchBestOfNumber) {
    console.log('Unknown match win condition type', matchWinCondition);
  }
}

/** Ends the game, or the match, if the message says that it is over. */
export function processGameInfo(context: GameContext, message: GameStateMessage): void {
  const { game, match } = context;
  const { stage, matchState, gameNumber = 0, results } = message.gameInfo ?? {};
  if (stage !== 'GameStage_GameOver') return;
  if (matchState === 'MatchState_GameComplete') {
    console.log('>>> GAME OVER');
    match.tally(listOf(results), (_, winner) => (game.winner = winner));
    // Game numbers count from 1, so game 2 reads index 1. A missing number became 0, reads index
    // -1 and announces nothing.
    const result = listOf(results)[gameNumber - 1];
    if (result?.scope === 'MatchScope_Game') announceResult(context, result);
    context.tracker.handleGameEnded(message);
  } else if (matchState === 'MatchState_MatchComplete') {
    console.log('>>> MATCH COMPLETE');
    context.controls.showOverlay(false);
    match.completedOnGameNumber = gameNumber;
  }
}

function announceResult(context: GameContext, { result, winningTeamId, reason }: GameResult): void {
  if (result === 'ResultType_Draw') return context.say(-1, 'The game is a draw!');
  context.say(winningTeamId, `${context.nameOf(winningTeamId)} wins!`);
  // The winning team id is compared with seat numbers directly, and the loser is simply the other
  // of the two seats.
  const loser = winningTeamId === context.playerSeat ? context.oppSeat : context.playerSeat;
  if (reason === 'ResultReason_Concede') context.say(loser, `${context.nameOf(loser)} conceded.`);
  if (reason === 'ResultReason_Timeout') context.say(loser, `${context.nameOf(loser)} timed out.`);
  if (reason === 'ResultReason_Loop') context.say(-1, 'Game ended in a loop.');
}
