import { DECKS_AREA } from '../client';
import { CardMaxQuantityPipe } from './card-max-quantity-pipe';
import { DecknamePipe } from './deckname-pipe';
import { HypergeometricPipe } from './hypergeometric-pipe';
import { PrecacheDeckPipe } from './precache-deck-pipe';
import { ZonenamePipe } from './zonename-pipe';

export const DecksModule = {
  /** The declarations for a component's `imports`. */
  imports: [CardMaxQuantityPipe, DecknamePipe, HypergeometricPipe, PrecacheDeckPipe, ZonenamePipe],
  /** Needed only to point the decks at another URL than the main back end. */
  forRoot: DECKS_AREA.forRoot,
} as const;
