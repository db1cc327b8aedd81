/** One way in which a deck breaks the rules of its format or bracket. */
export interface DeckViolation {
  /** Missing for a problem of the whole deck. */
  zone?: string;
  /** The card's name; missing for a problem that is no single card's. */
  card?: string;
  oracle_id?: string;
  message: string;
}
