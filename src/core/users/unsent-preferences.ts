import { inject, Service } from '@angular/core';
import { WebStorage } from '#platform';
import { equal, getOwn, Objects } from '#util';
import type { PreferenceChanges } from './preference-changes';

const KEY = 'unsent_preferences';
const keyOf = (userId: string) => `${KEY}/${userId}`;

/**
 * The changed settings that an account lacks. Local storage has them at once, even if the page is
 * about to close, and shares them among all tabs. Those of an expired sign-in wait for the next one
 * of the same account, whoever signs in between.
 */
@Service()
export class UnsentPreferences {
  private readonly disk = inject(WebStorage);
  /** By user. Takes over where local storage is full or forbidden. */
  private readonly memory = new Map<string, PreferenceChanges>();

  /** Emits when another tab has changed a setting. */
  readonly changes$ = this.disk.changes$(KEY);

  of(userId: string | undefined): PreferenceChanges {
    if (!userId) return {};
    const stored = () => this.disk.get<PreferenceChanges>(keyOf(userId));
    return this.memory.get(userId) ?? { ...this.earlierOf(userId), ...stored() };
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
    else this.clear(userId);
  }

  clear(userId: string): void {
    this.memory.delete(userId);
    this.disk.remove(keyOf(userId));
    this.dropEarlier(userId);
  }

  private store(userId: string, changes: PreferenceChanges): void {
    const unsent = Objects.clone(changes);
    this.disk.set(keyOf(userId), unsent);
    if (!equal(this.disk.get(keyOf(userId)), unsent)) {
      this.memory.set(userId, unsent);
      return;
    }
    this.memory.delete(userId);
    this.dropEarlier(userId);
  }

  /** Earlier versions kept the changes of one user only, under a key without the id. */
  private earlierOf(userId: string): PreferenceChanges | undefined {
    const stored = this.disk.get<{ userId: string; changes: PreferenceChanges }>(KEY);
    return stored?.userId === userId ? stored.changes : undefined;
  }

  private dropEarlier(userId: string): void {
    if (this.earlierOf(userId)) this.disk.remove(KEY);
  }
}
