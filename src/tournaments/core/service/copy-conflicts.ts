import { inject, Injector, Service } from '@angular/core';
import { PromptsService } from '#ui';
import {
  type Conflicts,
  getAllMatches,
  getParticipantById,
  getRound,
  getTournamentName,
  isSameRound,
  joinCopies,
  withoutMarks,
} from '../rules';
import type { Tournament } from '../tournament';
import { TournamentCopies } from './tournament-copies';
import { TournamentsQuery } from './tournaments-query';

/** Makes one of two copies of a tournament that its host has changed on two devices. */
@Service()
export class CopyConflicts {
  private readonly injector = inject(Injector);
  private readonly copies = inject(TournamentCopies);
  private readonly query = inject(TournamentsQuery);

  /**
   * Joins the back end's copy with this device's. What only this one holds is still to be sent. The
   * host is told what could not be kept, here or when the back end joined what this device had sent.
   */
  settle(saved: Tournament, found?: Conflicts): void {
    const own = this.query.getEntity(saved.id);
    if (!own) return;
    const clean = withoutMarks(saved);
    const { tourney, contested, pairedTwice } = joinCopies(clean, own);
    this.copies.put([tourney === clean ? clean : { ...withoutMarks(tourney), dirty: true }]);
    const lost = whatWasLost(own, tourney, {
      contested: [...contested, ...(found?.contested ?? [])],
      pairedTwice: found?.pairedTwice ?? pairedTwice,
    });
    // Who has deleted the tournament doesn't miss the other device's results.
    if (lost && !tourney.deleted) void this.tell(own, lost);
  }

  /** Stays on screen until it is closed: the host may be looking at the other device. */
  private async tell(tourney: Tournament, what: string): Promise<void> {
    await this.injector.get(PromptsService).notifyMessage({
      header: `${getTournamentName(tourney)} was changed on two devices at once.`,
      message: `${what} Please check the results.`,
      color: 'warning',
      duration: 0,
    });
  }
}

function whatWasLost(own: Tournament, joined: Tournament, found: Conflicts): string {
  const { contested, pairedTwice } = found;
  const nameOf = (id: string | null) => getParticipantById(joined, id)?.name ?? 'Bye';
  const matches = getAllMatches(joined)
    .filter(({ id }) => contested.includes(id))
    .map(
      ({ home, away, roundNum }) => `${nameOf(home.id)} vs. ${nameOf(away.id)} (round ${roundNum})`,
    );
  const isOwnRound = isSameRound(getRound(own, pairedTwice), getRound(joined, pairedTwice));
  const sentences = [
    own.deleted && "The other device's copy was kept, as it has got further.",
    pairedTwice &&
      `Round ${pairedTwice} was paired on both. ${isOwnRound ? "This device's" : "The other device's"} copy was kept.`,
    matches.length && `Only the later change was kept of: ${matches.join(', ')}.`,
  ];
  return sentences.filter(Boolean).join(' ');
}
