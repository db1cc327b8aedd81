/*
 * Applies the tag filter to decks. The inherited methods do the filtering and tagging and call
 * back here for what is particular to decks: the preferences are read from and written to the
 * decks' store, a format acts as a read-only tag, and edits go through DecksService. Preferences
 * that may be new on this device pass through the exchange, which adds what the account knows of
 * them.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { distinctListBy, type Nil, shareDistinct, Sort } from '#util';
import type { Deck, DeckLike } from '../records';
import { FORMATS_LIST } from '../rules';
import { DecksService } from '../service';
import type { TagPref } from '../stored-lists';
import { TagFilterService } from './tag-filter-service';
import { type OneOrMany, presentItems } from './tag-list';
import { formatTagName, formatTagNames, INVENTORY } from './tag-names';
import { TagPreferenceExchange } from './tag-preference-exchange';

/** A deck carries its format, the user's own tags, and one more if its cards count as owned. */
@Service()
export class DeckTagsService extends TagFilterService<DeckLike> {
  private readonly access = inject(AccessService);
  private readonly decks = inject(DecksService);
  private readonly query = this.decks.query;
  /**
   * Holds formatted names, as `isReadOnlyTagName` formats what it is asked before looking it up.
   */
  private readonly formats = new Set(formatTagNames(FORMATS_LIST.map(({ name }) => name)));
  /**
   * Compares the three fields that `getAllTags` reads, so renaming a deck causes no recount, while
   * a change of format alone does.
   */
  private readonly population$ = this.query.selectActiveDecks$.pipe(
    distinctListBy(['tags', 'format', 'inventoryEnabled']),
    shareDistinct(),
  );
  /**
   * Stays the last field: it is handed the service itself, whose methods need the fields above.
   */
  private readonly exchange = new TagPreferenceExchange<DeckLike>(this, 'filters.decks.tags');

  /** The active decks, whenever the tags that they carry change. */
  getPopulation$(): Observable<Deck[]> {
    return this.population$;
  }

  getAll(): TagPref[] {
    return this.query.getValue().prefs?.tags ?? [];
  }

  getAll$(): Observable<TagPref[]> {
    return this.query.selectPrefsTags$;
  }

  saveAll(prefs: TagPref[]): void {
    this.decks.updateTags(prefs);
  }

  override getAllTags(decks: OneOrMany<DeckLike>): string[] {
    // The inventory tag is added once, however many of the decks count as owned.
    return formatTagNames([...super.getAllTags(decks), ...this.getInventoryTags(decks)]);
  }

  getReadOnlyTags(decks: OneOrMany<DeckLike>): string[] {
    return formatTagNames(presentItems(decks).map(({ format }) => format));
  }

  getInventoryTags(decks: OneOrMany<DeckLike>): string[] {
    return presentItems(decks).some((deck) => deck.inventoryEnabled) ? [INVENTORY] : [];
  }

  /** The default display tags: one for every format. */
  getDefaultDisplayTags(): TagPref[] {
    return Sort.asc([...this.formats]).map((name) => this.getTag(name));
  }

  isReadOnlyTagName(name: string | Nil): boolean {
    return this.formats.has(formatTagName(name));
  }

  protected reconcile(prefs: TagPref[]): TagPref[] {
    return this.exchange.reconcile(prefs);
  }

  protected getStored({ id }: DeckLike): Deck | undefined {
    // Undefined for a deck that is not in the store, which the tagging then passes over.
    return this.query.getEntity(id);
  }

  protected mayTag({ sourceId }: DeckLike): boolean {
    return this.access.can(ACCESS_ACTIONS.decks.TAG_DECKS, { userId: sourceId });
  }

  protected writeTags({ id }: DeckLike, tags: string[]): void {
    this.decks.updateDeck({ id, tags });
  }

  protected isUnsaved({ id }: DeckLike): boolean {
    return this.decks.isDirty(id);
  }

  protected commit({ id }: DeckLike): void {
    if (id) void this.decks.commitChanges(id);
  }
}
