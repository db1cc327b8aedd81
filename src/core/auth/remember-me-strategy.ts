import { filter, fromEvent, map } from 'rxjs';
import { type AuthToken, isTokenActive } from './auth-token';
import type { UserRecord } from './user';

/** Keeps the sign-in across restarts, in the browser's local storage. */
export class RememberMeStrategy {
  private readonly userKey: string;
  private readonly expiredKey: string;

  /** Emits whenever another tab writes or removes the record. */
  readonly changeElsewhere$ = fromEvent<StorageEvent>(window, 'storage').pipe(
    filter(({ key }) => key === this.userKey),
    map(({ oldValue, newValue }) => ({
      userId: (JSON.parse(newValue ?? 'null') as UserRecord | null)?.id,
      /** The user who has asked to be signed out, if that is the change. */
      leaverId: (JSON.parse(oldValue ?? 'null') as { leaverId?: string } | null)?.leaverId,
    })),
  );

  constructor(private readonly tokenKey: string) {
    this.userKey = `${tokenKey}_user`;
    this.expiredKey = `${tokenKey}_expired`;
  }

  get(): AuthToken | null {
    try {
      return read(this.tokenKey);
    } catch (error) {
      console.error(error);
      return null;
    }
  }

  set(token: AuthToken | undefined): void {
    localStorage.setItem(this.tokenKey, JSON.stringify(token ?? null));
    localStorage.removeItem(this.expiredKey);
  }

  getUser(): UserRecord | null {
    return read(this.userKey);
  }

  /** The id of the user whom a start restores. */
  getUserId(): string | undefined {
    try {
      const [token, user] = [this.get(), this.getUser()];
      return isTokenActive(token) && user?.token?.token === token.token ? user.id : undefined;
    } catch {
      return undefined;
    }
  }

  setUser(user: UserRecord): void {
    const local = { ...user.local, password: undefined };
    localStorage.setItem(this.userKey, JSON.stringify({ ...user, local }));
  }

  /** Call before `delete`: other tabs find the mark in the removed record, and nothing stays. */
  markLeaving(): void {
    const user = this.getUser();
    if (user) localStorage.setItem(this.userKey, JSON.stringify({ ...user, leaverId: user.id }));
  }

  /** Lets tabs that still have a user hear of an end that left no record to remove. */
  announceEnd(): void {
    if (localStorage.getItem(this.userKey)) return;
    localStorage.setItem(this.userKey, 'null');
    localStorage.removeItem(this.userKey);
  }

  /** Notes that a sign-in has ended without the user's asking. The next one removes the note. */
  markExpired(): void {
    localStorage.setItem(this.expiredKey, 'true');
  }

  hasExpired(): boolean {
    try {
      return !!read(this.expiredKey);
    } catch {
      return false;
    }
  }

  /** Removes the user too, as that record holds the token as well. */
  delete(): void {
    localStorage.removeItem(this.tokenKey);
    localStorage.removeItem(this.userKey);
  }
}

function read<T>(key: string): T | null {
  return JSON.parse(localStorage.getItem(key) ?? 'null') as T | null;
}
