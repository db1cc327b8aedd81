/** How a deck has done in Arena. */
export interface DeckWinRecord {
  wins: number;
  losses: number;
  draws: number;
}
