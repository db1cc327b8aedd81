/*
 * Keeps the list of tag preferences and answers questions about it, for a subclass that supplies
 * the storage, the items and the names that come with an item's kind. Changes to flags, colours
 * and counts produce a new list, which goes to `saveAll` and, save for a silent recount, on to
 * `tagsUpdated$`. The observables combine the stored preferences with the tags that the current
 * items carry. Names are formatted before they are compared with those of items, so differences in
 * case or outer spaces do not matter.
 */
import { combineLatest, defer, map, type Observable, Subject } from 'rxjs';
import { Arrays, derive, equal, type Nil, Numbers, Sort, Time } from '#util';
import { type TagPref, timeOf } from '../stored-lists';
import {
  areAnyEnabled,
  findTag,
  getFilterDescription,
  getFiltersActive,
  isTagEnabled,
  passesFilter,
} from './tag-filter';
import {
  ARCHIVED,
  BINARY_TAGS,
  formatTagName,
  formatTagNames,
  isMetaTag,
  META_TAGS,
  MODE_REQUIRE_ALL,
  MODE_TAGS,
  NARROWING_TAGS,
} from './tag-names';
import {
  countTags,
  freshTagPrefs,
  mergeLatest,
  sortTagPrefs,
  type TagCounts,
  tagIn,
  touchTagTimestamp,
} from './tag-prefs';

export interface Taggable {
  tags?: readonly string[] | Nil;
}

export type OneOrMany<Item> = Item | readonly (Item | Nil)[] | Nil;

const MAX_NAME_LENGTH = 19;
/**
 * The number that `getRecentTags` gives when no usable limit is passed.
 */
const RECENT_TAGS = 3;

export function presentItems<Item>(items: OneOrMany<Item>): Item[] {
  // Wrapping first lets a single item, a list and nothing at all take the same path; nothing
  // becomes an empty list.
  return ([items].flat() as (Item | Nil)[]).filter((item) => item != null);
}

/** The half of `TagFilterService` that keeps the preferences and filters by them. It changes no item. */
export abstract class TagList<Item extends Taggable> {
  private readonly announced = new Subject<TagPref[]>();
  /**
   * Deferred because this field is set before those of the subclass, whose `getAll$` may depend on
   * them. The call waits for the first subscriber.
   */
  private readonly filtersActive$ = derive(
    defer(() => this.getAll$()),
    getFiltersActive,
  );

  /** Every list that the user has changed, or that was recounted aloud. */
  readonly tagsUpdated$ = this.announced.asObservable();

  readonly areAnyEnabled = areAnyEnabled;
  readonly formatTagName = formatTagName;
  readonly getFilterDescription = getFilterDescription;
  readonly getFiltersActive = getFiltersActive;
  readonly isMetaTag = isMetaTag;
  readonly isTagEnabled = isTagEnabled;
  readonly mergeLatest = mergeLatest;
  readonly sortTagPrefs = sortTagPrefs;
  readonly touchTagTimestamp = touchTagTimestamp;

  /**
   * These are arrow functions in fields, so they keep their `this` when passed on without the
   * object.
   */
  readonly getBinaryTagNames = () => BINARY_TAGS;
  readonly getMetaTagNames = () => META_TAGS;
  readonly getModeTagNames = () => MODE_TAGS;
  readonly getBinaryTags$ = () => this.selectNamed(BINARY_TAGS);
  readonly getMetaTags$ = () => this.selectNamed(META_TAGS);
  readonly getModeTags$ = () => this.selectNamed(MODE_TAGS);

  /**
   * The built-in tags are listed even if no item carries them, as they steer the filter.
   */
  readonly getActiveTags$ = () =>
    this.selectCarried((items) => formatTagNames([...this.getAllTags(items), ...META_TAGS]));
  readonly getActiveBuiltinTags$ = () => this.selectCarried((items) => this.getReadOnlyTags(items));
  /**
   * Numbers within names count by value here: 'x 9' comes before 'x 10'.
   */
  readonly getActiveCustomTags$ = () =>
    this.selectCarried(
      (items) => this.getCustomTags(items).filter((tag) => !isMetaTag(tag)),
      new Intl.Collator(undefined, { numeric: true }).compare,
    );

  readonly getReadOnly = () => this.ofKind(this.getAll(), true);
  readonly getCustom = () => this.ofKind(this.getAll(), false);
  readonly getReadOnly$ = () => this.getAll$().pipe(map((prefs) => this.ofKind(prefs, true)));
  readonly getCustom$ = () => this.getAll$().pipe(map((prefs) => this.ofKind(prefs, false)));
  readonly getFiltersActive$ = () => this.filtersActive$;
  readonly getFilterDescription$ = () => derive(this.getAll$(), getFilterDescription);

  abstract getAll(): TagPref[];
  abstract getAll$(): Observable<TagPref[]>;
  abstract saveAll(prefs: TagPref[]): void;
  /** The items that are filtered. */
  abstract getPopulation$(): Observable<Item[]>;
  /** The tags that items carry by their kind: a deck's format, a binder's type. */
  abstract getReadOnlyTags(items: OneOrMany<Item>): string[];
  /** Whether the name is that of such a kind. */
  abstract isReadOnlyTagName(name: string | Nil): boolean;

  /** The tags that the user gave, "archived" among them. */
  getCustomTags(items: OneOrMany<Item>): string[] {
    const tags = formatTagNames(presentItems(items).flatMap((item) => item.tags ?? []));
    // A tag that an item was given under the name of a kind is dropped, so it is not taken for the
    // user's own.
    return tags.filter((tag) => !this.isReadOnlyTagName(tag));
  }

  getAllTags(items: OneOrMany<Item>): string[] {
    return formatTagNames([...this.getReadOnlyTags(items), ...this.getCustomTags(items)]);
  }

  getAllBuiltinTags(items: OneOrMany<Item>): TagPref[] {
    return this.getReadOnlyTags(items).map((name) => this.getTag(name));
  }

  getAllCustomTags(items: OneOrMany<Item>): TagPref[] {
    return this.getCustomTags(items).map((name) => this.getTag(name));
  }

  getTag(name: string | Nil): TagPref {
    // Gives a preference for a name that is not stored too, so callers can read its colours
    // without a check.
    return tagIn(this.getAll(), name);
  }

  getTagColor(name: string | Nil): string {
    return this.getTag(name).color;
  }

  getTagBgColor(name: string | Nil): string {
    return this.getTag(name).bgcolor;
  }

  /** The user's own tags that the item lacks, the one used last first. */
  getRecentTags(item: Item | Nil, { limit }: { limit?: number | string | Nil } = {}): TagPref[] {
    const carried = this.getAllTags(item);
    const others = this.getAll().filter(
      ({ name }) => !this.isReadOnlyTag(name) && !carried.includes(formatTagName(name)),
    );
    // The lower bound of 0 matters: a negative end would make `slice` count from the back. Copies
    // are given, so that changing one leaves the stored list alone.
    return Sort.desc(others, ({ updated }) => timeOf(updated))
      .slice(0, Math.max(Numbers.ensureInteger(limit, RECENT_TAGS), 0))
      .map((pref) => ({ ...pref }));
  }

  isReadOnlyTag(name: string | Nil): boolean {
    return isMetaTag(name) || this.isReadOnlyTagName(name);
  }

  isValidTagName(name: string | Nil): boolean {
    // Measured after formatting, so outer spaces do not use up the 19 characters.
    const { length } = formatTagName(name);
    return length > 0 && length <= MAX_NAME_LENGTH && !this.isReadOnlyTag(name);
  }

  isArchiveEnabled(): boolean {
    return isTagEnabled(this.getAll(), ARCHIVED);
  }

  /** `lookup` has the item's tags as its keys, and spares working them out again. */
  isTagged(item: Item | Nil, name: string | Nil, { lookup }: { lookup?: object } = {}): boolean {
    if (!item || !name) return false;
    const tag = formatTagName(name);
    // Looks at own keys alone, or a tag named 'constructor' would be found on any plain object.
    return lookup ? Object.hasOwn(lookup, tag) : this.getAllTags(item).includes(tag);
  }

  hasAllTags(item: Item | Nil, prefs: readonly Pick<TagPref, 'name'>[]): boolean {
    return prefs.every(({ name }) => this.isTagged(item, name));
  }

  /** Whether the item passes the filter: the stored one, or the preferences given as `population`. */
  isVisible(item: Item | Nil, options?: { population?: readonly TagPref[] | Nil }): boolean {
    // An empty list given as `population` is used as it is. The stored one steps in when none is
    // given.
    const prefs = options?.population ?? this.getAll();
    return !!item && passesFilter(this.getAllTags(item), prefs, (tag) => this.isReadOnlyTag(tag));
  }

  save(pref: TagPref): void {
    // Found by name, then left out by identity. A preference saved under a new name replaces
    // nothing, and the one under the old name stays until a recount drops it.
    const replaced = findTag(this.getAll(), pref.name);
    const others = this.getAll().filter((other) => other !== replaced);
    // The old preference goes along so that the new stamp can be set after its own, even if that
    // lies in the future.
    this.announce(sortTagPrefs([...others, touchTagTimestamp(pref, replaced)]));
  }

  enable(pref: TagPref, enabled: boolean): void {
    this.save({ ...pref, enabled });
  }

  markTagRecentlyUsed(name: string): void {
    // Reconciled before it is saved: the account may have colours for a tag that is new here, and
    // a fresh stamp on default ones would win over them.
    for (const pref of this.reconcile([this.getTag(name)])) this.save(pref);
  }

  resetDefaults(): void {
    this.setFlags(({ name }) => !NARROWING_TAGS.includes(name));
  }

  hideAllTags(): void {
    this.setFlags(({ name, enabled }) => NARROWING_TAGS.includes(name) && enabled);
  }

  showAllTags(): void {
    // Archived keeps its state, since turning it on would hide the active items instead of showing
    // more.
    this.setFlags(({ name, enabled }) => (name === ARCHIVED ? enabled : name !== MODE_REQUIRE_ALL));
  }

  showArchivedTags(): void {
    this.setFlags(({ name, enabled }) => name === ARCHIVED || enabled);
  }

  /** Counts the tags anew: new ones get a preference, and those that no item carries lose theirs. */
  updateTagsPrefs(items: readonly (Item | Nil)[] | Nil, { silent = false } = {}): void {
    // An empty list may just mean that nothing has arrived yet. Counting it would drop the
    // preferences of every tag.
    if (!items?.length) return;
    const stored = Arrays.toDictionary(this.getAll(), ({ name }) => formatTagName(name));
    // What is stored wins in everything but the count. A stored tag that is missing from the fresh
    // options falls out here.
    const counted = this.getAvailableDeckTagOptions(this.getAvailableDeckTagMap(items)).map(
      (fresh) => ({ ...(stored[fresh.name] ?? fresh), count: fresh.count }),
    );
    const prefs = sortTagPrefs(this.reconcile(counted));
    if (silent) this.saveAll(prefs);
    else this.announce(prefs);
  }

  getAvailableDeckTagMap(items: OneOrMany<Item>): TagCounts {
    // Counts items, not mentions: an item's names are gathered into one list first, so 'Burn' and
    // 'burn' on one deck add 1.
    return countTags(presentItems(items).map((item) => this.getAllTags(item)));
  }

  getAvailableDeckTagOptions(counts: TagCounts): TagPref[] {
    return freshTagPrefs(counts, (name) => this.isReadOnlyTag(name));
  }

  /** Gives preferences that may be new here whatever the account already knows about their tags. */
  protected abstract reconcile(prefs: TagPref[]): TagPref[];

  private announce(prefs: TagPref[]): void {
    // Stored before it is announced, so a listener that calls `getAll` finds the new list.
    this.saveAll(prefs);
    this.announced.next(prefs);
  }

  private setFlags(isEnabled: (pref: TagPref) => boolean): void {
    // Stamps `switched` and leaves `updated` alone. A merge can then take the flags from here and
    // still keep a newer colour from another device. The stamp comes after both earlier ones, so a
    // switch is not lost to a clock that ran ahead.
    this.announce(
      this.getAll().map((pref) => ({
        ...pref,
        enabled: isEnabled(pref),
        switched: Time.stampAfter(pref.updated, pref.switched).toISOString(),
      })),
    );
  }

  private ofKind(prefs: readonly TagPref[], readOnly: boolean): TagPref[] {
    return prefs.filter(({ name }) => this.isReadOnlyTagName(name) === readOnly);
  }

  private selectNamed(names: readonly string[]): Observable<TagPref[]> {
    // Each run builds a new array, so `equal` is needed to hold back a list whose contents are the
    // same.
    return derive(this.getAll$(), (prefs) => names.map((name) => tagIn(prefs, name)), equal);
  }

  private selectCarried(
    tagsOf: (items: Item[]) => string[],
    compare?: (a: string, b: string) => number,
  ): Observable<TagPref[]> {
    // Without `compare` the names are sorted by character code.
    const names$ = this.getPopulation$().pipe(map((items) => tagsOf(items).sort(compare)));
    // Emits once both sides have given a value, and again when either changes: a new colour
    // matters as much as a new tag.
    return derive(
      combineLatest([names$, this.getAll$()]),
      ([names, prefs]) => names.map((name) => tagIn(prefs, name)),
      equal,
    );
  }
}
