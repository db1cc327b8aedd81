import { inject, Service, signal } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  Subject,
  switchMap,
} from 'rxjs';
import { CardPopulater } from '#cards/core';
import { AuthService } from '#core';
import type { DeckLike } from '#decks/core';
import { type Nil, shareDistinct } from '#util';
import { type MoveOptions, SimulatorInteractionService, SimulatorService } from '../engine';
import {
  isRole,
  type Simulation,
  type SimulationParticipant,
  type SimulatorCard,
  type SimulatorZone,
  stateOf,
} from '../records';
import {
  findOriginal,
  isCardControllable,
  isCardControlled,
  isOffered,
  returnedBy,
  turnsSinceReset,
  whoseTurn,
} from '../rules';
import { SimulationService } from '../store';

type Participant = SimulationParticipant | Nil;

const isPresent = <T>(value: T | Nil): value is T => value != null;
const hasSeveral = (values: readonly string[]) => new Set(values.filter(Boolean)).size > 1;

/**
 * Who sits at the open table, and whose board the engine holds: the acting participant. The
 * participants themselves are always read from the store.
 */
@Service()
export class SimulationParticipantsService {
  private readonly auth = inject(AuthService);
  private readonly simulator = inject(SimulatorService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly simulations = inject(SimulationService);
  private readonly populater = inject(CardPopulater);

  private readonly simId = new BehaviorSubject<string | undefined>(undefined);
  private readonly actingId = new BehaviorSubject<string | undefined>(undefined);
  private readonly spectating = new BehaviorSubject(false);
  private readonly leavingBoard = new Subject<void>();
  private readonly attention = signal<ReadonlySet<string>>(new Set());

  readonly simId$ = this.simId.pipe(filter(isPresent));
  readonly spectating$ = this.spectating.pipe(distinctUntilChanged());
  readonly actingParticipantId$ = this.actingId.pipe(distinctUntilChanged(), filter(isPresent));
  /** Emits while the engine still holds the board that is about to be replaced. */
  readonly leavingBoard$ = this.leavingBoard.asObservable();
  /** The open table, and none while there is none. */
  readonly openSimulation$ = this.simId.pipe(
    switchMap((id) => this.simulations.query.selectEntity(id)),
  );
  readonly simulation$ = this.openSimulation$.pipe(filter(isPresent));
  readonly currentParticipants$ = this.simulation$.pipe(
    map(({ participants }) => participants),
    shareDistinct(),
  );
  readonly actingParticipant$ = combineLatest([
    this.currentParticipants$,
    this.actingParticipantId$,
  ]).pipe(
    map(() => this.getActingParticipant()),
    shareDistinct(),
  );
  readonly isController$ = this.actingParticipant$.pipe(
    map((participant) => this.isController(this.getCurrentUserId(), participant)),
    shareDistinct(),
  );
  readonly isMultiParticipant$ = this.currentParticipants$.pipe(
    map(() => this.isMultiParticipant()),
  );
  readonly code$ = this.simulation$.pipe(
    map(({ code }) => code),
    distinctUntilChanged(),
  );

  reset(): void {
    this.leavingBoard.next();
    this.simId.next(undefined);
    this.actingId.next(undefined);
    this.spectating.next(false);
  }

  teardown(): void {
    this.reset();
  }

  getSimulationId(): string | undefined {
    return this.simId.value;
  }

  getParticipants(simulationId: string | Nil = this.simId.value): SimulationParticipant[] {
    return this.simulations.query.getEntity(simulationId)?.participants ?? [];
  }

  /** Finds a participant by its own id or by the id of its deal. */
  getParticipantById(id: string | Nil): SimulationParticipant | undefined {
    if (!id) return undefined;
    return this.getParticipants().find((one) => one.id === id || one.state?.id === id);
  }

  /** "You", or "P-2" for the second seat. */
  getParticipantName(id: string | Nil): string {
    return id === this.getCurrentUserId() ? 'You' : `P-${this.seatOf(id) + 1}`;
  }

  getActingParticipantId(): string | undefined {
    return this.actingId.value;
  }

  getActingParticipant(): SimulationParticipant | undefined {
    return this.getParticipantById(this.actingId.value);
  }

  getActingParticipantName(): string {
    return this.getParticipantName(this.actingId.value);
  }

  /** Leaves the engine as it is; `viewParticipant` loads the board too. */
  setActingParticipantId(id: string | undefined): void {
    this.leavingBoard.next();
    this.actingId.next(id);
  }

  isActingParticipant(participant: Participant): boolean {
    return !!participant && participant.id === this.actingId.value;
  }

  getCurrentUserId(): string {
    return this.auth.getUserId() ?? 'anonymous';
  }

  getCurrentUserParticipant(): SimulationParticipant | undefined {
    return this.getParticipantById(this.getCurrentUserId());
  }

  isMe(participant: Participant): boolean {
    return participant?.id === this.getCurrentUserId();
  }

  /** By default, whether the signed-in user may act for the acting participant. */
  isController(
    userId?: string | Nil,
    participant: Participant = this.getActingParticipant(),
  ): boolean {
    if (!participant) return false;
    const id = userId ?? this.getCurrentUserId();
    const { controllers } = participant;
    return id === participant.id || !controllers?.length || controllers.includes(id);
  }

  getCurrentTurnParticipant(
    participants: readonly SimulationParticipant[] = this.getParticipants(),
  ) {
    return whoseTurn(participants);
  }

  getCurrentTurnParticipantId(): string | undefined {
    return this.getCurrentTurnParticipant()?.id;
  }

  isCurrentTurnParticipant(id: string | Nil = this.auth.getUserId()): boolean {
    return !!id && id === this.getCurrentTurnParticipantId();
  }

  /** The turn to show, which is never ahead of the player whose turn it is. */
  getCurrentTurnNum(id: string | Nil = this.actingId.value): number {
    const shown = [this.getParticipantById(id), this.getCurrentTurnParticipant()];
    return Math.min(...shown.map(turnsSinceReset));
  }

  getNextParticipant(): SimulationParticipant | undefined {
    return this.after(this.actingId.value);
  }

  getPrevParticipant(): SimulationParticipant | undefined {
    return this.getParticipants().at(Math.max(0, this.seatOf(this.actingId.value)) - 1);
  }

  getNextTurnParticipant(): SimulationParticipant | undefined {
    return this.after(this.getCurrentTurnParticipantId());
  }

  isMultiUser(): boolean {
    return hasSeveral(this.getParticipants().flatMap(({ controllers }) => controllers ?? []));
  }

  isMultiParticipant(simulationId?: string | Nil): boolean {
    return hasSeveral(this.getParticipants(simulationId).map(({ id }) => id));
  }

  /** Whether the board changed while another was shown. It reads a signal, so templates follow. */
  isAttentionRequired(id: string): boolean {
    return this.attention().has(id);
  }

  markAttentionRequired(id: string): void {
    this.attention.update((ids) => (ids.has(id) ? ids : new Set(ids).add(id)));
  }

  clearAttentionRequired(id: string): void {
    this.attention.update((ids) => new Set([...ids].filter((marked) => marked !== id)));
  }

  isSpectating(): boolean {
    return this.spectating.value;
  }

  setSpectating(spectating: boolean): void {
    this.spectating.next(spectating);
  }

  /** Opens a stored table on the user's own board, or else on the first. */
  initParticipants(
    simulation: Pick<Simulation, 'id'> | Nil,
    options: { defaultDeck?: DeckLike | Nil } = {},
  ): void {
    if (!simulation || !this.simulations.query.hasEntity(simulation.id)) {
      throw new Error('Simulation to init must exist in local data Store');
    }
    this.leavingBoard.next();
    const all = this.getParticipants(simulation.id);
    const shown = all.find((one) => this.isMe(one)) ?? all[0];
    if (!shown) return;
    this.simId.next(simulation.id);
    this.actingId.next(shown.id);
    const deck = shown.deck ?? options.defaultDeck;
    if (deck) this.load(shown, deck, true);
  }

  /** Shows another board. With `reset`, loads the one that is shown again. */
  viewParticipant(id: string | Nil, { reset }: { reset?: boolean } = {}): void {
    const before = this.getParticipantById(id);
    if (!before || !this.actingId.value || (this.isActingParticipant(before) && !reset)) return;
    this.setActingParticipantId(before.id);
    // Leaving the board may have stored a last move, which must not take a reset back.
    const participant = (stateOf(before) && this.getActingParticipant()) ?? before;
    this.clearAttentionRequired(participant.id);
    const isOurs = this.isController(null, participant);
    if (participant.deck) this.load(participant, participant.deck, isOurs);
    this.interaction.setPlayable(isOurs);
    this.simulator.setView(
      isOurs && this.simulator.isResolvingMulligans() ? 'hand' : 'battlefield',
    );
  }

  /** Inserts a participant that the table lacks, by default at the end. */
  addParticipant(simulationId: string, participant: SimulationParticipant, index?: number): void {
    const participants = [...this.getParticipants(simulationId)];
    if (participants.some(({ id }) => id === participant.id)) return;
    participants.splice(index ?? participants.length, 0, participant);
    this.simulations.updateSimulation(simulationId, { participants });
  }

  /** Removes by id alone: the server's index may no longer fit the stored list. */
  removeParticipant(
    simulationId: string,
    { id }: Pick<SimulationParticipant, 'id'>,
  ): SimulationParticipant | undefined {
    const all = this.getParticipants(simulationId);
    const removed = all.find((one) => one.id === id);
    const participants = all.filter((one) => one !== removed);
    if (removed) this.simulations.updateSimulation(simulationId, { participants });
    return removed;
  }

  /** Whether the card is the participant's to play: its own, or its copy of a borrowed one. */
  isCardController(
    card: SimulatorCard | Nil,
    participant: Participant = this.getActingParticipant(),
  ): boolean {
    if (!card || !this.isController(null, participant)) return false;
    return isCardControlled(card) ? card.ownerId !== participant?.id : !isCardControllable(card);
  }

  /** Whether the card is lent by another, so that the participant may take it up. */
  isCardRecipient(
    card: SimulatorCard | Nil,
    participant: Participant = this.getActingParticipant(),
  ): boolean {
    return this.isCardControlPassing(card, participant) && card?.ownerId !== participant?.id;
  }

  /** Whether the card is lent by the participant, who may take it back. */
  isCardSender(
    card: SimulatorCard | Nil,
    participant: Participant = this.getActingParticipant(),
  ): boolean {
    return this.isCardControlPassing(card, participant) && card?.ownerId === participant?.id;
  }

  isCardControlPassing(
    card: SimulatorCard | Nil,
    participant: Participant = this.getActingParticipant(),
  ): boolean {
    return this.isController(null, participant) && isCardControllable(card);
  }

  /** Takes up a card that was lent to the acting participant, or takes back one that it lent. */
  async passCardControl(
    card: SimulatorCard | Nil,
    zone: SimulatorZone | Nil,
    options: Pick<MoveOptions, 'role' | 'target'> = {},
  ): Promise<void> {
    if (!this.isController() || !card?.ownerId || card.ownerId === card.controllerId) return;
    if (card.controllerId === this.actingId.value) await this.takeUp(card, options);
    else if (card.ownerId === this.actingId.value)
      this.simulator.resetController(card, zone, options);
  }

  private async takeUp(card: SimulatorCard, { role }: MoveOptions): Promise<void> {
    const deal = this.simulator.current.id;
    const id = this.printingOf(card);
    const record = await firstValueFrom(
      id
        ? this.populater.get(id, { property: 'id' })
        : this.populater.get(card.oracle_id, { property: 'oracle_id' }),
    );
    if (!record) throw new Error(`Could not load ${card.name}.`);
    const owner = stateOf(this.getParticipantById(card.ownerId));
    if (this.simulator.current.id !== deal || !isOffered(card, owner, this.simulator.current))
      return;
    const { faceDown, note, stats, counters } = card;
    this.simulator.addTokens(record, {
      group: 'control',
      existsIn: ['battlefield'],
      role: isRole(role) ? role : undefined,
      silent: true,
      ownerId: card.ownerId,
      ownerSimulatorId: card.simulatorId,
      ownerStateId: card.ownerStateId,
      marks: faceDown ? { faceDown, note, stats, counters, known: [deal] } : {},
    });
  }

  /** The user's own card, if the card on another player's board is a copy of it. */
  findLent(copy: SimulatorCard): SimulatorCard | undefined {
    const owner = this.getParticipantById(copy.ownerId);
    const isAway = !this.isController() && this.isController(null, owner);
    return isAway ? findOriginal(copy, owner) : undefined;
  }

  /**
   * Gives back borrowed cards that are no longer lent: on the board on screen, and on the others of
   * a table that is played on this device alone. A shared table's link sees to the rest.
   */
  returnCopies(): void {
    const { simulator } = this;
    const all = this.getParticipants();
    for (const one of all) {
      const isReturned = returnedBy(one.id, all);
      const state = stateOf(one);
      // A player who is gone for good gives nothing back, so that board too is cleared on screen.
      if (this.isActingParticipant(one)) simulator.returnCopies(isReturned);
      else if (!this.isMultiUser() && state?.battlefield.some(isReturned)) {
        const left = simulator.applyTo(state, () => simulator.returnCopies(isReturned));
        this.simulations.updateSimulationParticipant(this.simId.value, { id: one.id, state: left });
      }
    }
  }

  private printingOf(card: SimulatorCard): string | undefined {
    const owner = this.getParticipantById(card.ownerId);
    try {
      return this.simulator.populateCard(owner?.deck, card, {
        population: stateOf(owner)?.opts.tokens,
      }).id;
    } catch {
      return undefined;
    }
  }

  private load(participant: SimulationParticipant, deck: DeckLike, notify: boolean): void {
    const state = stateOf(participant);
    if (state) {
      this.simulator.setDeck(deck);
      this.simulator.setState(state, { notify: false });
    } else {
      this.simulator.init(deck, { notify });
    }
    this.returnCopies();
    this.simulator.start();
  }

  private seatOf(id: string | Nil): number {
    return this.getParticipants().findIndex((one) => one.id === id);
  }

  private after(id: string | Nil): SimulationParticipant | undefined {
    const all = this.getParticipants();
    return all[this.seatOf(id) + 1] ?? all[0];
  }
}
