/*
 * Turns the engine's and the participants' streams and plain getters into signals for the table's
 * templates and services. Streams are converted directly, while getters go through `read`, which
 * asks them again whenever one of four basic signals changes. The `can...` signals and `seats`
 * combine these into what the user may do and what each seat shows. Nothing here writes to the
 * game.
 */
import { computed, inject, Injectable, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserQuery } from '#core';
import {
  SimulationAnalyzer,
  SimulationParticipantsService,
  SimulationQuery,
  SimulatorInteractionService,
  SimulatorService,
} from '#simulator/core';
import { mediaSignal } from '#ui';

/** What the table's screen shows of the game and its participants, as signals. */
@Injectable()
export class TableStatus {
  /**
   * The services come first because the field initializers below already use them, and `toSignal`
   * needs the injection context that exists while fields are set up.
   */
  private readonly simulator = inject(SimulatorService);
  private readonly players = inject(SimulationParticipantsService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly analyzer = inject(SimulationAnalyzer);

  /**
   * Its value is not used; `read` depends on it to learn that the engine has moved on.
   */
  private readonly state = toSignal(this.simulator.state$);
  /**
   * Undefined until the stream first emits, so readers have to allow for a table without a
   * simulation.
   */
  readonly simulation = toSignal(this.players.openSimulation$);
  readonly actingParticipantId = toSignal(this.players.actingParticipantId$);
  readonly activeZone = toSignal(this.simulator.view$, { initialValue: 'hand' });
  readonly zones = toSignal(this.simulator.zones$, { initialValue: [] });
  readonly isLocked = toSignal(this.interaction.locked$, { initialValue: false });
  readonly isDragEnabled = toSignal(this.interaction.dragEnabled$, { initialValue: true });
  readonly isHandbarActive = toSignal(this.interaction.handbarActive$, { initialValue: false });
  readonly isLibraryFiltered = toSignal(this.simulator.libraryFiltered$, { initialValue: false });
  readonly showsPreviews = toSignal(inject(SimulationQuery).selectShowCardToolTips$);
  /** Whether card images go into the device's image cache. */
  readonly cached = toSignal(inject(UserQuery).selectImageCacheEnabled('playtest'), {
    initialValue: false,
  });

  readonly isMobile = mediaSignal('<md, <=hsm');
  readonly isNarrow = mediaSignal('<550px');

  readonly isController = this.read(() => this.players.isController());
  readonly isMultiUser = this.read(() => this.players.isMultiUser());
  readonly isMultiParticipant = this.read(() => this.players.isMultiParticipant());
  readonly isHosted = this.read(() => this.analyzer.isHosted(this.simulation()));
  readonly isResolvingMulligans = this.read(() => this.simulator.isResolvingMulligans());
  readonly actingParticipant = this.read(() => this.players.getActingParticipant());
  readonly currentTurnParticipant = this.read(() => this.players.getCurrentTurnParticipant());
  readonly turnNumber = this.read(() => this.players.getCurrentTurnNum());
  readonly libraryVisibleCount = this.read(() => this.simulator.getLibraryVisibleCount());

  /** The board on screen has the turn, and the user plays it. */
  readonly canPassTurn = computed(
    () => this.isController() && this.currentTurnParticipant()?.id === this.actingParticipantId(),
  );
  /** The engine is asked about the board on screen, whose stored state may lag behind. */
  readonly currentTurnPhase = this.read(() => {
    // If player B has the turn while A's board is on screen, the phase comes from B's stored
    // state, or is 'untap' if B has none yet. Once B's board is shown, the engine answers.
    const participant = this.currentTurnParticipant();
    const isShown = participant?.id === this.actingParticipantId();
    return isShown ? this.simulator.phase : (participant?.state?.phase ?? 'untap');
  });

  /**
   * Needs no `read`, since the answer is worked out from the simulation signal that it reads
   * itself.
   */
  readonly canAddDeck = computed(() => {
    const simulation = this.simulation();
    return !!simulation && this.analyzer.canAddLocalParticipant(simulation);
  });
  /** The deck that a table was opened for can't be swapped. */
  readonly canChangeDeck = this.read(() => {
    const acting = this.actingParticipant();
    if (!acting) return false;
    // At a shared table a user can swap only the deck of their own seat. Elsewhere the ids decide,
    // because `TableOpener` creates a deck's simulation under the deck's own id: in simulation 'a'
    // the board with deck 'a' is fixed, while an added board with deck 'b' can be changed.
    return this.isMultiUser()
      ? this.players.isMe(acting)
      : this.simulation()?.id !== acting.deck?.id;
  });
  readonly canInviteParticipant = computed(() => {
    const simulation = this.simulation();
    return this.analyzer.canAddRemoteParticipant(simulation) && this.analyzer.isHost(simulation);
  });

  /**
   * Builds new objects on each run, so readers are notified even if no seat differs. Tell seats
   * apart by `id`, not by reference.
   */
  readonly seats = this.read(() =>
    this.players.getParticipants().map((participant) => ({
      participant,
      id: participant.id,
      name: this.players.getParticipantName(participant.id),
      isShown: participant.id === this.actingParticipantId(),
      hasTurn: participant.id === this.currentTurnParticipant()?.id,
      needsAttention: this.players.isAttentionRequired(participant.id),
    })),
  );

  /** Makes a signal of a question to the engine or the participants, which have none. */
  read<Value>(question: () => Value): Signal<Value> {
    // A computed signal runs again only when a signal it has read changes, and the getters asked
    // here are not signals. Without the four reads the first answer would be kept for good. A
    // question whose answer depends on something else must read a signal for it itself, as
    // `currentTurnPhase` does with the participant whose turn it is.
    return computed(() => {
      this.state();
      this.simulation();
      this.actingParticipantId();
      this.isLocked();
      return question();
    });
  }
}
