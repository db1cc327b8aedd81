import { inject, Injectable, signal } from '@angular/core';
import { filter, firstValueFrom, type Subscription } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, AuthService, errorResponseOf, TabSharing } from '#core';
import { DecksService } from '#decks/core';
import {
  LIVE_DEBUG,
  type ReducedDeck,
  type Simulation,
  SimulationAnalyzer,
  SimulationParticipantsService,
  SimulationQuery,
  SimulationService,
  SimulatorInteractionService,
  SimulatorService,
  stateOf,
} from '#simulator/core';
import { debugLog, Timer, Uuids } from '#util';
import { JOIN_REFUSED } from '../../simulation-navigation';
import { SimulatorTips } from '../menus/simulator-tips';
import { GameReset } from './game-reset';
import { TableLink } from './table-link';

const log = debugLog(LIVE_DEBUG, 'DECKSIM:');

/** The route's parameters: a deck's `id`, or as `code` a saved table's id or an invite code. */
export interface TableAddress {
  id?: string;
  code?: string;
}

/** Why a table stays empty, in words for the player. */
export class TableError extends Error {}

/** Loads a game into the engine and keeps it saved. Every step stops once its claim has ended. */
@Injectable()
export class TableOpener {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly analyzer = inject(SimulationAnalyzer);
  private readonly provider = inject(SimulationService);
  private readonly query = inject(SimulationQuery);
  private readonly decks = inject(DecksService);
  private readonly auth = inject(AuthService);
  private readonly access = inject(AccessService);
  private readonly link = inject(TableLink);
  private readonly resets = inject(GameReset);
  private readonly tips = inject(SimulatorTips);
  private readonly tabs = inject(TabSharing);

  /** The deck that the table was opened for, if it was. */
  readonly deck = signal<ReducedDeck | undefined>(undefined);

  /** Resolves when the game can be played, and fails with a `TableError` if there is none. */
  async open({ id, code }: TableAddress, claim: Subscription): Promise<void> {
    this.deck.set(undefined);
    await this.auth.ready();
    if (claim.closed) return;
    if (id && Uuids.isUUID(id)) return this.openDeck(id, claim);
    if (code && Uuids.isUUID(code)) return this.openSaved(code, claim);
    if (code) return this.openShared(code, claim);
    throw new TableError('This link names neither a deck nor a simulation.');
  }

  private async openDeck(id: string, claim: Subscription): Promise<void> {
    const stored = this.query.getEntity(id);
    if (stored?.participants[0]?.deck) {
      this.deck.set(stored.participants[0].deck);
      this.resume(stored, claim, () => this.tips.showHints({ isWithheld: () => claim.closed }));
      return;
    }
    const deck = await this.loadDeck(id).catch(() => {
      throw new TableError('The deck could not be loaded. Check your connection, then try again.');
    });
    if (claim.closed) return;
    if (!deck) throw new TableError('This deck does not exist, or it is private.');
    this.deck.set(deck);
    this.simulator.init(deck);
    this.simulator.start();
    const state = this.simulator.current;
    const simulation = this.provider.create({ id, source: 'deck', sourceId: id, deck, state });
    this.provider.saveSimulationLocal(simulation);
    this.participants.initParticipants(simulation);
    this.keepSaved(id, claim);
  }

  private openSaved(id: string, claim: Subscription): void | Promise<void> {
    const stored = this.query.getEntity(id);
    if (!stored?.participants[0]?.deck) {
      throw new TableError(`Could not load simulation with ID: ${id}`);
    }
    // Played without its link, a hosted table would drift away from the server's.
    return stored.code ? this.openShared(stored.code, claim) : this.resume(stored, claim);
  }

  private async openShared(code: string, claim: Subscription): Promise<void> {
    if (!this.auth.getUserId()) throw new TableError('Sign in to open a shared simulation.');
    log('Loading sim by code', code);
    const simulation = await firstValueFrom(this.provider.loadSimulationByCode(code)).catch(() => {
      throw new TableError(
        'The simulation could not be loaded. Check your connection, then try again.',
      );
    });
    if (claim.closed) return;
    log('Sim by code', simulation?.id);
    if (!simulation) {
      const mayJoin = this.access.can(ACCESS_ACTIONS.decks.SIMULATE.JOIN);
      throw new TableError(mayJoin ? `No simulation has the invite code ${code}.` : JOIN_REFUSED);
    }
    log('JOIN Realtime', simulation.id);
    this.link.connect(simulation, claim);
    this.participants.initParticipants(simulation);
    this.interaction.setPlayable(this.participants.isController());
  }

  /** The stored deck is played and saved at once: its newer version may be slow to come, or gone. */
  private resume(simulation: Simulation, claim: Subscription, afterCheck?: () => unknown): void {
    this.participants.initParticipants(simulation);
    this.keepSaved(simulation.id, claim);
    const part = this.participants.getActingParticipant();
    const check = async () => {
      const current = await this.loadDeck(part?.deck?.id).catch(() => undefined);
      if (part && current && !claim.closed) {
        await this.resets.isDeckUpdatedCheck(part, current, () => !claim.closed);
      }
      if (!claim.closed) await afterCheck?.();
    };
    check().catch((error: unknown) => Timer.raise(error));
  }

  private async loadDeck(id: string | undefined): Promise<ReducedDeck | undefined> {
    const stored$ = this.decks.loadDeck(id, { errorOnFail: true });
    const deck = await firstValueFrom(stored$, { defaultValue: undefined }).catch(
      (error: unknown) => {
        // Any other error says that there is no such deck.
        if (errorResponseOf(error)) throw error;
      },
    );
    if (!deck) return undefined;
    const populated = await firstValueFrom(this.decks.populateDeck$(deck));
    return this.analyzer.ensureChecksumExists(this.analyzer.getReducedDeck(populated));
  }

  private keepSaved(simulationId: string, claim: Subscription): void {
    log('Initialize local state saving', simulationId);
    // Signing out empties the store, and a write must not bring the record back.
    const states$ = this.simulator.state$.pipe(filter(() => this.query.hasEntity(simulationId)));
    const saving = states$.subscribe((state) => {
      const acting = this.participants.getActingParticipant();
      const deck = this.simulator.getDeck();
      if (!acting || !deck) return;
      const isNewDeck = deck.checksum !== acting.deck?.checksum;
      // A game that was only shown again would pass for a later one in other tabs.
      if (!isNewDeck && state.checksum === acting.state?.checksum) return;
      const changes = { id: acting.id, state, ...(isNewDeck && { deck }) };
      this.provider.updateSimulationParticipant(simulationId, changes);
    });
    claim.add(saving);
    const storeName = this.query.store.name;
    claim.add(
      this.tabs.replaced$
        .pipe(filter(({ store, ids }) => store === storeName && ids.includes(simulationId)))
        .subscribe(() => this.showStored()),
    );
  }

  /** Another tab has gone on with the game. */
  private showStored(): void {
    const acting = this.participants.getActingParticipant();
    if (stateOf(acting)) this.participants.viewParticipant(acting?.id, { reset: true });
  }
}
