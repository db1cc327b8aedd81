import type { Observable } from 'rxjs';

export interface SyncConfig {
  /** Reads a newer item again instead of taking the copy from the listing. */
  fetchDocumentOnUpdate: boolean;
}

/** The requests behind a sync. Each is cancelled by unsubscribing; only its first value counts. */
export interface SyncBackend<E> {
  getConfig(): SyncConfig;
  /** All of the user's items. Must fail rather than give a part: what is missing may be deleted. */
  getRemoteItems(userId: string): Observable<E[]>;
  /** The current document, or nothing when it could not be read. */
  loadFromServer(item: E): Observable<E | null | undefined>;
  /** Gives the saved document. `remote` is the listed copy, for those who send a patch against it. */
  saveToServer(item: E, extras: { userId: string; remote?: E }): Observable<E | null | undefined>;
  deleteRemote(item: E, userId: string): Observable<unknown>;
  /** `findUndeleted`, for items that the list lacks. */
  findUndeleted(ids: readonly string[], userId: string): Observable<readonly string[]>;
}
