import { inject, Injector, Service } from '@angular/core';
import { PromptsService } from '#ui';
import { getParticipantById, getTournamentName, hasGotFurther, joinCopies } from '../rules';
import type { Tournament, TournamentPairing } from '../tournament';
import { basedOn, isSameCopy, unsentJoin, withoutMarks } from './local-marks';
import { TournamentCopies } from './tournament-copies';
import { TournamentsQuery } from './tournaments-query';

/** Makes one of two copies of a tournament that its host has changed on two devices. */
@Service()
export class CopyConflicts {
  private readonly injector = inject(Injector);
  private readonly copies = inject(TournamentCopies);
  private readonly query = inject(TournamentsQuery);

  /**
   * Joins the results of both copies, and says which matches were changed on both. If the back end's
   * copy came from this device, whose own has only moved on since, that one stays without a word.
   */
  settle(other: Tournament): void {
    const own = this.query.getEntity(other.id);
    if (!own) return;
    if (isSameCopy(own, other) || isFromHere(own, other)) {
      return this.copies.put([basedOn(other, own)]);
    }
    const joined = own.deleted ? undefined : joinCopies(own, other);
    if (!joined) return this.pick(own, other);
    const isTheirs = isSameCopy({ ...joined.tourney, updated: other.updated }, other);
    this.copies.put([isTheirs ? withoutMarks(other) : unsentJoin(joined.tourney, own, other)]);
    if (joined.contested.length) void this.tell(own, whatWasContested(own, joined.contested));
  }

  /** For copies that can't be joined, as when both devices have paired the next round. */
  private pick(own: Tournament, other: Tournament): void {
    const isOwnKept = !hasGotFurther(other, own);
    this.copies.put([isOwnKept ? basedOn(other, own) : withoutMarks(other)]);
    // Who has deleted the tournament here doesn't miss the other device's results.
    if (own.deleted && isOwnKept) return;
    const kept = isOwnKept
      ? "This device's copy was kept. What the other device had changed is gone."
      : "The other device's copy was kept, as it has got further. What this device had changed is gone.";
    void this.tell(own, kept);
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

function whatWasContested(tourney: Tournament, matches: readonly TournamentPairing[]): string {
  const nameOf = (id: string | null) => getParticipantById(tourney, id)?.name ?? 'Bye';
  const names = matches.map(({ home, away }) => `${nameOf(home.id)} vs. ${nameOf(away.id)}`);
  return `Only the later change was kept of: ${names.join(', ')}.`;
}

function isFromHere({ updated, edits = [] }: Tournament, other: Tournament): boolean {
  return !!other.updated && [updated, ...edits].includes(other.updated);
}
