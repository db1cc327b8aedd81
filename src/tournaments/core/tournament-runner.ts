/*
 * Lets whoever works with injected services reach the tournament functions through one object.
 * Each field holds the function itself, set once when the instance is built, so a call through it
 * takes the same arguments and gives the same result as a direct call. The class keeps no state of
 * its own. The last two fields come from `Numbers` and only turn places into text.
 */
import { Service } from '@angular/core';
import { Numbers } from '#util';
import * as rules from './rules';

/** The rules of a tournament as a service. It only hands the functions of `rules` on. */
@Service()
export class TournamentRunner {
  readonly createTournament = rules.createTournament;
  readonly createPlayer = rules.createPlayer;
  readonly addPlayer = rules.addPlayer;
  readonly removePlayer = rules.removePlayer;
  readonly removeAllPlayers = rules.removeAllPlayers;
  readonly updatePlayer = rules.updatePlayer;
  readonly isPlayerRegistered = rules.isPlayerRegistered;
  readonly canAddPlayer = rules.canAddPlayer;
  readonly canStartTournament = rules.canStartTournament;
  readonly isAcceptingRegistrations = rules.isAcceptingRegistrations;
  /**
   * Shorter than its name in `rules`, so a search for `updateTournament` doesn't lead to callers
   * that come through this field.
   */
  readonly update = rules.updateTournament;
  readonly updateFormats = rules.updateFormats;
  readonly updateMaxPlayers = rules.updateMaxPlayers;
  /**
   * Given `AUTO_ROUNDS` and a number of players, this yields the recommended number of rounds,
   * which is how `roundsNotice` uses the same function.
   */
  readonly calculateTotalRounds = rules.calculateTotalRounds;
  readonly updateTotalRounds = rules.updateTotalRounds;

  /**
   * The number of rounds has to be settled before this: the add page runs `updateTotalRounds`
   * first and starts the result.
   */
  readonly startTournament = rules.startTournament;
  readonly generateNextRound = rules.generateNextRound;
  readonly setNextRound = rules.setNextRound;
  readonly startNextRound = rules.startNextRound;
  readonly endTournament = rules.endTournament;
  readonly updateRoundPointsAndDropouts = rules.updateRoundPointsAndDropouts;
  readonly setCurrentRoundWins = rules.setCurrentRoundWins;
  readonly dropPlayer = rules.dropPlayer;
  readonly updateRoundEndTime = rules.updateRoundEndTime;
  readonly updateStandings = rules.updateStandings;
  readonly updateRound = rules.updateRound;

  readonly getName = rules.getTournamentName;
  readonly isTournamentStatus = rules.isTournamentStatus;
  readonly isTournamentInRegistration = rules.isTournamentInRegistration;
  readonly isTournamentStarted = rules.isTournamentStarted;
  readonly isTournamentEnded = rules.isTournamentEnded;
  readonly getRound = rules.getRound;
  readonly getCurrentRound = rules.getCurrentRound;
  readonly getCurrentRoundNumber = rules.getCurrentRoundNumber;
  readonly isCurrentRound = rules.isCurrentRound;
  readonly isLastRound = rules.isLastRound;
  readonly isLastRoundStarted = rules.isLastRoundStarted;
  readonly isValidRoundNumber = rules.isValidRoundNumber;
  readonly isCurrentRoundScored = rules.isCurrentRoundScored;
  readonly countUnscoredMatches = rules.countUnscoredMatches;
  readonly getAllMatches = rules.getAllMatches;
  readonly getCurrentStandings = rules.getCurrentStandings;

  readonly getParticipantById = rules.getParticipantById;
  readonly isHostOrParticipant = rules.isHostOrParticipant;
  readonly getPlayerStanding = rules.getPlayerStanding;
  readonly getCurrentPlayerStanding = rules.getCurrentPlayerStanding;
  readonly getPairingPlayer = rules.getPairingPlayer;
  readonly getPairingOpponent = rules.getPairingOpponent;
  readonly getPairingOutcome = rules.getPairingOutcome;
  readonly getPlayerPairings = rules.getPlayerPairings;
  readonly getCurrentPlayerPairing = rules.getCurrentPlayerPairing;
  readonly getPlayerRecord = rules.getPlayerRecord;
  readonly formatRecordString = rules.formatRecordString;

  /**
   * Called through this field, the function has the service as its `this` and not `Numbers`, so
   * only functions that don't depend on `this` can be handed on in this way.
   */
  readonly getPlaceSuffix = Numbers.getOrdinalSuffix;
  readonly formatPlace = Numbers.formatOrdinal;
}
