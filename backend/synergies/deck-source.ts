/** As much of a stored deck as the synergy rules need. */
export interface PlayedDeck {
  format: string;
  /** The cards of its main and command zones. */
  oracleIds: ReadonlySet<string>;
}

export interface DeckSource {
  /** The decks that everyone may read: what follows from them is shown to everyone. */
  publicDecks(): readonly PlayedDeck[];
}
