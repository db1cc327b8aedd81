import { Service } from '@angular/core';
import { filter, type Observable, Subject } from 'rxjs';
import type { SyncResult } from './sync-result';

/** What the sync engines have done, for listeners that can't or needn't load the engines. */
@Service()
export class SyncResults {
  private readonly results = new Subject<SyncResult>();
  private readonly marked = new Subject<string>();

  /** The id of each item that the user deletes, ahead of the run that carries it out. */
  readonly markedForDeletion$ = this.marked.asObservable();

  /** The coming results of the engines with these event keys. */
  ofType(...types: string[]): Observable<SyncResult> {
    return this.results.pipe(filter(({ type }) => types.includes(type)));
  }

  noteDeletion(id: string): void {
    this.marked.next(id);
  }

  publish(result: SyncResult): void {
    this.results.next(result);
  }
}
