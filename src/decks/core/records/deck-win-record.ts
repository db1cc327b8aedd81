/** How a deck has done in the game's digital edition. */
export interface DeckWinRecord {
  wins: number;
  losses: number;
  draws: number;
}
