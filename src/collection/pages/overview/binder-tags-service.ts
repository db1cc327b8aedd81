/*
 * Connects binders to the shared tag filter, answering its questions from the collection's query
 * and writing through the collection service. Tag preferences are stored once for the whole
 * collection, whereas a binder's own tags are written to that binder and committed in a separate
 * step. Reconciling preferences is left to the exchange, which is given this service to work with.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import {
  type Binder,
  BINDER_TYPE_KEYS,
  type BinderLike,
  CollectionService,
} from '#collection/core';
import {
  formatTagName,
  formatTagNames,
  type OneOrMany,
  presentItems,
  TagFilterService,
  type TagPref,
  TagPreferenceExchange,
} from '#decks/core';
import { distinctListBy, type Nil, shareDistinct } from '#util';

/** A binder carries its type and the user's own tags. */
@Service()
export class BinderTagsService extends TagFilterService<BinderLike> {
  private readonly collection = inject(CollectionService);
  private readonly query = this.collection.query;
  /**
   * Edits that leave `tags` and `type` alone are held back, so a changed card count does not make
   * the tags be worked out again.
   */
  private readonly population$ = this.query.selectActiveBinders$.pipe(
    distinctListBy(['tags', 'type']),
    shareDistinct(),
  );
  private readonly exchange = new TagPreferenceExchange<BinderLike>(
    this,
    'filters.collections.tags',
  );

  /** The active binders, whenever the tags that they carry change. */
  getPopulation$(): Observable<Binder[]> {
    return this.population$;
  }

  getAll(): TagPref[] {
    return this.query.getValue().prefs?.tags ?? [];
  }

  getAll$(): Observable<TagPref[]> {
    return this.query.selectPrefsTags$;
  }

  saveAll(prefs: TagPref[]): void {
    this.collection.updateTags(prefs);
  }

  getReadOnlyTags(binders: OneOrMany<BinderLike>): string[] {
    return formatTagNames(presentItems(binders).map(({ type }) => type));
  }

  getDefaultDisplayTags(): TagPref[] {
    return [];
  }

  /**
   * The name is formatted before the comparison, so a spelling that formats to a type key is
   * read-only too.
   */
  isReadOnlyTagName(name: string | Nil): boolean {
    return BINDER_TYPE_KEYS.some((type) => type === formatTagName(name));
  }

  protected reconcile(prefs: TagPref[]): TagPref[] {
    return this.exchange.reconcile(prefs);
  }

  protected getStored({ id }: BinderLike): Binder | undefined {
    return this.query.getEntity(id);
  }

  protected mayTag(): boolean {
    return true;
  }

  protected writeTags({ id }: BinderLike, tags: string[]): void {
    // A binder without an id is passed over here and in `commit`, and `isUnsaved` answers false
    // for it.
    if (id) this.collection.updateBinder({ id, tags });
  }

  protected isUnsaved({ id }: BinderLike): boolean {
    return !!id && this.collection.isDirty(id);
  }

  protected commit({ id }: BinderLike): void {
    if (id) void this.collection.commitChanges(id);
  }
}
