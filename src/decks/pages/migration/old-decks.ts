import type { Nil } from '#util';

/** Where the first version of the application kept the user's decks. */
export const OLD_DECKS_KEY = 'user.storage.decks';
export const OLD_DECKS_BACKUP_KEY = `${OLD_DECKS_KEY}_migrated`;

export interface OldDeck {
  id?: string;
  /** "SAVED" for a deck that the back end has already. */
  state?: string;
  /** The id of the deck that was made from this one. */
  _migrationId?: string;
  /** "complete" once that deck is on the disk. */
  _migrationStatus?: string;
  [field: string]: unknown;
}

export interface OldDecksRecord {
  active?: OldDeck[];
  [field: string]: unknown;
}

/** The old decks that exist nowhere else yet. */
export function unmigratedDecksOf(record: OldDecksRecord | Nil): OldDeck[] {
  return (Array.isArray(record?.active) ? record.active : [])
    .filter((deck) => deck && (!deck.id || deck.state !== 'SAVED'))
    .filter((deck) => !deck._migrationId || deck._migrationStatus !== 'complete');
}
