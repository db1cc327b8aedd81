import type { Database } from '../database';

export interface WinRecord {
  wins: number;
  losses: number;
  draws: number;
}

/**
 * What users have in Arena. Nothing proves that an account there is theirs, so
 * each user's data about it is kept apart, and naming somebody else's account finds nothing.
 */
export class ArenaData {
  constructor(private readonly database: Database) {
    const ofAccount = `user_id TEXT NOT NULL, arena_user_id TEXT NOT NULL, record TEXT NOT NULL`;
    const endsWithAccount = `FOREIGN KEY (user_id, arena_user_id) REFERENCES arena_accounts ON DELETE CASCADE`;
    database.exec(`CREATE TABLE IF NOT EXISTS arena_accounts (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      arena_user_id TEXT NOT NULL,
      PRIMARY KEY (user_id, arena_user_id)
    );
    CREATE TABLE IF NOT EXISTS arena_collections (
      ${ofAccount},
      PRIMARY KEY (user_id, arena_user_id),
      ${endsWithAccount}
    );
    CREATE TABLE IF NOT EXISTS arena_decks (
      ${ofAccount},
      id TEXT NOT NULL,
      wins INTEGER NOT NULL DEFAULT 0,
      losses INTEGER NOT NULL DEFAULT 0,
      draws INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY (user_id, arena_user_id, id),
      ${endsWithAccount}
    )`);
  }

  /** The primary account comes first. */
  accounts(userId: string): { arenaUserId: string }[] {
    return this.database.all(
      'SELECT arena_user_id AS arenaUserId FROM arena_accounts WHERE user_id = ? ORDER BY rowid',
      userId,
    );
  }

  collection(userId: string, arenaUserId: string): unknown {
    return this.records('arena_collections', userId, arenaUserId)[0];
  }

  decks(userId: string, arenaUserId: string): unknown[] {
    return this.records('arena_decks', userId, arenaUserId);
  }

  winRecord(userId: string, deckId: string): WinRecord | undefined {
    return this.database.get(
      'SELECT wins, losses, draws FROM arena_decks WHERE user_id = ? AND id = ?',
      userId,
      deckId,
    );
  }

  private records(table: 'arena_collections' | 'arena_decks', userId: string, arenaUserId: string) {
    return this.database
      .all<{ record: string }>(
        `SELECT record FROM ${table} WHERE user_id = ? AND arena_user_id = ? ORDER BY rowid`,
        userId,
        arenaUserId,
      )
      .map(({ record }): unknown => JSON.parse(record));
  }
}
