import { inject, Injector, Service } from '@angular/core';
import { PromptsService } from '#ui';
import { getTournamentName, hasGotFurther } from '../rules';
import type { Tournament } from '../tournament';
import { isSameCopy } from './local-marks';
import { TournamentCopies } from './tournament-copies';
import { TournamentsQuery } from './tournaments-query';

/** Picks one of two copies of a tournament that its host has changed on two devices. */
@Service()
export class CopyConflicts {
  private readonly injector = inject(Injector);
  private readonly copies = inject(TournamentCopies);
  private readonly query = inject(TournamentsQuery);

  /**
   * Stores the copy that has got further, and says so. If the back end's copy came from this device,
   * whose own has only moved on since, that one stays without a word.
   */
  settle(other: Tournament): void {
    const own = this.query.getEntity(other.id);
    if (!own) return;
    const isOwnSave = isSameCopy(own, other) || isFromHere(own, other);
    const isOwnKept = isOwnSave || !hasGotFurther(other, own);
    this.copies.put([isOwnKept ? { ...own, saves: other.saves } : other]);
    // Who has deleted the tournament here doesn't miss the other device's results.
    if (!isOwnSave && !(own.deleted && isOwnKept)) void this.tell(own, isOwnKept);
  }

  /** Stays on screen until it is closed: the host may be looking at the other device. */
  private async tell(own: Tournament, isOwnKept: boolean): Promise<void> {
    const kept = isOwnKept
      ? "This device's copy was kept. What the other device had changed is gone."
      : "The other device's copy was kept, as it has got further. What this device had changed is gone.";
    await this.injector.get(PromptsService).notifyMessage({
      header: `${getTournamentName(own)} was changed on two devices at once.`,
      message: `${kept} Please check the results.`,
      color: 'warning',
      duration: 0,
    });
  }
}

function isFromHere({ updated, edits = [] }: Tournament, other: Tournament): boolean {
  return !!other.updated && [updated, ...edits].includes(other.updated);
}
