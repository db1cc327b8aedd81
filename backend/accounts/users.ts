/*
 * Stores the accounts in one table and turns its rows into the `User` records that replies carry.
 * Writers change single columns, while `get`, `byEmail` and `all` read whole rows through
 * `toUser`, which parses the JSON columns and works out the role. Addresses are normalised on the
 * way in and at each lookup, so letter case never makes a second account. Deletion first runs the
 * registered listeners, inside the same transaction.
 */
import { randomUUID } from 'node:crypto';
import type { Database } from '../database';
import { HttpError } from '../http/http-error';
import { addChatLinkColumn, type ChatLink, withChatLink } from './chat-link';

export type Profile = Partial<Record<'name' | 'phone' | 'photo' | 'dcinumber', string>>;

/** The application owns the form of this record; the back end only keeps it. */
export type Preferences = Record<string, unknown>;

/** An account as replies carry it. It has no place for the password's hash. */
export interface User {
  id: string;
  /**
   * Not stored: worked out at each read from the address lists and `verified`.
   */
  role: 'admin' | 'beta' | 'user';
  tags: string[];
  /**
   * An ISO 8601 time in UTC, whose first ten characters are the day.
   */
  created: string;
  logins: number;
  local: { email: string; verified: boolean; linked: true };
  profile: Profile;
  social: { discord: ChatLink | null };
  preferences?: Preferences;
}

/** As much of an account as a notice needs. */
export interface Contact {
  id: string;
  email: string;
  preferences?: Preferences;
}

/**
 * A row as SQLite holds it: `verified` is 0 or 1, and `tags`, `profile`, `preferences` and
 * `chat_link` are JSON text.
 */
interface UserRow {
  id: string;
  email: string;
  verified: number;
  created: string;
  logins: number;
  tags: string;
  profile: string;
  preferences: string | null;
  chat_link: string | null;
}

/**
 * Stored and searched addresses must both pass through here, or the UNIQUE column would let two
 * spellings of one address in.
 */
const normalise = (email: string) => email.trim().toLowerCase();

/** The accounts. A table of other user data should reference `users` with ON DELETE CASCADE. */
export class Users {
  private readonly deletionListeners: ((id: string) => void)[] = [];

  /**
   * `roleOf` compares both lists exactly with stored addresses, so their entries must be trimmed
   * and in lower case.
   */
  constructor(
    private readonly database: Database,
    private readonly adminEmails: string[],
    private readonly betaEmails: string[] = [],
  ) {
    database.exec(`CREATE TABLE IF NOT EXISTS users (
      id TEXT PRIMARY KEY,
      email TEXT NOT NULL UNIQUE,
      password_hash TEXT NOT NULL,
      created TEXT NOT NULL,
      verified INTEGER NOT NULL DEFAULT 0,
      logins INTEGER NOT NULL DEFAULT 0,
      tags TEXT NOT NULL DEFAULT '[]',
      profile TEXT NOT NULL DEFAULT '{}',
      preferences TEXT
    )`);
    // Has to follow the creation of the table that it extends.
    addChatLinkColumn(database);
  }

  /** Refuses with 404 when there is no such account. */
  get(id: string): User {
    const user = this.find(id);
    if (!user) throw new HttpError(404, 'There is no such account.');
    return user;
  }

  /**
   * False for an unknown id, where `get` would throw. `Sessions` relies on that when an
   * administrator's account is gone.
   */
  isAdmin(id: string): boolean {
    return this.find(id)?.role === 'admin';
  }

  byEmail(email: string): User | undefined {
    const row = this.database.get<UserRow>('SELECT * FROM users WHERE email = ?', normalise(email));
    return row && this.toUser(row);
  }

  all(): User[] {
    return this.database
      .all<UserRow>('SELECT * FROM users ORDER BY email')
      .map((row) => this.toUser(row));
  }

  /** In any letter case. Refuses with 404 when there is no such account. */
  byIdOrEmail(name: string): User {
    // Ids come from `randomUUID` in lower case, so normalising also finds an id typed in capitals.
    return this.byEmail(name) ?? this.get(normalise(name));
  }

  /** All accounts, or those listed by id or e-mail address in any letter case, each once. */
  contacts(listed?: string[]): Contact[] {
    type Row = Pick<UserRow, 'id' | 'email' | 'preferences'>;
    const select = 'SELECT id, email, preferences FROM users';
    // No list means everyone, but an empty list means nobody. The query tests each account once,
    // so one listed by both id and address gives one row.
    const rows = listed
      ? this.database.all<Row>(
          `WITH listed AS (SELECT value FROM json_each(?))
           ${select} WHERE id IN listed OR email IN listed`,
          JSON.stringify(listed.map(normalise)),
        )
      : this.database.all<Row>(select);
    return rows.map(({ id, email, preferences }) => ({
      id,
      email,
      preferences: preferences ? (JSON.parse(preferences) as Preferences) : undefined,
    }));
  }

  count(): number {
    return this.database.get<{ count: number }>('SELECT count(*) AS count FROM users')?.count ?? 0;
  }

  /** How many of the accounts were made on each day, oldest first. */
  createdPerDay(): { day: string; count: number }[] {
    // A day on which no account was made has no entry.
    return this.database.all(
      'SELECT substr(created, 1, 10) AS day, count(*) AS count FROM users GROUP BY day ORDER BY day',
    );
  }

  passwordHashOf(id: string): string | undefined {
    return this.database.get<{ hash: string }>(
      'SELECT password_hash AS hash FROM users WHERE id = ?',
      id,
    )?.hash;
  }

  create(email: string, passwordHash: string): User {
    this.refuseTaken(email);
    const id = randomUUID();
    this.database.run(
      'INSERT INTO users (id, email, password_hash, created) VALUES (?, ?, ?, ?)',
      id,
      normalise(email),
      passwordHash,
      new Date().toISOString(),
    );
    return this.get(id);
  }

  /** Whether the address changed. A new one is unverified. */
  setEmail(id: string, email: string): boolean {
    // The same address in other letter case is no change, and so stays verified.
    if (this.byEmail(email)?.id === id) return false;
    this.refuseTaken(email);
    this.database.run(
      'UPDATE users SET email = ?, verified = 0 WHERE id = ?',
      normalise(email),
      id,
    );
    return true;
  }

  setPasswordHash(id: string, hash: string): void {
    this.database.run('UPDATE users SET password_hash = ? WHERE id = ?', hash, id);
  }

  setProfile(id: string, profile: Profile): void {
    this.database.run('UPDATE users SET profile = ? WHERE id = ?', JSON.stringify(profile), id);
  }

  setPreferences(id: string, preferences: Preferences): void {
    // The chat link has its own column, so it goes in as null here, and `toUser` combines the two
    // on reading.
    this.database.run(
      'UPDATE users SET preferences = ? WHERE id = ?',
      JSON.stringify(withChatLink(preferences, null)),
      id,
    );
  }

  /**
   * Null removes the link.
   */
  setChatLink(id: string, link: ChatLink | null): void {
    this.database.run(
      'UPDATE users SET chat_link = ? WHERE id = ?',
      link && JSON.stringify(link),
      id,
    );
  }

  setTags(id: string, tags: string[]): void {
    this.database.run('UPDATE users SET tags = ? WHERE id = ?', JSON.stringify(tags), id);
  }

  /** Whether confirming the account's address would give it a role. */
  hasListedEmail(id: string): boolean {
    // Asks `roleOf` directly, because `role` is still `user` while the address is unverified.
    return this.roleOf(this.get(id).local.email) !== 'user';
  }

  markVerified(id: string): void {
    this.database.run('UPDATE users SET verified = 1 WHERE id = ?', id);
  }

  countLogin(id: string): void {
    this.database.run('UPDATE users SET logins = logins + 1 WHERE id = ?', id);
  }

  /** For those who have more to do than the cascade does. The account's data is still there. */
  beforeDelete(listener: (id: string) => void): void {
    this.deletionListeners.push(listener);
  }

  delete(id: string): void {
    this.database.transaction(() => {
      // Listeners run before the row goes, while the cascade has not yet removed what they may
      // need to read. One that throws stops the deletion.
      for (const listener of this.deletionListeners) listener(id);
      this.database.run('DELETE FROM users WHERE id = ?', id);
    });
  }

  private find(id: string): User | undefined {
    const row = this.database.get<UserRow>('SELECT * FROM users WHERE id = ?', id);
    return row && this.toUser(row);
  }

  /**
   * An address on both lists is an administrator's.
   */
  private roleOf(email: string): User['role'] {
    if (this.adminEmails.includes(email)) return 'admin';
    return this.betaEmails.includes(email) ? 'beta' : 'user';
  }

  private refuseTaken(email: string): void {
    if (this.byEmail(email))
      throw new HttpError(409, 'An account with this address exists already.');
  }

  /**
   * An unverified address earns no role: a listed administrator reads as `user` until
   * `markVerified` has run. Preferences stay undefined when neither they nor a chat link are
   * stored; a link alone is put into an empty record.
   */
  private toUser({
    id,
    email,
    verified,
    created,
    logins,
    tags,
    profile,
    preferences,
    chat_link,
  }: UserRow): User {
    const discord = chat_link ? (JSON.parse(chat_link) as ChatLink) : null;
    const stored = JSON.parse(preferences ?? '{}') as Preferences;
    return {
      id,
      role: verified ? this.roleOf(email) : 'user',
      tags: JSON.parse(tags) as string[],
      created,
      logins,
      local: { email, verified: !!verified, linked: true },
      profile: JSON.parse(profile) as Profile,
      social: { discord },
      preferences: preferences || discord ? withChatLink(stored, discord) : undefined,
    };
  }
}
