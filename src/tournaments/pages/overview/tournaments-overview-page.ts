/*
 * Lists the active tournaments in two segments, running and finished, and passes what the user
 * does on to shared services. The stream of the store becomes the signal `tourneys`, from which
 * `visible` takes the current segment in order. `visible` in turn feeds `featuredCards`, so cards
 * are looked up for the chosen segment only. A sync starts whenever the page is entered and when
 * the user signs in while it exists.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { add, personAdd, trophy, trophyOutline } from 'ionicons/icons';
import { filter, map, skip, switchMap } from 'rxjs';
import { AccessService, AuthService } from '#core';
import { featuredCardsOf } from '#decks/components';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import { LoginButtonComponent, SignInExpiredComponent } from '#shell/services';
import { isTournamentEnded, type Tournament, TournamentsService } from '#tournaments/core';
import {
  DelayPipe,
  LoadingSpinnerComponent,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  rowHeightOf,
  SegmentBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { InviteCodes } from '../invite-codes';
import { PageSegments } from '../page-segments';
import { TournamentActions } from './tournament-actions';
import { TournamentRowComponent } from './tournament-row-component';

/** "Tourneys": the user's running and finished tournaments. */
@Component({
  selector: 'app-tournaments-overview',
  imports: [
    AsyncPipe,
    DelayPipe,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonTitle,
    LoadingSpinnerComponent,
    LoginButtonComponent,
    MasterDetailComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    SegmentBarComponent,
    SignInExpiredComponent,
    ToolButtonsComponent,
    TournamentRowComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './tournaments-overview-page.html',
  styleUrl: './tournaments-overview-page.css',
})
export class TournamentsOverviewPage extends MasterDetailPage {
  private readonly access = inject(AccessService);
  private readonly actions = inject(TournamentActions);
  private readonly codes = inject(InviteCodes);
  private readonly outlets = inject(NamedOutletService);
  /**
   * Has to stay below `access`, because fields are initialised in the order in which they are
   * written.
   */
  private readonly rules = this.access.actions.events.TOURNEYS;
  private readonly tournaments = inject(TournamentsService);
  private readonly tourneys = signalOf(this.tournaments.query.selectActiveTournaments$);

  protected readonly auth = inject(AuthService);
  protected readonly lastSync = this.tournaments.lastSync;
  protected readonly segments = new PageSegments(['current', 'history']);
  protected readonly canHost = computed(() => this.access.can(this.rules.HOST));
  protected readonly canJoin = computed(() => this.access.can(this.rules.JOIN));
  protected readonly isHistory = computed(() => this.segments.current() === 'history');
  protected readonly rowHeight = rowHeightOf(85);
  /**
   * Edits replace the tournament object but keep its id, so a row can be matched to its tournament
   * across changes.
   */
  protected readonly trackById = (_index: number, { id }: Tournament) => id;
  /**
   * Comparing the two booleans puts each tournament in exactly one segment: ended ones when the
   * history is shown, the others when it isn't. `filter` returns a new array, so the sorting
   * doesn't reorder the list held by the signal.
   */
  protected readonly visible = computed(() =>
    this.tourneys()
      .filter((tourney) => isTournamentEnded(tourney) === this.isHistory())
      .sort(newestFirst),
  );
  /**
   * Follows `visible`, so it must be declared after it. `toObservable` also needs the injection
   * context that a field initialiser has.
   */
  protected readonly featuredCards = featuredCardsOf(
    toObservable(this.visible).pipe(map((tourneys) => tourneys.flatMap(leadingDecks))),
  );

  constructor() {
    super();
    addIcons({ add, personAdd, trophy, trophyOutline });
    // A sign-in beside this page doesn't enter it again.
    const isSignedIn$ = this.auth.ready$.pipe(switchMap(() => this.auth.isAuthenticated$));
    // The first value is the state at the opening, which the sync on entering covers. Of the later
    // ones only sign-ins count: false and then true syncs once, while a lone true does nothing
    // here. `takeUntilDestroyed` without an argument works only in an injection context such as
    // this constructor.
    isSignedIn$
      .pipe(skip(1), filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.syncTournaments());
  }

  /**
   * Ionic can keep a page alive and show it again without building it anew, so the sync belongs
   * here and not in the constructor.
   */
  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    this.syncTournaments();
  }

  /**
   * Nobody waits for the result: `sync` logs a failed transfer by itself.
   */
  syncTournaments(): void {
    void this.actions.sync();
  }

  showHostDialog(): void {
    void this.outlets.navigate(['tourneys', 'host']);
  }

  showJoinDialog(): Promise<void> {
    return this.actions.joinByCode();
  }

  copyCode(code: string): Promise<void> {
    return this.codes.copy(code);
  }

  resumeTournament(tourney: Tournament): Promise<void> {
    return this.actions.resume(tourney);
  }

  showActionsMenu(tourney: Tournament): Promise<void> {
    return this.actions.showMenu(tourney);
  }
}

export const TournamentsOverviewPageModule: Routes = [
  { path: '', component: TournamentsOverviewPage },
];

/**
 * ISO 8601 texts of the same form sort by time when compared as text. If `a` is later, the result
 * is 0 - 1 = -1 and `a` comes first; equal times give 0. A tournament without either time counts
 * as an empty string and goes last.
 */
function newestFirst(a: Tournament, b: Tournament): number {
  const [first, second] = [a.updated ?? a.created ?? '', b.updated ?? b.created ?? ''];
  return Number(first < second) - Number(first > second);
}

/**
 * Takes the same first two participants whose cards the row shows. A player without a deck adds
 * nothing, so the result has between 0 and 2 decks.
 */
function leadingDecks({ participants }: Tournament) {
  return participants.slice(0, 2).flatMap(({ deck }) => deck ?? []);
}
