import type { Deck } from '#decks/core/pure';
import type { ResultFinisher, TournamentResult } from '#metagame/core/pure';
import type { Stored } from '../documents/owned-documents';

/** One deck that finished an event. */
export interface Finish extends Pick<ResultFinisher, 'name' | 'place' | 'wins' | 'losses'> {
  archetype: { id: string; name: string };
  deck: Stored<Deck>;
}

/** An event of one format with its decks. Every figure of the metagame is counted from these. */
export interface PlayedEvent extends Pick<TournamentResult, 'id' | 'size' | 'players' | 'sample'> {
  name: string;
  date: string;
  /** As `formatKey` writes it. */
  format: string;
  finishes: Finish[];
}
