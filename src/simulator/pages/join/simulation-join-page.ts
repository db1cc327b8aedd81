/*
 * Loads a simulation by the code in the route and lets the user sit down at it with a deck. The
 * code and the retries feed `loaded`, and the computed signals derive from it what the page may
 * offer. `chooseDeck` fills `deck`, which `canJoin` needs before a new participant gets in.
 * `continue` then joins if necessary and opens the simulation; someone who sits there already goes
 * straight through.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { helpCircleOutline } from 'ionicons/icons';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  filter,
  firstValueFrom,
  map,
  of,
  switchMap,
} from 'rxjs';
import { ACCESS_ACTIONS, AccessService, AuthService } from '#core';
import { countZone, type DeckLike, DecksService, isPopulated } from '#decks/core';
import { DeckPickerService } from '#decks/picker';
import { TemplateDetailComponent } from '#shell/frame';
import {
  canAddParticipant,
  getReducedDeck,
  isFull,
  isParticipant,
  SharedSimulationService,
  type Simulation,
  SimulationService,
} from '#simulator/core';
import {
  DebouncedClickDirective,
  ElapsedPipe,
  EmptyStateComponent,
  NotificationBlockComponent,
  PromptsService,
  RequestFailedComponent,
} from '#ui';
import { JOIN_REFUSED, SimulationNavigation } from '../simulation-navigation';
import { SeatDeckComponent } from './seat-deck-component';

/**
 * Counts the main zone alone: 39 cards are too few, 40 are enough.
 */
const MIN_MAIN_CARDS = 40;

const isLargeEnough = (deck: DeckLike | undefined) => countZone(deck?.main) >= MIN_MAIN_CARDS;

/** Shows who sits at a hosted table, and takes a seat there with one of the user's decks. */
@Component({
  selector: 'app-simulation-join',
  imports: [
    DebouncedClickDirective,
    ElapsedPipe,
    EmptyStateComponent,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    RequestFailedComponent,
    SeatDeckComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './simulation-join-page.html',
  styleUrl: './simulation-join-page.css',
})
export class SimulationJoinPage {
  private readonly access = inject(AccessService);
  private readonly auth = inject(AuthService);
  private readonly decks = inject(DecksService);
  private readonly navigation = inject(SimulationNavigation);
  private readonly picker = inject(DeckPickerService);
  private readonly prompts = inject(PromptsService);
  private readonly shared = inject(SharedSimulationService);
  private readonly simulations = inject(SimulationService);

  /**
   * Starts with a value because `combineLatest` waits for one from each source. Each further
   * `next` loads the same code again. That works even after a failure, since errors are caught
   * inside `switchMap` and don't end the outer stream.
   */
  private readonly retries = new BehaviorSubject<void>(undefined);
  /**
   * A missing or blank code is held back, so without one no request is sent and `loaded` stays
   * undefined.
   */
  private readonly code$ = inject(ActivatedRoute).paramMap.pipe(
    map((params) => params.get('code')?.trim()),
    filter(Boolean),
  );

  /** Absent until the first answer. Without `simulation`, the code is unknown or the request failed. */
  protected readonly loaded = toSignal(
    combineLatest([this.code$, this.retries]).pipe(
      switchMap(([code]) =>
        this.simulations.loadSimulationByCode(code).pipe(
          catchError(() => of(undefined)),
          map((simulation) => ({ code, simulation })),
        ),
      ),
    ),
  );
  /**
   * Undefined both before the first answer and after a failed one; `loaded` tells the two apart.
   */
  protected readonly simulation = computed(() => this.loaded()?.simulation);
  protected readonly deck = signal<DeckLike | undefined>(undefined);
  protected readonly working = signal(false);
  protected readonly isFull = computed(() => isFull(this.simulation()));
  protected readonly participating = computed(() =>
    isParticipant(this.auth.user()?.id, this.simulation()),
  );
  /** The server shows a table only to those who may join, or who sit there already. */
  protected readonly refused = computed(
    () =>
      !!this.loaded() &&
      !this.participating() &&
      !this.access.can(ACCESS_ACTIONS.decks.SIMULATE.JOIN),
  );
  protected readonly joinRefused = JOIN_REFUSED;
  /**
   * False for someone who already has a seat, so `continue` has to check `participating` first.
   * The size is tested again here, on the populated deck and not on the picker's entry.
   */
  protected readonly canJoin = computed(
    () =>
      canAddParticipant(this.simulation()) &&
      !this.participating() &&
      isLargeEnough(this.deck()) &&
      isPopulated(this.deck()),
  );

  constructor() {
    // Registers the icon under its name, which has to happen before the template is rendered.
    addIcons({ helpCircleOutline });
  }

  /**
   * An empty format counts as none and shows decks of all formats. The picker applies the same
   * minimum size as `canJoin`.
   */
  protected async chooseDeck(format?: string): Promise<void> {
    const outcome = await this.picker.chooseDeck({
      showFormatSelect: true,
      showFormatSelectInitialValue: format || DeckPickerService.ALL,
      filterResults: isLargeEnough,
    });
    // Closing the picker without a choice keeps the deck chosen before. Otherwise the first
    // populated version is taken, and later changes to the deck aren't followed.
    if (outcome?.selected)
      this.deck.set(await firstValueFrom(this.decks.populateDeck$(outcome.selected)));
  }

  protected async promptCode(before: string): Promise<void> {
    // Three outcomes: the same code loads again, another one opens its own join page, and an empty
    // answer leaves the page as it is.
    const code = await this.navigation.askForCode(before);
    // The router would ignore the same URL, and the first request may only have lacked a connection.
    if (code === before) this.retries.next();
    else if (code) await this.navigation.openJoinPage(code);
  }

  protected async continue(): Promise<void> {
    const simulation = this.simulation();
    // A second tap stops here, because `working` is set before anything is awaited.
    if (this.working() || !simulation) return;
    this.working.set(true);
    try {
      // Someone already seated needs no deck and skips the join. After a refusal `join` gives
      // false, and the user stays on this page.
      if (this.participating() || (await this.join(simulation)))
        await this.navigation.openSimulation(simulation);
    } finally {
      // Also runs when joining or navigating throws, or the page would ignore further taps.
      this.working.set(false);
    }
  }

  private async join(simulation: Simulation): Promise<boolean> {
    const deck = getReducedDeck(this.deck());
    // Checked again because the table can have changed since the deck was chosen.
    if (!deck || !this.canJoin())
      return this.refuse('Unable to join simulation. Please contact support.');
    try {
      // The seat has to be taken before the reload, so that the simulation opened next includes
      // the new participant. A failure of either call ends in the catch.
      await this.shared.join(simulation.id, deck);
      await this.simulations.reloadSharedSimulation(simulation);
      return true;
    } catch {
      return this.refuse('Failed to join simulation. Please try again or contact support.');
    }
  }

  /**
   * Typed as `false` so that `join` can return the refusal directly, once the message call has
   * finished.
   */
  private async refuse(message: string): Promise<false> {
    await this.prompts.notifyMessage({ message });
    return false;
  }
}

/**
 * Serves the page with and without a code. On the empty path there is no `code` parameter, so
 * nothing loads until a code is entered and its own page opens.
 */
export const SimulationJoinPageModule: Routes = ['', ':code'].map((path) => ({
  path,
  component: SimulationJoinPage,
}));
