import { Service } from '@angular/core';
import { filter, type Observable, ReplaySubject, Subject } from 'rxjs';
import { isTooLarge } from './size-refusal';
import type { SyncItem } from './sync-item';
import { SyncError, type SyncResult } from './sync-result';

/** A deck or binder that the back end has refused for its size. */
export interface TooLargeItem {
  /** The engine's event key. */
  type: string;
  id: string;
  name?: string;
}

const MAX_REFUSALS = 5;

/** What the sync engines have done, for listeners that can't or needn't load the engines. */
@Service()
export class SyncResults {
  private readonly results = new Subject<SyncResult>();
  private readonly marked = new Subject<string>();

  private readonly refusals = new ReplaySubject<TooLargeItem>(MAX_REFUSALS);

  /**
   * What was too large to be saved, each time that a run finds it so. The latest are repeated to a
   * late listener, as the first run is an early one.
   */
  readonly tooLarge$ = this.refusals.asObservable();

  /** The id of each item that the user deletes, ahead of the run, or that another user has hidden. */
  readonly markedForDeletion$ = this.marked.asObservable();

  /** The coming results of the engines with these event keys. */
  ofType(...types: string[]): Observable<SyncResult> {
    return this.results.pipe(filter(({ type }) => types.includes(type)));
  }

  noteDeletion(id: string): void {
    this.marked.next(id);
  }

  publish(result: SyncResult): void {
    for (const error of result.errors) {
      if (!(error instanceof SyncError) || !error.local || !isTooLarge(error.error)) continue;
      const { id, name }: SyncItem & { name?: string } = error.local;
      this.refusals.next({ type: result.type, id, name });
    }
    this.results.next(result);
  }
}
