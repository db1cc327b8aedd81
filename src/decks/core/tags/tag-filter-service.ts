import { inject } from '@angular/core';
import { Subject } from 'rxjs';
import { transaction } from '#platform';
import { PromptsService } from '#ui';
import { Arrays, type Nil } from '#util';
import type { TagPref } from '../stored-lists';
import { type OneOrMany, presentItems, type Taggable, TagList } from './tag-list';
import { TagMenu } from './tag-menu';
import * as names from './tag-names';

export interface RetagOptions {
  /** False leaves the list of preferences as it is. */
  updatePrefs?: boolean;
}

/**
 * The tag filter above a list of decks or of binders, and the tagging of their items. A subclass
 * says where the preferences are kept, which tags come with an item's kind, and how one is written.
 */
export abstract class TagFilterService<
  Item extends Taggable & { id?: string },
> extends TagList<Item> {
  static readonly ARCHIVED = names.ARCHIVED;
  static readonly INVENTORY = names.INVENTORY;
  static readonly NOT_TAGGED = names.NOT_TAGGED;
  static readonly MODE_REQUIRE_ALL = names.MODE_REQUIRE_ALL;
  static readonly META_TAGS = names.META_TAGS;
  static readonly BINARY_TAGS = names.BINARY_TAGS;
  static readonly MODE_TAGS = names.MODE_TAGS;

  private readonly menu = inject(TagMenu);
  private readonly prompts = inject(PromptsService);
  private readonly renames = new Subject<TagPref>();
  private readonly colorChanges = new Subject<TagPref>();
  private readonly deletions = new Subject<TagPref>();

  /** Emits the user's requests from the tag menu. The listening page carries them out. */
  readonly onRequestRename = this.renames.asObservable();
  readonly onRequestColorChange = this.colorChanges.asObservable();
  readonly onRequestDeletion = this.deletions.asObservable();

  async showTagMenu(pref: TagPref, { readonly = false } = {}): Promise<void> {
    await this.menu.show(pref.name, {
      readonly: readonly || this.isReadOnlyTag(pref.name),
      rename: () => this.renames.next(pref),
      changeColor: () => this.changeColor(pref),
      delete: () => this.deletions.next(pref),
    });
  }

  changeColor(pref: TagPref): void {
    this.colorChanges.next(pref);
  }

  /** Gives the items that changed, as they now are. So do `removeTag`, `deleteTag` and `renameTag`. */
  addTag(items: OneOrMany<Item>, name: string | Nil): Item[] {
    return this.retag(items, name, (own, tag) => !own.includes(tag) && [...own, tag]);
  }

  removeTag(items: OneOrMany<Item>, name: string | Nil): Item[] {
    return this.retag(
      items,
      name,
      (own, tag) => own.includes(tag) && own.filter((other) => other !== tag),
    );
  }

  toggleTag(item: Item | Nil, name: string | Nil): Promise<void> {
    return this.toggleTags(presentItems(item), name);
  }

  /** If any item carries the tag all lose it, else all get it. The items are written at once. */
  async toggleTags(items: readonly Item[] | Nil, name: string | Nil): Promise<void> {
    const tag = names.formatTagName(name);
    if (!items?.length || !tag) return;
    if (this.getCustomTags(this.latest(items)).includes(tag)) this.removeTag(items, tag);
    else this.addTag(items, tag);
  }

  deleteTag(items: readonly Item[], pref: TagPref, options: RetagOptions = {}): Item[] {
    return this.editForGood(items, () => this.removeAndRecount(items, pref, options));
  }

  /** The tag's colours and flag move with it. */
  renameTag(
    items: readonly Item[],
    pref: TagPref,
    newName: string | Nil,
    { updatePrefs = true }: RetagOptions = {},
  ): Item[] {
    if (!this.isValidTagName(newName)) {
      const message = 'Could not rename tag: The requested name was invalid.';
      this.prompts.notifyMessageAlert({ message }).catch(() => undefined);
      return [];
    }
    const name = names.formatTagName(newName);
    return this.editForGood(items, () => {
      const changed = this.removeAndRecount(items, pref, { updatePrefs });
      if (!changed.length) return [];
      this.addTag(changed, name);
      if (updatePrefs) this.save({ ...pref, name });
      return this.latest(changed);
    });
  }

  protected abstract getStored(item: Item): Item | undefined;
  protected abstract mayTag(item: Item): boolean;
  protected abstract writeTags(item: Item, tags: string[]): void;
  /** Whether the item has edits that are not committed. */
  protected abstract isUnsaved(item: Item): boolean;
  protected abstract commit(item: Item): void;

  private removeAndRecount(
    items: readonly Item[],
    { name }: TagPref,
    { updatePrefs = true }: RetagOptions,
  ): Item[] {
    const changed = this.removeTag(items, name);
    if (changed.length && updatePrefs) this.updateTagsPrefs(items);
    return changed;
  }

  /**
   * Edits and commits, as no page offers to save tag edits. An item with other edits stays
   * uncommitted.
   */
  private editForGood(items: readonly Item[], edit: () => Item[]): Item[] {
    const unsaved = new Set(items.filter((item) => this.isUnsaved(item)).map(({ id }) => id));
    return transaction(() => {
      const changed = edit();
      for (const item of changed) if (!unsaved.has(item.id)) this.commit(item);
      return changed;
    });
  }

  private retag(
    items: OneOrMany<Item>,
    name: string | Nil,
    edit: (own: string[], tag: string) => string[] | false,
  ): Item[] {
    const tag = names.formatTagName(name);
    if (!items || !tag || this.isReadOnlyTagName(tag)) return [];
    return transaction(() => {
      this.markTagRecentlyUsed(tag);
      const changed: Item[] = [];
      for (const item of this.latest(items)) {
        const tags = this.mayTag(item) && edit(this.getCustomTags(item), tag);
        if (!tags) continue;
        this.writeTags(item, tags);
        changed.push(item);
      }
      return this.latest(changed);
    });
  }

  /** A page's copy may lack a tag that was added since, which writing it back would take away. */
  private latest(items: OneOrMany<Item>): Item[] {
    return Arrays.nonNullValues(presentItems(items).map((item) => this.getStored(item)));
  }
}
