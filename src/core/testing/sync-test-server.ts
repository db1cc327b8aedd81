import { HttpErrorResponse } from '@angular/common/http';
import { map, Observable } from 'rxjs';
import type { SyncItem } from '../sync';
import { haveParted, lineageOf } from '../sync/lineage';
import { versionOf } from '../sync/sync-item';

/** The simplest thing that can be synchronised. Its `remark` is content that no diff looks at. */
export interface Note extends SyncItem {
  lines: string[];
  remark?: string;
}

export interface PendingRequest {
  /** Such as "save a" or "list". */
  readonly label: string;
  /** Lets the server do the work, without answering yet. */
  arrive(): void;
  answer(): void;
  /** Fails the request: after `arrive`, it is only the answer that gets lost. */
  fail(status?: number): void;
}

export type Backup = Readonly<Pick<SyncTestServer, 'notes' | 'deleted' | 'history'>>;

/** A back end for notes that does nothing until it is told to, so that a test decides each race. */
export class SyncTestServer {
  readonly notes = new Map<string, Note>();
  /** The ids of the notes that were deleted and not saved again. */
  readonly deleted = new Set<string>();
  /** Every note that was ever saved, but for what a restored backup has lost. */
  readonly history: Note[] = [];
  readonly pending: PendingRequest[] = [];
  readonly requests: string[] = [];
  /** Which device has sent each note of the history. */
  readonly senders = new WeakMap<Note, object | undefined>();
  private saves = 0;

  /** Stores a note as a save does, whatever its version. */
  store(note: Note, userId = 'ada'): Note {
    const previous = this.notes.get(note.id);
    const version = Math.max(previous?.version ?? 0, note.version ?? 0) + 1;
    const updated = new Date(1000 * this.saves++).toISOString();
    const stored = {
      created: updated,
      ...note,
      source: 'user',
      sourceId: userId,
      version,
      updated,
      lineage: lineageOf(previous, note),
    };
    this.notes.set(note.id, stored);
    this.deleted.delete(note.id);
    this.history.push(stored);
    return stored;
  }

  /** Deletes a note as a user does. */
  remove(id: string): boolean {
    this.deleted.add(id);
    return this.notes.delete(id);
  }

  backUp(): Backup {
    const { notes, deleted, history } = this;
    return { notes: new Map(notes), deleted: new Set(deleted), history: [...history] };
  }

  restore({ notes, deleted, history }: Backup): void {
    this.notes.clear();
    for (const [id, note] of notes) this.notes.set(id, note);
    this.deleted.clear();
    for (const id of deleted) this.deleted.add(id);
    this.history.splice(0, Infinity, ...history);
  }

  list(userId: string): Observable<Note[]> {
    return this.request('list', () =>
      [...this.notes.values()].filter(({ sourceId }) => sourceId === userId),
    );
  }

  load(id: string): Observable<Note | null> {
    return this.request(`load ${id}`, () => this.notes.get(id) ?? null);
  }

  /** Like the local back end, refuses a note that was made without the stored one. */
  save(note: Note, userId: string, sender?: object): Observable<Note> {
    return this.request(`save ${note.id}`, () => {
      const stored = this.notes.get(note.id);
      const isOutdated =
        !!stored && ((note.version ?? Infinity) < versionOf(stored) || haveParted(stored, note));
      if (isOutdated) return null;
      const saved = this.store(note, userId);
      this.senders.set(saved, sender);
      return saved;
    }).pipe(
      map((saved) => {
        if (!saved) throw new HttpErrorResponse({ status: 409 });
        return saved;
      }),
    );
  }

  delete(id: string): Observable<boolean> {
    return this.request(`delete ${id}`, () => this.remove(id));
  }

  findUndeleted(ids: readonly string[]): Observable<string[]> {
    return this.request('find undeleted', () => ids.filter((id) => !this.deleted.has(id)));
  }

  find(label: string): PendingRequest {
    const request = this.pending.find((pending) => pending.label === label);
    if (!request) throw new Error(`No "${label}" among [${this.pending.map((one) => one.label)}]`);
    return request;
  }

  private request<T>(label: string, work: () => T): Observable<T> {
    return new Observable((subscriber) => {
      let reply: { value: T } | undefined;
      const arrive = () => (reply ??= { value: structuredClone(work()) });
      const request: PendingRequest = {
        label,
        arrive,
        answer: () => {
          subscriber.next(arrive().value);
          subscriber.complete();
        },
        fail: (status = 0) => subscriber.error(new HttpErrorResponse({ status })),
      };
      this.requests.push(label);
      this.pending.push(request);
      return () => this.pending.splice(this.pending.indexOf(request), 1);
    });
  }
}
