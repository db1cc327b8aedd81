import { HttpErrorResponse } from '@angular/common/http';
import { map, Observable } from 'rxjs';
import type { SyncItem } from '../sync';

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

/** A back end for notes that does nothing until it is told to, so that a test decides each race. */
export class SyncTestServer {
  readonly notes = new Map<string, Note>();
  /** Every note that was ever saved. */
  readonly history: Note[] = [];
  readonly pending: PendingRequest[] = [];
  readonly requests: string[] = [];

  /** Stores a note as a save does, whatever its version. */
  store(note: Note, userId = 'ada'): Note {
    const version = (this.notes.get(note.id)?.version ?? 0) + 1;
    const updated = new Date(this.history.length * 1000).toISOString();
    const stored = {
      created: updated,
      ...note,
      source: 'user',
      sourceId: userId,
      version,
      updated,
    };
    this.notes.set(note.id, stored);
    this.history.push(stored);
    return stored;
  }

  list(userId: string): Observable<Note[]> {
    return this.request('list', () =>
      [...this.notes.values()].filter(({ sourceId }) => sourceId === userId),
    );
  }

  load(id: string): Observable<Note | null> {
    return this.request(`load ${id}`, () => this.notes.get(id) ?? null);
  }

  /** Like the local back end, refuses a version below the stored one. */
  save(note: Note, userId: string): Observable<Note> {
    return this.request(`save ${note.id}`, () => {
      const isOutdated = (note.version ?? Infinity) < (this.notes.get(note.id)?.version ?? 0);
      return isOutdated ? null : this.store(note, userId);
    }).pipe(
      map((saved) => {
        if (!saved) throw new HttpErrorResponse({ status: 409 });
        return saved;
      }),
    );
  }

  delete(id: string): Observable<boolean> {
    return this.request(`delete ${id}`, () => this.notes.delete(id));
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
