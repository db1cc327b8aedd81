import { Service } from '@angular/core';
import type { Tournament } from './tournament';

type Question = (tourney: Tournament, userId?: string) => boolean;

const never: Question = () => false;

/** Questions about tournaments that players join from afar. No back end offers those. */
@Service()
export class TournamentAnalyzer {
  readonly isAwaitingResult = never;
  readonly isHost = never;
  readonly isHosted = never;
}
