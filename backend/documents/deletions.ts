import type { Database } from '../database';

/**
 * Which records their owners have deleted. Without it, a record that an older backup of the
 * database lacks would pass for deleted too, and the devices would drop their copies.
 */
export class Deletions {
  constructor(private readonly database: Database) {
    database.exec(`CREATE TABLE IF NOT EXISTS deletions (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      id TEXT NOT NULL,
      PRIMARY KEY (user_id, id)
    ) WITHOUT ROWID`);
  }

  note(userId: string, id: string): void {
    this.database.run('INSERT OR IGNORE INTO deletions VALUES (?, ?)', userId, id);
  }

  /** For a record that has been saved again. */
  forget(userId: string, id: string): void {
    this.database.run('DELETE FROM deletions WHERE user_id = ? AND id = ?', userId, id);
  }

  has(userId: string, id: string): boolean {
    const sql = 'SELECT id FROM deletions WHERE user_id = ? AND id = ?';
    return !!this.database.get(sql, userId, id);
  }
}
