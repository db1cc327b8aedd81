/*
 * Shows how one player is doing in the active tournament. The player's id comes from the route and
 * the tournament from the store's active entry; both feed one computed record, from which the
 * name, the summary and the further statistics are derived. A change of either signal therefore
 * redraws all of them. Pulling to refresh asks the service for a newer copy, which comes back
 * through the same store query.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import {
  formatRecordString,
  getCurrentPlayerStanding,
  getPlayerRecord,
  TournamentsService,
} from '#tournaments/core';
import { RefresherHelper, SegmentManagerService } from '#ui';
import { Numbers } from '#util';
import { PageSegments } from '../page-segments';
import { TournamentViewSharedModule } from '../tournament-view-shared-module';

/** One player's place, tie-breaks and matches in the tournament that is open. */
@Component({
  selector: 'app-tournament-view-player',
  imports: [TemplateDetailComponent, TournamentViewSharedModule],
  providers: [SegmentManagerService],
  templateUrl: './tournament-view-player-page.html',
  styleUrl: './tournament-view-player-page.css',
})
export class TournamentViewPlayerPage {
  private readonly tournaments = inject(TournamentsService);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap);

  protected readonly segments = new PageSegments(['record', 'stats']);
  /**
   * The URL names just the player, so this relies on TournamentViewPage having set the active
   * tournament.
   */
  protected readonly tourney = signalOf(this.tournaments.query.selectActive());
  /**
   * The values below read `standing` and `pairings` unchecked, so a record must hold both even
   * without a tournament or a known player. Only `player` is tested for absence.
   */
  protected readonly record = computed(() =>
    getPlayerRecord(this.tourney(), this.params()?.get('id')),
  );
  /** The latest match if the player has left with it. Whoever came back has earlier ones marked. */
  protected readonly drops = computed(() =>
    this.record()
      .pairings.slice(0, 1)
      .filter((one) => one.droppedOut),
  );

  /**
   * A player with an empty name is told apart from one who was not found: 'Unnamed Player' against
   * 'Player'.
   */
  protected readonly playerName = computed(() => {
    const { player } = this.record();
    return player ? player.name || 'Unnamed Player' : 'Player';
  });

  protected readonly summary = computed(() => {
    const { player, standing } = this.record();
    // The place comes from the current standings, not from the record. Without one a dash is
    // shown.
    const place = getCurrentPlayerStanding(this.tourney(), player?.id)?.index;
    const players = this.tourney()?.participants.length;
    return [
      ['Place', `${place ? Numbers.formatOrdinal(place) : '–'} of ${players}`],
      ['Points', standing.score],
      ['Record', formatRecordString({ standing })],
      ['Opp. Match Win', `${standing.oppMatchWinPercent.toFixed(3)}%`],
      ['Game Win', `${standing.gameWinPercent.toFixed(3)}%`],
      ['Opp. Game Win', `${standing.oppGameWinPercent.toFixed(3)}%`],
    ] as const;
  });

  /**
   * Here the label carries the percent sign, so the value goes without: 66.66667 is shown as
   * 66.667.
   */
  protected readonly stats = computed(() => {
    const { standing } = this.record();
    return [
      ['Match Win %', standing.matchWinPercent.toFixed(3)],
      ['Game Wins', standing.gameWins],
      ['Game Losses', standing.gameLosses],
      ['Seed', standing.seed],
    ] as const;
  });

  async refreshTournament(event: Event): Promise<void> {
    const tourney = this.tourney();
    // Without a tournament nothing is requested, but the event is still handed on to the helper.
    await RefresherHelper.handle(event, tourney && this.tournaments.refreshTournament(tourney));
  }
}

/**
 * The empty path inherits `id` from the parent route 'player/:id'.
 */
export const TournamentViewPlayerPageModule: Routes = [
  { path: '', component: TournamentViewPlayerPage },
];
