/*
 * Holds the form in which a tournament is set up, and turns its content into a running tournament.
 * Each edit builds a new `Tournament` from `tourney()` and saves it to the store, and the count,
 * the notice and the permission to start are derived from there. `start` freezes what is shown,
 * sends it through `create`, and on success lets `open` store the reply, empty the form and
 * navigate. The chosen number of rounds stays in a signal of the page until `create` applies it.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { alertCircle, arrowForward } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '#core';
import { FORMATS, FORMATS_LIST } from '#decks/core';
import { TemplateDetailComponent } from '#shell/frame';
import { SignupWizardService } from '#shell/services';
import { TournamentPlayerListModule } from '#tournaments/components';
import {
  addPlayer,
  AUTO_ROUNDS,
  canAddPlayer,
  canStartTournament,
  createPlayer,
  createTournament,
  removeAllPlayers,
  startTournament,
  type Tournament,
  type TournamentPlayer,
  TournamentsService,
  updateFormats,
  updateTotalRounds,
} from '#tournaments/core';
import {
  ChoiceRowComponent,
  ignoreCancel,
  MultiChoiceComponent,
  NotificationBlockComponent,
  PromptsService,
  ScopedTimer,
  SegmentBarComponent,
  SegmentManagerService,
  TextRowComponent,
} from '#ui';
import { PageSegments } from '../page-segments';
import { NameEntryComponent } from './name-entry-component';
import { recentPlayers, roundsNotice } from './set-up-rules';
import { TournamentAddStore } from './tournament-add-store';

/**
 * Where signing up leads back to: the list in the primary outlet, with the path that
 * `showHostDialog` opens beside it.
 */
const RETURN_URL = '/tourneys(detail:tourneys/host)';
const FAILURE =
  'Failed to create event. Please ensure you are connected to the internet and try again.';
/**
 * Auto comes first, then 2 to 15, as `at` runs from 0 to 13. The choices are text, so `roundsText`
 * turns them into numbers again before it compares.
 */
const ROUND_CHOICES = [AUTO_ROUNDS, ...Array.from({ length: 14 }, (_, at) => at + 2)].map(String);

/** Sets a tournament up, and creates it on the back end with its first round paired. */
@Component({
  selector: 'app-tournament-add',
  imports: [
    ChoiceRowComponent,
    IonButton,
    IonIcon,
    MultiChoiceComponent,
    NameEntryComponent,
    NgTemplateOutlet,
    NotificationBlockComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
    TextRowComponent,
    TournamentPlayerListModule,
  ],
  providers: [SegmentManagerService],
  templateUrl: './tournament-add-page.html',
  styleUrl: './tournament-add-page.css',
})
export class TournamentAddPage {
  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);
  private readonly prompts = inject(PromptsService);
  private readonly signup = inject(SignupWizardService);
  private readonly tournaments = inject(TournamentsService);
  private readonly frame = viewChild.required(TemplateDetailComponent);
  private readonly scrolling = new ScopedTimer();
  /**
   * Read once, when the page is built. Tournaments saved later don't change the suggestions, and
   * the player records stay the same objects while the form is open.
   */
  private readonly recent = recentPlayers(this.tournaments.query.getAll());

  protected readonly store = new TournamentAddStore();
  /** Stays on screen until the page of the tournament has loaded, while the form is empty again. */
  private readonly starting = signal<Tournament | undefined>(undefined);
  protected readonly tourney = computed(() => this.starting() ?? this.store.tourney());
  protected readonly nameEntry = viewChild(NameEntryComponent);
  protected readonly segments = new PageSegments(['general', 'advanced']);
  protected readonly formats = FORMATS_LIST.map(({ value }) => value);
  /**
   * A key that the list doesn't know is shown as it is.
   */
  protected readonly formatName = (key: string) =>
    FORMATS_LIST.find(({ value }) => value === key)?.name ?? key;
  protected readonly roundChoices = ROUND_CHOICES;
  protected readonly roundsText = (choice: string) => (+choice === AUTO_ROUNDS ? 'Auto' : choice);
  /**
   * A bare name is enough, as no player record exists before the adding. `NameEntryComponent`
   * calls this inside its computed signals, which therefore follow the tournament as well as the
   * typed text.
   */
  protected readonly isFree = (name: string) => canAddPlayer(this.tourney(), { name });

  protected readonly rounds = signal(AUTO_ROUNDS);
  protected readonly isStarting = computed(() => !!this.starting());
  protected readonly count = computed(() => this.tourney().participants.length);
  protected readonly notice = computed(() => roundsNotice(this.rounds(), this.count()));
  protected readonly isAuto = computed(() => this.rounds() === AUTO_ROUNDS);
  protected readonly canStart = computed(() => canStartTournament(this.tourney()));
  /**
   * An empty choice is only displayed as the "other" format; the tournament itself keeps its empty
   * list.
   */
  protected readonly shownFormats = computed(() => {
    const { formats } = this.tourney();
    return formats.length ? formats : [FORMATS.OTHER.value];
  });
  /**
   * Undefined while nobody is signed in. The user id ties the entry to the account, and an empty
   * profile name becomes "Me".
   */
  protected readonly me = computed(() => {
    const user = this.auth.user();
    if (!user) return undefined;
    const { name, phone } = user.profile;
    return createPlayer({ name: name || 'Me', email: user.local.email, phone, userId: user.id });
  });
  protected readonly canAddMe = computed(() => canAddPlayer(this.tourney(), this.me()));
  /**
   * A suggestion disappears once its player can't be added any more, and comes back when the
   * player is removed.
   */
  protected readonly missingRecent = computed(() =>
    this.recent.filter((player) => canAddPlayer(this.tourney(), player)),
  );

  constructor() {
    addIcons({ alertCircle, arrowForward });
  }

  protected rename(name: string): void {
    this.store.save({ ...this.tourney(), name });
  }

  protected setFormats(formats: string[]): void {
    this.store.save(updateFormats(this.tourney(), formats));
  }

  protected addName(name: string): void {
    this.addPlayers([createPlayer({ name })]);
  }

  protected addMe(): void {
    const me = this.me();
    // The record is checked by itself too, so that `undefined` can't get into the list. The focus
    // returns to the name field in either case.
    if (me && this.canAddMe()) this.addPlayers([me]);
    this.nameEntry()?.focus();
  }

  protected addPlayers(players: readonly TournamentPlayer[]): void {
    // Each player is added to the result of the one before, so they register in the given order,
    // and the store is saved once for all of them.
    this.store.save(players.reduce(addPlayer<Tournament>, this.tourney()));
    // The timer lets the new rows be drawn first. An immediate scroll would stop at the old
    // bottom.
    this.scrolling.start(0, () => void this.frame().content()?.scrollToBottom());
  }

  protected async removeAll(): Promise<void> {
    // As the second argument of `then`, `ignoreCancel` sees only a rejected prompt and not an
    // error from the saving. The tournament is read after the answer, so the latest state is the
    // one that gets emptied.
    await this.prompts
      .verifyProceed({ header: 'Remove all players?', subHeader: 'This cannot be un-done.' })
      .then(() => this.store.save(removeAllPlayers(this.tourney())), ignoreCancel);
  }

  protected async start(): Promise<void> {
    // No `await` stands between this check and the setting of `starting`, so a quick second tap
    // can't create the tournament twice.
    if (this.isStarting() || !this.canStart()) return;
    if (!this.auth.isAuthenticated()) return this.signup.goTo({ returnURL: RETURN_URL });
    this.starting.set(this.tourney());
    try {
      const created = await this.create();
      if (created) await this.open(created);
      else await this.prompts.notifyMessage({ message: FAILURE });
    } finally {
      // Also reached when the request or the navigation fails, so the form can be used again.
      this.starting.set(undefined);
    }
  }

  private async create(): Promise<Tournament | null> {
    // The store has counted the rounds from the players alone. The chosen number has to replace
    // that before the start, because the started tournament is what gets sent.
    const started = startTournament(updateTotalRounds(this.tourney(), this.rounds()));
    // A failed request, a stream that ends without a value and a reply without a document all come
    // out as null, which `start` reports with one message.
    const reply = await firstValueFrom(this.tournaments.createTournamentRemote(started)).catch(
      () => null,
    );
    return reply?.doc ?? null;
  }

  private async open(created: Tournament): Promise<void> {
    this.tournaments.saveTournamentLocal(created, { silent: true });
    // Emptied only now that the back end has answered, so a failed attempt keeps everything that
    // was entered.
    this.store.save(createTournament());
    const outlets = { primary: ['tourneys', created.id], detail: null };
    // Replacing, or going back would open this form again.
    await this.navigation.navigateForward(['/', { outlets }], { replaceUrl: true });
  }
}

export const TournamentAddPageModule: Routes = [{ path: '', component: TournamentAddPage }];
