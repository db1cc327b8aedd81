import { randomInt, randomUUID } from 'node:crypto';
import {
  type Conflicts,
  joinCopies,
  noteReplaced,
  type Tournament,
  withoutMarks,
} from '#tournaments/core/pure';
import type { Database } from '../database';
import { Deletions } from '../documents/deletions';
import { nextVersion, OUTDATED } from '../documents/next-version';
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
  /**
   * The `updated` of the stored copy that this one was made of. Only tabs of the version before send
   * it, and join the copies themselves. To be removed with the next version.
   */
  base?: string;
}

export interface SavedEvent extends Partial<Conflicts> {
  doc: Tournament;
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

  /** Joins the draft with the stored copy, which another device may have saved meanwhile. */
  save(hostId: string, { base, ...sent }: EventDraft): SavedEvent {
    const row = this.find(sent.id);
    if (row && row.hostId !== hostId) throw new HttpError(403, 'This belongs to another account.');
    const stored = row && (JSON.parse(row.record) as Tournament);
    const { sourceId, created, code } = stored ?? newBookkeeping(hostId);
    const draft = { ...withoutMarks(sent), sourceId, created, code };
    if (base && stored) refuseOutdated(stored, draft, base);
    const { tourney, ...conflicts } =
      base || !stored ? { tourney: noteReplaced(stored, draft) } : joinCopies(stored, draft);
    const saves = nextVersion(undefined, Math.max(stored?.saves ?? 0, sent.saves ?? 0));
    return { doc: this.write({ ...tourney, saves }, hostId), ...conflicts };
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

  private write(copy: Tournament, hostId: string | null): Tournament {
    const event = withoutMarks(copy);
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

/** The count alone doesn't tell after an older backup was restored. */
function refuseOutdated(stored: Tournament, draft: Tournament, base: string): void {
  // A deleted one has nothing to lose.
  if (stored.deleted) return;
  if (base !== stored.updated) throw new HttpError(409, OUTDATED);
  nextVersion(stored.saves, draft.saves);
}

function newBookkeeping(sourceId: string) {
  const code = String(randomInt(1000, 10_000));
  return { sourceId, created: new Date().toISOString(), code, saves: 0 };
}
