import type { Database } from '../database';

export type ArenaKind =
  | 'collection'
  | 'deck'
  | 'inventory'
  | 'delta'
  | 'wildcards'
  | 'code'
  | 'rank'
  | 'event'
  | 'pick'
  | 'match'
  | 'game';

export interface ArenaOwner {
  userId: string;
  arenaUserId: string;
}

export interface ArenaRow<T> {
  arenaUserId: string;
  /** For picks, matches and games. */
  eventId: string;
  record: T;
}

/**
 * What users have in Arena. Nothing proves that an account there is theirs, so
 * each user's data about it is kept apart, and naming somebody else's account finds nothing.
 */
export class ArenaData {
  constructor(private readonly database: Database) {
    database.exec(`CREATE TABLE IF NOT EXISTS arena_accounts (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      arena_user_id TEXT NOT NULL,
      PRIMARY KEY (user_id, arena_user_id)
    );
    CREATE TABLE IF NOT EXISTS arena_records (
      user_id TEXT NOT NULL,
      arena_user_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      key TEXT NOT NULL,
      event_id TEXT NOT NULL,
      record TEXT NOT NULL,
      PRIMARY KEY (user_id, kind, arena_user_id, key),
      FOREIGN KEY (user_id, arena_user_id) REFERENCES arena_accounts ON DELETE CASCADE
    );
    CREATE TABLE IF NOT EXISTS arena_seasons (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      id TEXT NOT NULL,
      record TEXT NOT NULL,
      PRIMARY KEY (user_id, id)
    )`);
  }

  /** The primary account comes first. */
  accounts(userId: string): { arenaUserId: string }[] {
    return this.database.all(
      'SELECT arena_user_id AS arenaUserId FROM arena_accounts WHERE user_id = ? ORDER BY rowid',
      userId,
    );
  }

  associate({ userId, arenaUserId }: ArenaOwner): void {
    this.database.run('INSERT OR IGNORE INTO arena_accounts VALUES (?, ?)', userId, arenaUserId);
  }

  /** Stores records under their keys, in place of earlier ones. Associates the account if need be. */
  save(owner: ArenaOwner, kind: ArenaKind, records: [string, unknown][], eventId = ''): void {
    this.database.transaction(() => {
      this.associate(owner);
      for (const [key, record] of records) {
        this.database.run(
          `INSERT INTO arena_records VALUES (?, ?, ?, ?, ?, ?)
           ON CONFLICT DO UPDATE SET event_id = excluded.event_id, record = excluded.record`,
          ...[owner.userId, owner.arenaUserId, kind, key, eventId, JSON.stringify(record)],
        );
      }
    });
  }

  /** Stores a whole list, and drops what it lacks. An empty one is no list yet, and drops nothing. */
  saveAll(owner: ArenaOwner, kind: ArenaKind, records: [string, unknown][]): void {
    this.database.transaction(() => {
      this.save(owner, kind, records);
      if (!records.length) return;
      this.database.run(
        `DELETE FROM arena_records WHERE user_id = ? AND kind = ? AND arena_user_id = ?
         AND key NOT IN (SELECT value FROM json_each(?))`,
        ...[owner.userId, kind, owner.arenaUserId, JSON.stringify(records.map(([key]) => key))],
      );
    });
  }

  get<T>({ userId, arenaUserId }: ArenaOwner, kind: ArenaKind, key = ''): T | undefined {
    const row = this.database.get<{ record: string }>(
      'SELECT record FROM arena_records WHERE user_id = ? AND kind = ? AND arena_user_id = ? AND key = ?',
      ...[userId, kind, arenaUserId, key],
    );
    return row && (JSON.parse(row.record) as T);
  }

  /** In the order of their first saves. Without an `arenaUserId`, those of all the user's accounts. */
  rows<T>(owner: Pick<ArenaOwner, 'userId'> & Partial<ArenaOwner>, kind: ArenaKind): ArenaRow<T>[] {
    return this.database
      .all<ArenaRow<string>>(
        `SELECT arena_user_id AS arenaUserId, event_id AS eventId, record FROM arena_records
         WHERE user_id = ? AND kind = ? AND arena_user_id = coalesce(?, arena_user_id) ORDER BY rowid`,
        ...[owner.userId, kind, owner.arenaUserId ?? null],
      )
      .map((row) => ({ ...row, record: JSON.parse(row.record) as T }));
  }

  list<T>(owner: ArenaOwner, kind: ArenaKind): T[] {
    return this.rows<T>(owner, kind).map(({ record }) => record);
  }

  saveSeason<T extends { id: string }>(userId: string, season: T): T {
    const values = [userId, season.id, JSON.stringify(season)];
    this.database.run('INSERT OR REPLACE INTO arena_seasons VALUES (?, ?, ?)', ...values);
    return season;
  }
}
