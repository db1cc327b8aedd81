/*
 * Puts the round timer's component in a tuple typed as read-only.
 */
import { TournamentRoundTimerComponent } from './tournament-round-timer-component';

export const TournamentRoundTimerModule = [TournamentRoundTimerComponent] as const;
