import { ErrorHandler, inject, Service } from '@angular/core';
import { filter, fromEvent, type Observable } from 'rxjs';

/** Small values that must be read without waiting, as JSON in the browser's local storage. */
@Service()
export class WebStorage {
  static readonly PREFIX = 'quivane_';

  private readonly errors = inject(ErrorHandler);

  /** Reads a value; null when the key is missing or unreadable, or local storage is forbidden. */
  get<T = unknown>(key: string): T | null {
    try {
      return JSON.parse(localStorage.getItem(WebStorage.PREFIX + key) ?? 'null') as T | null;
    } catch {
      return null;
    }
  }

  set(key: string, value: unknown): void {
    this.attempt(() =>
      localStorage.setItem(WebStorage.PREFIX + key, JSON.stringify(value ?? null)),
    );
  }

  remove(key: string): void {
    this.attempt(() => localStorage.removeItem(WebStorage.PREFIX + key));
  }

  /** Emits when another tab has changed a value whose key begins with the prefix. */
  changes$(prefix: string): Observable<unknown> {
    return fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => !!key?.startsWith(WebStorage.PREFIX + prefix)),
    );
  }

  private attempt(write: () => void): void {
    try {
      write();
    } catch (error) {
      this.errors.handleError(error);
    }
  }
}
