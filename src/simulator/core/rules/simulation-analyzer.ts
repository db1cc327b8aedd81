/*
 * Gathers the rules for checksums, decks, seats and card control into one injectable object, so
 * that a caller needs no import of the separate rule modules. Most fields hold an imported
 * function as it is, and a change to such a rule belongs in its own module. The class keeps no
 * table: callers pass the deck, card or simulation in. Only `isHost` adds something of its own,
 * the id of the current user.
 */
import { inject, Service } from '@angular/core';
import { AuthService } from '#core';
import { type DeckLike, isDeckValidForSimulation } from '#decks/core';
import type { Nil } from '#util';
import {
  REDUCED_CARD_PROPERTIES,
  REQUIRED_CARD_PROPERTIES,
  type Simulation,
  SIMULATION_MAX_PARTICIPANTS,
} from '../records';
import { findControlledInstance, isControlled } from './card-control';
import { calculateChecksum, ensureChecksumExists } from './checksum';
import * as reducing from './reduce-deck';
import * as seats from './seats';

/** Hands on the rule functions of the table, and asks `isHost` for the signed-in user. */
@Service()
export class SimulationAnalyzer {
  private readonly auth = inject(AuthService);

  readonly calculateChecksum = calculateChecksum;
  readonly ensureChecksumExists = ensureChecksumExists;
  readonly getReducedDeck = reducing.getReducedDeck;
  readonly getReducedCard = reducing.getReducedCard;
  readonly getSimulatorCard = reducing.getSimulatorCard;
  /**
   * Spreads the constant into a new array on each call, so a caller that sorts or extends the list
   * leaves the shared one alone.
   */
  readonly getRequiredPropertyList = () => [...REQUIRED_CARD_PROPERTIES];
  readonly getReducedPropertyList = () => [...REDUCED_CARD_PROPERTIES];
  readonly compressSearchableText = reducing.compressSearchableText;
  readonly getJoinedCardNames = reducing.getJoinedCardNames;
  readonly assertDeckValid: (deck: DeckLike | Nil) => void = reducing.assertDeckValid;
  readonly isDeckValidForSimulation = isDeckValidForSimulation;
  readonly getMaxParticipants = () => SIMULATION_MAX_PARTICIPANTS;
  readonly canAddParticipant = seats.canAddParticipant;
  readonly canAddLocalParticipant = seats.canAddLocalParticipant;
  readonly canAddRemoteParticipant = seats.canAddRemoteParticipant;
  readonly canRemoveLocalParticipant = seats.canRemoveLocalParticipant;
  readonly isFull = seats.isFull;
  readonly isHosted = seats.isHosted;
  readonly isParticipant = seats.isParticipant;
  readonly findControlledInstance = findControlledInstance;
  readonly isControlled = isControlled;

  /**
   * A `userId` that is null or left out gives way to the user signed in at the time of the call,
   * so the answer can change with the sign-in.
   */
  isHost(simulation: Simulation | Nil, options: { userId?: string | Nil } = {}): boolean {
    return seats.isHostedBy(options.userId ?? this.auth.getUserId(), simulation);
  }
}
