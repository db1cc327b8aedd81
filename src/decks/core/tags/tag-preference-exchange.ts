import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  debounceTime,
  distinctUntilChanged,
  ignoreElements,
  map,
  merge,
  share,
  skipUntil,
  startWith,
  switchMap,
  take,
  tap,
  timer,
} from 'rxjs';
import { AuthService, PreferencesService, UserService } from '#core';
import { equal, Objects } from '#util';
import type { TagPref } from '../stored-lists';
import type { Taggable, TagList } from './tag-list';
import { formatTagName } from './tag-names';
import { mergeLatest, sortTagPrefs } from './tag-prefs';

const INBOUND_QUIET_MILLIS = 100;
const OUTBOUND_QUIET_MILLIS = 2000;

/** Keeps a list of tags in step with its copy in the user's preferences. Needs an injection context. */
export class TagPreferenceExchange<Item extends Taggable> {
  private readonly preferences = inject(PreferencesService);
  /** Kept, since on a new device it arrives before the items that carry its tags. */
  private remote: TagPref[] = [];
  /** The tags that have been in the local list. Only of these can this device say that they are gone. */
  private readonly known = new Set<string>();

  constructor(
    private readonly list: TagList<Item>,
    private readonly path: string,
  ) {
    const signOut$ = inject(AuthService).deauthenticated$.pipe(tap(() => this.forget()));
    const preferences$ = inject(UserService).loadPreferences$();

    const merged$ = preferences$.pipe(
      debounceTime(INBOUND_QUIET_MILLIS),
      map((preferences) => tagsAt(preferences, path)),
      distinctUntilChanged<TagPref[]>(equal),
      switchMap((remote) =>
        list.getPopulation$().pipe(
          take(1),
          map((items) => this.read(remote, items)),
        ),
      ),
      share(),
    );
    const ready$ = merged$.pipe(
      take(1),
      switchMap(() => timer(OUTBOUND_QUIET_MILLIS)),
    );
    const due$ = list.tagsUpdated$.pipe(skipUntil(ready$), debounceTime(OUTBOUND_QUIET_MILLIS));

    // Each user starts afresh: a write that is still waiting must not reach the next one's account.
    signOut$
      .pipe(
        startWith(null),
        switchMap(() => merge(merged$.pipe(ignoreElements()), due$)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.write());
  }

  /** The preferences, with what the account has set later. */
  reconcile(prefs: readonly TagPref[]): TagPref[] {
    for (const { name } of prefs) this.known.add(name);
    return mergeLatest(prefs, this.remote);
  }

  private read(remote: TagPref[], items: Item[]): void {
    this.remote = remote;
    this.list.saveAll(this.reconcile(this.list.getAll()));
    this.list.updateTagsPrefs(items, { silent: true });
  }

  private write(): void {
    const local = this.reconcile(this.list.getAll());
    const notHereYet = this.remote.filter(({ name }) => !this.known.has(formatTagName(name)));
    void this.preferences.updatePreference(this.path, sortTagPrefs([...local, ...notHereYet]));
  }

  private forget(): void {
    this.remote = [];
    this.known.clear();
  }
}

function tagsAt(preferences: unknown, path: string): TagPref[] {
  const stored = Objects.get<TagPref[]>(preferences, path);
  return Array.isArray(stored) ? stored.filter((pref) => typeof pref?.name === 'string') : [];
}
