import { haveParted, lineageOf } from '#core/pure';
import type { Database } from '../database';
import { HttpError } from '../http/http-error';
import { Deletions } from './deletions';
import { nextVersion, OUTDATED } from './next-version';

/**
 * The fields that the store reads of a record sent by a device. All others are stored unchanged.
 */
export interface Draft {
  id: string;
  private?: boolean | null;
  version?: number | null;
  created?: Date | string | null;
  updated?: Date | string | null;
  lineage?: number[] | null;
}

/** The fields that the store sets on a record, overriding the device's values. */
export interface Bookkeeping {
  source: string;
  /** The owner. */
  sourceId: string;
  version: number;
  created: string;
  updated: string;
  lineage?: number[] | null;
}

export type Stored<Doc> = Omit<Doc, keyof Bookkeeping> & Bookkeeping;

/** The name of the table, and the segment of the paths. */
export type DocumentKind = 'decks' | 'binders';

export interface DocumentHooks<Doc> {
  /** Finds a record that is kept outside the table. Everyone may read it, and nobody change it. */
  builtIn?(id: string): Stored<Doc> | undefined;
  /** Adds what the back end derives from a record, such as its checksum. */
  complete?(doc: Stored<Doc>): Stored<Doc>;
  /** Leaves out of a public record what only its owner may see. */
  forOthers?(doc: Stored<Doc>): Stored<Doc>;
  /** Runs inside the save's transaction: if it fails, nothing is saved. */
  saved?(doc: Stored<Doc>, previous: Stored<Doc> | undefined): void;
}

/** Stands as the owner of the records that come with the back end. No account can have this id. */
const HOUSE = '00000000-0000-4000-8000-000000000001';

/** A binder's entry takes about 300 bytes, so this is room for 100,000 of them. */
export const MAX_RECORD_BYTES = 32 * 2 ** 20;

/** Records that belong to one user each, that everyone may read unless private, and that count their saves. */
export class OwnedDocuments<Doc extends Draft> {
  private readonly deletions: Deletions;

  constructor(
    private readonly database: Database,
    readonly kind: DocumentKind,
    private readonly hooks: DocumentHooks<Doc> = {},
  ) {
    database.exec(`CREATE TABLE IF NOT EXISTS ${kind} (
      id TEXT PRIMARY KEY,
      user_id TEXT REFERENCES users ON DELETE CASCADE,
      private INTEGER NOT NULL,
      record TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS ${kind}_by_user ON ${kind} (user_id)`);
    this.deletions = new Deletions(database);
  }

  /**
   * Reads a record. To anyone but its owner, a private record looks like one that does not exist.
   */
  read(id: string, readerId: string | undefined): Stored<Doc> | undefined {
    const [doc] = this.select('id = ? AND (NOT private OR user_id = ?)', id, readerId ?? null);
    if (!doc) return this.hooks.builtIn?.(id);
    return doc.sourceId === readerId ? doc : (this.hooks.forOthers?.(doc) ?? doc);
  }

  /** Refuses with 403 when the id is taken by somebody else. */
  readOwn(id: string, userId: string): Stored<Doc> | undefined {
    const doc = this.select('id = ?', id)[0] ?? this.hooks.builtIn?.(id);
    if (doc && doc.sourceId !== userId)
      throw new HttpError(403, 'This belongs to another account.');
    return doc;
  }

  /**
   * The ids of a user's records in order of creation, so that a save between two pages moves
   * nothing.
   */
  idsOf(userId: string): string[] {
    return this.database
      .all<{ id: string }>(`SELECT id FROM ${this.kind} WHERE user_id = ? ORDER BY rowid`, userId)
      .map(({ id }) => id);
  }

  /** The bytes that `read` would load for this reader, found without loading them. */
  sizeOf(id: string, readerId: string | undefined): number {
    const sql = `SELECT octet_length(record) AS size FROM ${this.kind}
      WHERE id = ? AND (NOT private OR user_id = ?)`;
    return this.database.get<{ size: number }>(sql, id, readerId ?? null)?.size ?? 0;
  }

  /**
   * Refuses with 409 a draft that would undo another save: its version is below the stored one, or
   * is as high only because a restored backup counts anew.
   */
  save(userId: string, draft: Doc): Stored<Doc> {
    return this.database.transaction(() => {
      const previous = this.readOwn(draft.id, userId);
      if (previous && haveParted(previous, draft)) throw new HttpError(409, OUTDATED);
      const now = new Date().toISOString();
      const stamped: Stored<Doc> = {
        ...draft,
        // When a device last fetched a record is that device's own matter.
        queried: undefined,
        source: 'user',
        sourceId: userId,
        version: nextVersion(previous?.version, draft.version),
        created: previous?.created ?? now,
        updated: now,
        lineage: lineageOf(previous, draft),
      };
      this.deletions.forget(userId, draft.id);
      return this.write(stamped, previous);
    });
  }

  /**
   * An unknown id is no failure: the device may only have missed the answer to its first try. It is
   * noted too, as another device may still have a record that a restored backup lacks.
   */
  delete(userId: string, id: string): void {
    this.database.transaction(() => {
      if (this.readOwn(id, userId)) this.database.run(`DELETE FROM ${this.kind} WHERE id = ?`, id);
      this.deletions.note(userId, id);
    });
  }

  /** The records that come with the back end. */
  readPublished(): Stored<Doc>[] {
    return this.select('user_id IS NULL');
  }

  /**
   * Replaces the records that come with the back end, and that nobody can change. The date is for
   * those that name no `created` of their own.
   */
  publish(drafts: readonly Doc[], date: string): void {
    const bookkeeping = { source: 'sample', sourceId: HOUSE, version: 1 };
    this.database.transaction(() => {
      this.database.run(`DELETE FROM ${this.kind} WHERE user_id IS NULL`);
      for (const draft of drafts) {
        const isTaken = this.select('id = ?', draft.id).length > 0;
        const created = new Date(draft.created ?? date).toISOString();
        if (!isTaken)
          this.write({ ...draft, ...bookkeeping, created, updated: created }, undefined);
      }
    });
  }

  private write(stamped: Stored<Doc>, previous: Stored<Doc> | undefined): Stored<Doc> {
    const doc = this.hooks.complete?.(stamped) ?? stamped;
    const record = JSON.stringify(doc);
    if (Buffer.byteLength(record) > MAX_RECORD_BYTES) {
      throw new HttpError(413, 'This is too large to be saved.');
    }
    this.database.run(
      `INSERT INTO ${this.kind} VALUES (?, ?, ?, ?)
       ON CONFLICT (id) DO UPDATE SET private = excluded.private, record = excluded.record`,
      doc.id,
      doc.sourceId === HOUSE ? null : doc.sourceId,
      doc.private ? 1 : 0,
      record,
    );
    this.hooks.saved?.(doc, previous);
    return doc;
  }

  private select(condition: string, ...values: (string | null)[]): Stored<Doc>[] {
    return this.database
      .all<{ record: string }>(`SELECT record FROM ${this.kind} WHERE ${condition}`, ...values)
      .map(({ record }) => JSON.parse(record) as Stored<Doc>);
  }
}
