import { randomInt, randomUUID } from 'node:crypto';
import type { Tournament } from '#tournaments/core/pure';
import type { Database } from '../database';
import { Deletions } from '../documents/deletions';
import { nextVersion } from '../documents/next-version';
import { HttpError } from '../http/http-error';

interface Row {
  /** Null for a tournament that comes with the back end. */
  hostId: string | null;
  /** Whether it has been saved since it was created. */
  saved: number;
  record: string;
}

/** A copy as a device sends it. */
export interface EventDraft extends Tournament {
  /** The `updated` of the stored copy that this one was made of. */
  base?: string;
}

/** The hosted tournaments. A deleted one is kept, hidden, so that an undo can bring it back. */
export class Events {
  private readonly deletions: Deletions;

  constructor(private readonly database: Database) {
    this.deletions = new Deletions(database);
    database.exec(`CREATE TABLE IF NOT EXISTS events (
      id TEXT PRIMARY KEY,
      user_id TEXT REFERENCES users ON DELETE CASCADE,
      saved INTEGER NOT NULL,
      deleted INTEGER NOT NULL,
      record TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS events_by_user ON events (user_id)`);
    // Those that were deleted before deletions were noted.
    database.exec(`INSERT OR IGNORE INTO deletions
      SELECT user_id, id FROM events WHERE deleted AND user_id IS NOT NULL`);
  }

  /** Only the host gets the players' e-mail addresses and phone numbers. */
  read(id: string, readerId: string | undefined): Tournament | undefined {
    const row = this.find(id);
    const event = row && (JSON.parse(row.record) as Tournament);
    if (!event || event.deleted === true) return undefined;
    if (row.hostId === readerId) return event;
    const participants = event.participants.map(
      ({ email: _email, phone: _phone, ...rest }) => rest,
    );
    return { ...event, participants };
  }

  /** In the order of their first saves, so that a save between two pages moves nothing. */
  idsOf(hostId: string): string[] {
    const sql = 'SELECT id FROM events WHERE user_id = ? AND NOT deleted ORDER BY rowid';
    return this.database.all<{ id: string }>(sql, hostId).map(({ id }) => id);
  }

  /** A host who missed the answer tries again under the same id, and replaces the first try. */
  create(hostId: string, draft: Tournament): Tournament {
    const taken = this.find(draft.id);
    const id = taken && (taken.hostId !== hostId || taken.saved) ? randomUUID() : draft.id;
    return this.write({ ...draft, id, ...newBookkeeping(hostId) }, hostId);
  }

  /**
   * Refuses with 409 a draft that is based on fewer `saves` than are stored, or on another copy than
   * the stored one: it would undo another device's rounds. The count alone doesn't tell after an older
   * backup was restored. A deleted tournament has none to lose, so any copy may bring it back.
   */
  save(hostId: string, { base, ...draft }: EventDraft): Tournament {
    const row = this.find(draft.id);
    if (row && row.hostId !== hostId) throw new HttpError(403, 'This belongs to another account.');
    const stored = row && (JSON.parse(row.record) as Tournament);
    const { sourceId, created, code } = stored ?? newBookkeeping(hostId);
    const isDeleted = stored?.deleted === true;
    if (stored && !isDeleted && base && base !== stored.updated) {
      throw new HttpError(409, 'Another copy has been saved meanwhile.');
    }
    const saves = nextVersion(stored?.saves, isDeleted ? undefined : draft.saves);
    return this.write({ ...draft, sourceId, created, code, saves }, hostId);
  }

  /** Adds a tournament that nobody can change, unless its id is there already. */
  publish(event: Tournament): void {
    if (!this.find(event.id)) this.write(event, null);
  }

  private find(id: string): Row | undefined {
    return this.database.get(
      'SELECT user_id AS hostId, saved, record FROM events WHERE id = ?',
      id,
    );
  }

  /** `dirty` is dropped: whether a copy has unsent changes is each device's own matter. */
  private write({ dirty: _dirty, ...event }: Tournament, hostId: string | null): Tournament {
    this.database.run(
      `INSERT INTO events VALUES (?, ?, ?, ?, ?) ON CONFLICT (id) DO UPDATE
       SET saved = excluded.saved, deleted = excluded.deleted, record = excluded.record`,
      event.id,
      hostId,
      Number(!!event.saves),
      Number(event.deleted === true),
      JSON.stringify(event),
    );
    if (hostId) this.deletions[event.deleted === true ? 'note' : 'forget'](hostId, event.id);
    return event;
  }
}

function newBookkeeping(sourceId: string) {
  const code = String(randomInt(1000, 10_000));
  return { sourceId, created: new Date().toISOString(), code, saves: 0 };
}
