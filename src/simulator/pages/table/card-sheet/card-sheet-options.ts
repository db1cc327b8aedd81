import type { CardPart, PlaneswalkerAbility } from '#cards/core';
import type { PopulatedSimulatorCard } from '#simulator/core';

export interface CardSheetOptions {
  /** Offers only what somebody may do who can't act on the card. */
  readonly?: boolean;
  createTokensFn?: (tokens: readonly CardPart[]) => Promise<unknown>;
  createMeldResultFn?: (
    melding: readonly PopulatedSimulatorCard[],
    result: CardPart,
  ) => Promise<unknown>;
  /** For the loyalty sheet. Defaults to all loyalty abilities of the face that is up. */
  abilities?: readonly PlaneswalkerAbility[];
}
