/*
 * Turns the standings of a chosen round into table rows. A round that is found supplies its own
 * stored lines; otherwise a started tournament has them computed, and one not started shows none.
 * Each line is then joined with its player and an ordinal suffix. Both steps are computed signals,
 * so a new tournament or round number refreshes the rows.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { Subject } from 'rxjs';
import {
  getParticipantById,
  getRound,
  isTournamentStarted,
  type Tournament,
  type TournamentPlayer,
  updateStandings,
} from '#tournaments/core';
import { Numbers } from '#util';

/** The standings that are kept with one round. */
@Component({
  selector: 'qv-tournament-standings-list',
  imports: [IonIcon],
  templateUrl: './tournament-standings-list-component.html',
  styleUrl: './tournament-standings-list-component.css',
})
export class TournamentStandingsListComponent {
  readonly tourney = input.required<Tournament>();
  readonly round = input(-1, { transform: (value: unknown) => Numbers.ensureInteger(value, -1) });
  /** Adds the columns of the tie-breaks. */
  readonly expandedView = input(false, { transform: booleanAttribute });

  protected readonly clicks = new Subject<TournamentPlayer>();
  readonly playerClicked = outputFromObservable(this.clicks);

  private readonly standings = computed(() => {
    const tourney = this.tourney();
    const round = getRound(tourney, this.round());
    // A round without stored standings gives an empty table; it does not fall through to the
    // computation below.
    if (round) return round.standings ?? [];
    return isTournamentStarted(tourney) ? updateStandings(tourney).standings : [];
  });

  protected readonly rows = computed(() =>
    this.standings().flatMap((line) => {
      const player = getParticipantById(this.tourney(), line.id);
      // A line whose player is no longer found is left out, as flatMap() drops the empty array.
      return player ? [{ ...line, player, suffix: Numbers.getOrdinalSuffix(line.index) }] : [];
    }),
  );

  constructor() {
    addIcons({ chevronForward });
  }
}
