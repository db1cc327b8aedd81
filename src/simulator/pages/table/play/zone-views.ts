/*
 * Turns the simulator's zone streams into card signals for the table's panels, and carries out the
 * switch from one large zone to another. A view request passes through a debounce, then raises
 * activeZoneHidden, changes the simulator's view index and lowers the flag again. The simulator's
 * view$ answers that change, and activeCards moves to the new zone's stream. Shuffling uses the
 * same flag, so both kinds of change happen while the active zone is marked hidden.
 */
import { computed, inject, Injectable, type Signal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  startWith,
  Subject,
  distinctUntilChanged,
  map,
  merge,
  type Observable,
  of,
  skip,
  switchMap,
  take,
  takeUntil,
  timer,
} from 'rxjs';
import {
  type PopulatedSimulatorCard,
  PUBLIC_ZONES,
  type SimulationParticipant,
  type SimulatorCard,
  SimulatorService,
  type SimulatorZone,
} from '#simulator/core';
import { Arrays, BooleanStreams, Debounce, Threads, Timer } from '#util';
import { TableSheets } from '../../actions/table-sheets';
import { TableStatus } from '../table-status';
import { mergeStacks } from './merge-stacks';

type Cards = readonly PopulatedSimulatorCard[];

/**
 * At this pace a library of 100 cards takes about two seconds to fill.
 */
const FILL_MS_PER_CARD = 20;
/**
 * Waited once before and once after the change of view, so a switch keeps the zone hidden for at
 * least 70 ms.
 */
const HIDE_MS = 35;
const SHUFFLE_MS = 50;
const VIEW_DEBOUNCE_MS = 80;
const HOVER_LINGER_MS = 400;

const pause = (ms: number) => Timer.fn(() => undefined, ms);
/**
 * toSignal needs an injection context, so this is called from field initialisers. The empty
 * initial list spares readers an undefined before the first emission.
 */
const cardsOf = (cards$: Observable<Cards>): Signal<Cards> =>
  toSignal(cards$, { initialValue: [] });

/** The cards of every panel of the table, and the choice of the zone that is shown large. */
@Injectable()
export class ZoneViews {
  private readonly simulator = inject(SimulatorService);
  private readonly status = inject(TableStatus);
  private readonly sheets = inject(TableSheets);
  private readonly libraryHovers = new Subject<boolean>();

  /**
   * The mana row also takes cards without a role, so that these still have a row to lie in.
   */
  readonly cardsBattlefieldRoles = {
    interactive: cardsOf(this.simulator.zoneRole$('battlefield', 'interactive')),
    reference: cardsOf(this.simulator.zoneRole$('battlefield', 'reference')),
    mana: cardsOf(this.simulator.zoneRole$('battlefield', ({ role }) => !role || role === 'mana')),
  };
  readonly cardsHand = cardsOf(this.simulator.zone$('hand'));
  readonly cardsMulliganed = cardsOf(this.simulator.zoneMulliganedCards$);
  readonly topCardBattlefield = cardsOf(this.simulator.zone$('battlefield', 1));
  readonly topCardCommand = cardsOf(this.simulator.zone$('command', 1));
  readonly topCardExile = cardsOf(this.simulator.zone$('exile', 1));
  readonly topCardGraveyard = cardsOf(this.simulator.zone$('graveyard', 1));
  readonly topCardLibrary = cardsOf(this.simulator.zone$('library', 1));

  private readonly lastOfLibrary = cardsOf(this.simulator.zoneReversed$('library', 1));
  /**
   * A library of one card has the same card at both ends. The ids then match and the bottom is
   * given as empty, so that the card is not offered twice. With two cards the ids differ and the
   * last one is returned.
   */
  readonly bottomCardLibrary = computed(() => {
    const last = this.lastOfLibrary();
    return last[0]?.simulatorId === this.topCardLibrary()[0]?.simulatorId ? [] : last;
  });

  private readonly ownStack = cardsOf(this.simulator.zone$('stack'));
  /**
   * Without an acting participant there is nobody to merge around, so the own stack stands alone.
   * The equality check keeps readers from updating when a recomputation yields an equal list.
   */
  readonly cardsStack = computed(
    () => {
      const participants = this.status.simulation()?.participants ?? [];
      const actingId = this.status.actingParticipantId();
      const own = this.ownStack();
      if (!actingId) return own;
      return mergeStacks({
        actingId,
        own,
        participants,
        populate: (...args) => this.populate(...args),
      });
    },
    { equal: (a, b) => Arrays.areEqual(a, b) },
  );

  /** The cards of the zone that is shown large. The battlefield has its rows instead. */
  readonly activeCards = cardsOf(
    this.simulator.view$.pipe(
      distinctUntilChanged(),
      switchMap((zone) => {
        // The switchMap also drops the former zone's stream, which ends a library fill that is
        // still under way.
        if (zone === 'battlefield') return of([]);
        return zone === 'library' ? this.libraryCards$() : this.simulator.zone$(zone);
      }),
    ),
  );
  /** Whether those cards show their faces; for the library, how many of them. */
  readonly activeRevealed = computed(() => {
    // The result is a boolean or a number. An unfiltered library with three visible cards gives
    // its controller 3, and with none 0, which reads as false; a filtered one gives true. Public
    // zones are tested first, so they are open to those who are not the controller too.
    const { status } = this;
    const zone = status.activeZone();
    if (PUBLIC_ZONES.includes(zone)) return true;
    if (!status.isController()) return false;
    return zone !== 'library' || status.isLibraryFiltered() || status.libraryVisibleCount();
  });
  readonly activeZoneHidden = signal(false);

  /** A dragged card is over the library pile, or was a moment ago. */
  readonly handbarHover = toSignal(
    this.libraryHovers.pipe(
      switchMap((isOver) => (isOver ? of(true) : timer(HOVER_LINGER_MS).pipe(map(() => false)))),
    ),
    { initialValue: false },
  );

  /**
   * Both setView and stepView end here, so requests in quick succession share one debounce.
   */
  private readonly setViewIndex = Debounce.fn(
    (index: number) =>
      this.performWithActiveZoneHidden(() => {
        this.simulator.setViewIndex(index);
        // Tracked after the index is set, so that the name is that of the new view.
        this.sheets.track(`view-${this.simulator.view}`);
      }),
    VIEW_DEBOUNCE_MS,
    true,
  );

  setView(zone: SimulatorZone): void {
    void this.setViewIndex(this.simulator.getViewIndex(zone));
  }

  onNextViewHandler(): void {
    this.stepView(1);
  }

  onPrevViewHandler(): void {
    this.stepView(-1);
  }

  /**
   * Entering counts at once, leaving only after 400 ms. A card that returns after 300 ms cancels
   * the pending false, so the hover does not flicker.
   */
  onHandbarLibraryHover(isOver: boolean): void {
    this.libraryHovers.next(isOver);
  }

  async shuffle(zone: SimulatorZone): Promise<void> {
    await Threads.resolveOthers();
    // The flag goes up before the order changes and stays up for another 50 ms, so the cards are
    // not seen jumping to their new places.
    await this.whileHidden(async () => {
      this.simulator.shuffle(zone);
      await pause(SHUFFLE_MS);
    });
  }

  setLibraryHidden(): void {
    this.simulator.hideLibrary();
  }

  setLibraryVisibleCount(count: number): void {
    this.sheets.track(`view-library-${count}`);
    this.simulator.setLibraryVisibleCount(count);
  }

  /**
   * Stepping is blocked while mulligans are resolved; setView has no such check.
   */
  private stepView(step: number): void {
    if (this.simulator.isResolvingMulligans()) return;
    void this.setViewIndex(this.simulator.getViewIndex() + step);
  }

  private performWithActiveZoneHidden(action: () => void): Promise<void> {
    // Wrapped before the first pause, so that forThisDeal is called at the time of the request and
    // not 35 ms later.
    const act = this.sheets.forThisDeal(action);
    return this.whileHidden(async () => {
      await pause(HIDE_MS);
      act();
      await pause(HIDE_MS);
    });
  }

  private async whileHidden(work: () => Promise<void>): Promise<void> {
    this.activeZoneHidden.set(true);
    try {
      // If the work fails, the flag is still lowered and the error goes on to the caller. Without
      // the finally block the zone would stay hidden.
      await work();
    } finally {
      this.activeZoneHidden.set(false);
    }
  }

  /** A hundred tiles at once would stall a phone, so the first list is dealt out card by card. */
  private libraryCards$(): Observable<Cards> {
    const { simulator } = this;
    // The filter narrows the list only for the controller; others keep the full list.
    const matching = (cards: Cards) =>
      simulator.isLibraryFiltered() && this.status.isController()
        ? cards.filter((card) => simulator.matchesLibraryFilter(card))
        : cards;
    const cards$ = simulator.zone$('library').pipe(map(matching));
    // Relies on zone$ giving its current list on subscription: that first list is the one dealt
    // out, and later ones count as changes.
    const changes$ = cards$.pipe(skip(1));
    const filling$ = BooleanStreams.accumulate(cards$.pipe(take(1)), FILL_MS_PER_CARD);
    // A new filter text starts again from an empty list. A change in the library stops the filling
    // and shows the whole new list at once, since a slow fill would otherwise overwrite it with
    // older cards.
    return simulator.libraryFilter$.pipe(
      switchMap(() => merge(of([]), filling$.pipe(takeUntil(changes$)), changes$)),
      startWith([]),
    );
  }

  /**
   * Runs while cardsStack is computed, where a thrown error would reach every reader of that
   * signal. Hence undefined for a card that cannot be populated.
   */
  private populate(card: SimulatorCard, { deck, state }: SimulationParticipant) {
    try {
      return this.simulator.populateCard(deck, card, { population: state?.opts?.tokens });
    } catch {
      // Another player's state can arrive before the deck that it was dealt from.
      return undefined;
    }
  }
}
