/*
 * Runs the page of one tournament. OpenTournament loads the copy named by the route, keeps it in
 * step and reports changes; the page derives from it what to show and what the user may do. Edits
 * go through `TournamentsService.change` as functions of the stored copy, and their result returns
 * by way of OpenTournament. The round on screen lives in the URL's query. Ionic's enter and leave
 * hooks decide whether the page may set the active tournament, renew its copy or move to another
 * round.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, RouterLink, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { trophyOutline } from 'ionicons/icons';
import { distinctUntilChanged, map } from 'rxjs';
import { AuthService } from '#core';
import { NamedOutletService } from '#navigation';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import {
  TournamentPairingsListComponent,
  TournamentPlayerListModule,
  TournamentStandingsListComponent,
} from '#tournaments/components';
import {
  canStartTournament,
  countUnscoredMatches,
  dropPlayer,
  endTournament,
  getCurrentRound,
  getCurrentRoundNumber,
  getRound,
  getTournamentName,
  isCurrentRound,
  isHostOrParticipant,
  isLastRoundStarted,
  isTournamentEnded,
  isTournamentInRegistration,
  isTournamentStarted,
  setCurrentRoundWins,
  startNextRound,
  startTournament,
  type Tournament,
  type TournamentPairingSide,
  TournamentsService,
} from '#tournaments/core';
import {
  ChoiceComponent,
  DelayPipe,
  ignoreCancel,
  LoadingSpinnerComponent,
  type PromptOptions,
  PromptsService,
  RefresherHelper,
  RequestFailedComponent,
  SegmentManagerService,
} from '#ui';
import type { Nil } from '#util';
import { PageSegments } from '../page-segments';
import { TournamentViewSharedModule } from '../tournament-view-shared-module';
import { OpenTournament } from './open-tournament';
import { RoundBarComponent } from './round-bar-component';
import { RoundClockComponent } from './round-clock-component';
import {
  nextRoundLabel,
  pairingsInOrder,
  unscoredQuestion,
  visibleRoundNumber,
} from './view-rules';

/**
 * Asked before a drop only; re-adding a player goes ahead at once.
 */
const DROP_QUESTION = {
  header: 'Drop player?',
  message: 'They can be re-added by long-pressing again.',
};

/** One tournament, round by round. Its host runs it here, and everybody else reads along. */
@Component({
  selector: 'qv-tournament-view',
  imports: [
    AsyncPipe,
    ChoiceComponent,
    DelayPipe,
    IonButton,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NgTemplateOutlet,
    RequestFailedComponent,
    RoundBarComponent,
    RoundClockComponent,
    RouterLink,
    ToolButtonsComponent,
    TournamentPairingsListComponent,
    TournamentPlayerListModule,
    TournamentStandingsListComponent,
    TournamentViewSharedModule,
  ],
  providers: [SegmentManagerService],
  templateUrl: './tournament-view-page.html',
  styleUrl: './tournament-view-page.css',
})
export class TournamentViewPage extends MasterDetailPage {
  private readonly auth = inject(AuthService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly tournaments = inject(TournamentsService);
  private readonly params = toSignal(this.route.paramMap);
  private readonly query = toSignal(this.route.queryParamMap);
  /** Stays when a player's page closes, which takes the whole query out of the URL. */
  private readonly chosenRound = linkedSignal<(string | Nil)[], string | Nil>({
    source: () => [this.params()?.get('id'), this.query()?.get('round')],
    // With '2' in the URL the value is '2', and it stays so when the query goes while the id is
    // the same. Another id without a round gives undefined, which makes `visibleRoundNumber`
    // choose the current round.
    computation: ([id, round], previous) =>
      round ?? (previous?.source[0] === id ? previous?.value : undefined),
  });
  /** Ionic keeps a page that was left, which must not make its tournament the active one. */
  private hasLeft = false;
  /** What `followRound` last saw. */
  private seen?: { id: string; round: number };

  protected readonly segments = new PageSegments(['pairings', 'standings']);
  protected readonly open = new OpenTournament(
    this.route.paramMap.pipe(
      map((params) => params.get('id') ?? ''),
      distinctUntilChanged(),
    ),
    (tourney) => {
      // The player page reads the active tournament, so a page left in the background must not
      // replace it.
      if (!this.hasLeft) this.tournaments.setActive(tourney);
      // This also holds for later changes to a tournament that has ended, so each of them leads
      // back to the standings.
      if (isTournamentEnded(tourney)) this.segments.set('standings');
      this.followRound();
    },
    () => !this.hasLeft,
  );
  protected readonly tourney = this.open.tourney;

  protected readonly name = computed(() => {
    if (this.tourney()) return getTournamentName(this.tourney());
    return this.open.absence() === 'loading' ? 'Loading...' : 'Tournament';
  });
  protected readonly roundNum = computed(() =>
    visibleRoundNumber(this.tourney(), this.chosenRound()),
  );
  /**
   * The current round steps in if the number matches no round.
   */
  protected readonly round = computed(
    () => getRound(this.tourney(), this.roundNum()) ?? getCurrentRound(this.tourney()),
  );
  protected readonly pairings = computed(() => pairingsInOrder(this.tourney(), this.round()));
  /**
   * Strings, because the round in the query is one too.
   */
  protected readonly roundChoices = computed(
    () => this.tourney()?.rounds.map(({ roundNum }) => String(roundNum)) ?? [],
  );
  protected readonly roundText = (number: string) => `Round ${number}`;

  protected readonly mayRun = computed(() =>
    isHostOrParticipant(this.tourney(), this.auth.user()?.id),
  );
  protected readonly isInRegistration = computed(() => isTournamentInRegistration(this.tourney()));
  /** The round that is being played. */
  protected readonly liveRound = computed(() =>
    isTournamentStarted(this.tourney()) ? getCurrentRound(this.tourney()) : undefined,
  );
  /**
   * Scores are written to the current round whichever is on screen, so an earlier round must not
   * accept them.
   */
  protected readonly canScore = computed(
    () => this.mayRun() && !!this.liveRound() && isCurrentRound(this.tourney(), this.round()),
  );
  protected readonly hasNext = computed(() => this.mayRun() && !isTournamentEnded(this.tourney()));
  /**
   * Only the start has a condition. Later on, unscored matches lead to a question in `nextRound`
   * instead of blocking it.
   */
  protected readonly canGoOn = computed(
    () => !this.isInRegistration() || canStartTournament(this.tourney()),
  );
  protected readonly nextLabel = computed(() => nextRoundLabel(this.tourney()));

  constructor() {
    super();
    addIcons({ trophyOutline });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // A sync removes the copy of somebody else's tournament.
    if (this.hasLeft && !this.tourney()) this.open.reload();
    else if (this.hasLeft) void this.open.renew();
    // Comes after the checks above, which need the old value, and before `followRound`, which
    // returns at once while it is set.
    this.hasLeft = false;
    this.tournaments.setActive(this.tourney());
    this.followRound();
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    // From here on, changes no longer set the active tournament or move the round, and the regular
    // renewal pauses.
    this.hasLeft = true;
  }

  /** Does nothing if another device has ended the round. */
  async nextRound(shown: Tournament): Promise<void> {
    // Ignores a second tap while the host's copy is being renewed.
    if (this.open.isWaiting()) return;
    const unscored = countUnscoredMatches(getCurrentRound(await this.open.latest(shown)));
    if (unscored) {
      if (!(await this.confirm(unscoredQuestion(unscored)))) return;
      // Another device may have entered results while the question was open.
      await this.open.latest(shown);
    }
    // `advance` is passed as a function, so the step is worked out from the stored copy and not
    // from the one shown when the button was tapped.
    const next = this.tournaments.change(shown, advance);
    // Ending the tournament adds no round, so this then leads to the last one.
    if (next) await this.changeVisibleRound(getCurrentRound(next)?.roundNum ?? 0);
  }

  handleScoreUpdated(shown: Tournament, { id, points }: TournamentPairingSide): void {
    this.tournaments.change(shown, (stored) => setCurrentRoundWins(stored, id, points));
  }

  async handlePlayerPressed(shown: Tournament, side: TournamentPairingSide): Promise<void> {
    if (!side.droppedOut && !(await this.confirm(DROP_QUESTION))) return;
    // The last argument is true to drop and false to re-add, the opposite of the present state.
    this.tournaments.change(shown, (stored) => dropPlayer(stored, side.id, !side.droppedOut));
  }

  /** The player list changes nothing but the players. */
  handleTourneyUpdated(edited: Tournament): void {
    this.tournaments.change(edited, (stored) => ({ ...stored, participants: edited.participants }));
  }

  /** Goes on to the round that another device has begun, if the one before it was on screen. */
  private followRound(): void {
    const tourney = this.tourney();
    // `seen` is left alone while the page is away, so on return the comparison is with the round
    // from before.
    if (!tourney || this.hasLeft) return;
    const { id } = tourney;
    const [before, round] = [this.seen, getCurrentRoundNumber(tourney)];
    this.seen = { id, round };
    // With no chosen round, `roundNum` has already moved on by itself, so this is false and no
    // navigation is needed. With '2' chosen and round 3 begun, it is true and the page goes to 3.
    // A reader who looks at round 1 stays there.
    const wasShown = before?.id === id && before.round === this.roundNum();
    if (wasShown && before.round && round > before.round) void this.changeVisibleRound(round);
  }

  async changeVisibleRound(round: number): Promise<void> {
    // The empty command list keeps the path. The new query reaches `chosenRound` through the
    // route.
    await this.router.navigate([], { queryParams: { round } });
  }

  openPlayerDetails(playerId: string | null): void {
    if (!playerId) return;
    // Keeping the query leaves the chosen round in the URL while the player's page opens.
    void this.outlets.navigate(['tourneys', 'player', playerId], {
      queryParamsHandling: 'preserve',
    });
  }

  async refreshTournament(event: Event): Promise<void> {
    const tourney = this.tourney();
    // After a failed or missing load there is nothing to refresh, so loading starts again. The
    // helper then gets no promise to wait for.
    if (!tourney) this.open.reload();
    const refresh = tourney && this.tournaments.refreshTournament(tourney);
    await RefresherHelper.handle(event, refresh).catch(console.warn);
  }

  private async confirm(question: PromptOptions): Promise<boolean> {
    // A cancelled prompt rejects. Unless `ignoreCancel` returns a value, the answer becomes false.
    return (await this.prompts.verifyProceed(question).then(() => true, ignoreCancel)) ?? false;
  }
}

export const TournamentViewPageModule: Routes = [{ path: '', component: TournamentViewPage }];

/**
 * With three rounds, the steps are start, second round, third round, end. Registration is checked
 * first, since a tournament must be started before its rounds can be counted on.
 */
function advance(tourney: Tournament): Tournament {
  if (isTournamentInRegistration(tourney)) return startTournament(tourney);
  return isLastRoundStarted(tourney) ? endTournament(tourney) : startNextRound(tourney);
}
