import { inject, Service } from '@angular/core';
import { WebStorage } from '#platform';
import { equal, getOwn, Objects } from '#util';
import type { PreferenceChanges } from './preference-changes';

interface UnsentChanges {
  userId: string;
  changes: PreferenceChanges;
}

const KEY = 'unsent_preferences';

/**
 * The changed settings that the account lacks. Local storage has them at once, even if the page is
 * about to close, and shares them among all tabs.
 */
@Service()
export class UnsentPreferences {
  private readonly disk = inject(WebStorage);
  /** Takes over where local storage is full or forbidden. */
  private memory: UnsentChanges | null = null;

  /** Emits when another tab has changed a setting. */
  readonly changes$ = this.disk.changes$(KEY);

  of(userId: string | undefined): PreferenceChanges {
    const stored = this.read();
    return (userId && stored?.userId === userId && stored.changes) || {};
  }

  add(userId: string, changes: PreferenceChanges): void {
    const earlier = this.of(userId);
    const others = Objects.filter(earlier, { filter: (path) => !(path in changes) });
    // The account has never had what a change of a change replaces.
    const added = Objects.mapEntries(changes, (path, change) => ({
      [path]: path in earlier ? { ...change, before: earlier[path]!.before } : change,
    }));
    // The latest come last, since one that removes a record may be followed by one that fills it.
    this.store(userId, { ...others, ...added });
  }

  /** Forgets what the account has now. A setting that was changed again meanwhile stays. */
  settle(userId: string, sent: PreferenceChanges): void {
    const left = Objects.mapEntries(this.of(userId), (path, change) => {
      const carried = getOwn(sent, path);
      if (!carried) return { [path]: change };
      return (
        !equal(carried.value, change.value) && { [path]: { ...change, before: carried.value } }
      );
    });
    if (Object.keys(left).length) this.store(userId, left);
    else this.clear();
  }

  /** For a sign-in, which may find what an expired session of another account has left. */
  dropOthers(userId: string): void {
    if (this.read()?.userId !== userId) this.clear();
  }

  clear(): void {
    this.memory = null;
    this.disk.remove(KEY);
  }

  private read(): UnsentChanges | null {
    return this.memory ?? this.disk.get(KEY);
  }

  private store(userId: string, changes: PreferenceChanges): void {
    const unsent = Objects.clone({ userId, changes });
    this.disk.set(KEY, unsent);
    this.memory = equal(this.disk.get(KEY), unsent) ? null : unsent;
  }
}
