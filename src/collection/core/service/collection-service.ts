import { ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap, filter, map, mergeMap, type Observable, of, switchMap } from 'rxjs';
import { AuthService, SyncResolution, SyncState, withoutBookkeeping } from '#core';
import { type RecentListOptions, wholeOf } from '#decks/core';
import { transaction } from '#platform';
import { type Nil, Objects, shareDistinct, Uuids } from '#util';
import { ArenaBinderSource } from '../arena';
import { takeBackEdit, toStorable } from '../editing';
import { BinderPopulater, CachedBinderPopulater } from '../population';
import type { Binder, BinderLike, PopulatedBinder } from '../records';
import { getCardCount } from '../rules';
import { BINDER_UI_DEFAULTS, type BinderUIState, CollectionQuery } from '../store';
import { BinderSync } from '../sync';
import { BinderEntryEditor } from './binder-entry-editor';
import { BinderLoader } from './binder-loader';
import { BinderSelector } from './binder-selector';
import { BinderTotals } from './binder-totals';
import { CollectionSettings } from './collection-settings';

type Identified = Pick<Binder, 'id'>;

/**
 * Where pages read and change binders. An edit stays on this device, and can be discarded, until it
 * is committed; the sync then carries it to the back end. From its creation on, the service syncs
 * whenever a user is signed in.
 */
@Service()
export class CollectionService extends CollectionSettings {
  readonly query = inject(CollectionQuery);

  private readonly auth = inject(AuthService);
  private readonly sync = inject(BinderSync);
  private readonly arena = inject(ArenaBinderSource);
  private readonly entries = inject(BinderEntryEditor);
  private readonly loader = inject(BinderLoader);
  private readonly populater = inject(BinderPopulater);
  private readonly selector = inject(BinderSelector);

  readonly loadBinder = this.loader.loadBinder;
  readonly loadBinders$ = this.loader.loadBinders$;
  readonly loadBinderById = this.loader.loadBinderById;
  readonly loadSampleBinders$ = this.loader.loadSampleBinders$;
  readonly loadBinderPriceTrends$ = this.loader.loadBinderPriceTrends$;
  readonly storeBinders = this.loader.storeBinders;
  readonly purgeLRU = this.loader.purgeLRU;

  readonly updateBinderCardAdd = this.entries.updateBinderCardAdd;
  readonly updateBinderCardRemove = this.entries.updateBinderCardRemove;
  readonly updateBinderCardRemoveMany = this.entries.updateBinderCardRemoveMany;
  readonly updateBinderCardQuantity = this.entries.updateBinderCardQuantity;
  readonly updateBinderCardQuantityDifference = this.entries.updateBinderCardQuantityDifference;
  readonly updateBinderCardQuantityDifferences = this.entries.updateBinderCardQuantityDifferences;
  readonly updateBinderEntries = this.entries.updateBinderEntries;
  /** Where the listing of the user's binders stands. */
  readonly lastSync = this.sync.lastSync.state;

  readonly updateBinderCardDetails = this.entries.updateBinderCardDetails;
  readonly updateBinderCardVersion = this.entries.updateBinderCardVersion;
  readonly fixIssues = this.entries.fixIssues;

  readonly getSelectionTotal = this.selector.getSelectionTotal;
  readonly getSelectedQuantity = this.selector.getSelectedQuantity;
  readonly isSelected = this.selector.isSelected;
  readonly setBinderSelection = this.selector.setBinderSelection;
  readonly clearSelectedCards = this.selector.clearSelectedCards;
  readonly toggleCardSelected = this.selector.toggleCardSelected;
  readonly setSelected = this.selector.setSelected;
  readonly removeSelected = this.selector.removeSelected;
  readonly updateSelectedQuantityDifference = this.selector.updateSelectedQuantityDifference;

  readonly populateBinderCards$ = inject(CachedBinderPopulater).populateBinderCards$;
  readonly updateBinderTotals = inject(BinderTotals).updateBinderTotals;

  constructor() {
    super();
    const errors = inject(ErrorHandler);
    this.sync.followUser();
    this.sync.synced$
      .pipe(
        mergeMap(({ updated, saved }) => [...updated, ...saved]),
        // One binder at a time: a first sign-in brings the whole collection, and all its cards are
        // fetched.
        concatMap(async ({ id }) => {
          const binder = this.query.getEntity(id);
          if (binder) await this.updateBinderTotals(binder).catch((e) => errors.handleError(e));
        }),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** A call within three seconds of the last one resolves at once, and is made up for after them. */
  syncBinders(): Promise<void> {
    return this.sync.requestSync({ catchUp: true });
  }

  /** Starts a run however recent the last one was, as "Try again" demands. */
  syncNow(): Promise<void> {
    return this.sync.syncAgain();
  }

  /** Whether the binder has edits that are not committed. */
  isDirty(id: string): boolean {
    return this.sync.writer.isUnsaved(id);
  }

  isDirty$(id: string): Observable<boolean> {
    return this.sync.writer.isUnsaved$(id);
  }

  /** Resolves when the run that carries the edits has ended. */
  commitChanges(id: string): Promise<void> {
    return this.sync.commitChanges(id);
  }

  discardChanges(id: string): void {
    transaction(() => {
      this.sync.discardChanges(id);
      const binder = this.query.getEntity(id);
      if (!binder) return;
      const totalCards = getCardCount(binder.cards);
      this.sync.writer.restoreContent({ ...binder, totalCards });
    });
  }

  /** Undoes edits: the binder gets the content of an earlier copy, and nothing else, as an edit. */
  restoreContent(earlier: Binder): void {
    const stored = this.query.getEntity(earlier.id);
    if (!stored) return;
    const content = toStorable(earlier, stored);
    // A search hit has no index, and a populated binder only a part of the one it was made from.
    const earlierCards = Objects.isObject(earlier.cards) ? wholeOf(earlier.cards) : stored.cards;
    const cards = content.cards ?? earlierCards;
    const totalCards = getCardCount(cards);
    this.sync.writer.restoreContent({ ...content, id: stored.id, cards, totalCards });
  }

  /** Makes edits in one transaction. Their undo keeps whatever else has changed in the meantime. */
  editUndoably<Result>(id: string, edit: () => Result): { result: Result; undo: () => void } {
    const before = this.query.getEntity(id);
    const result = transaction(edit);
    const after = this.query.getEntity(id);
    const undo = () => {
      const stored = this.query.getEntity(id);
      if (stored && before && after) this.restoreContent(takeBackEdit(stored, before, after));
    };
    return { result, undo };
  }

  resolveConflictOurs(binder: Binder): Promise<void> {
    return this.sync.resolveConflict(binder, SyncResolution.Ours);
  }

  resolveConflictTheirs(binder: Binder): Promise<void> {
    return this.sync.resolveConflict(binder, SyncResolution.Theirs);
  }

  getArenaBinder$(): Observable<Binder | null> {
    return this.arena.getArenaBinder$();
  }

  /** The binder that an "add to binder" should offer first. */
  async getRecentUserBinder(options?: RecentListOptions<Binder>): Promise<Binder | undefined> {
    return this.query.getRecent(options);
  }

  /** The defaults for a visitor; silent while the binder is not stored. */
  selectBinderUI$(id: string | Nil): Observable<Omit<BinderUIState, 'id'>> {
    const stored$ = this.query.ui.selectEntity(id).pipe(
      filter(Boolean),
      map((ui) => (Objects.isObject(ui.selectedCards) ? ui : { ...ui, selectedCards: {} })),
    );
    return this.auth.isAuthenticated$.pipe(
      switchMap((signedIn) => (id && signedIn ? stored$ : of(BINDER_UI_DEFAULTS))),
      shareDistinct(),
    );
  }

  /**
   * Joins the entries with their cards. For display only: entries whose card wasn't found are
   * missing.
   */
  populateBinder$(binder: Binder): Observable<PopulatedBinder> {
    return this.populater.populateBinder$(binder);
  }

  /** Stores a copy of the record under a new id, to be sent with the next run. */
  createBinder(record: BinderLike): Promise<Binder>;
  createBinder(record: BinderLike | Nil): Promise<Binder | undefined>;
  async createBinder(record: BinderLike | Nil): Promise<Binder | undefined> {
    if (record?.id) throw new Error('Binder already has ID.');
    return record ? this.sync.add(copyContent(record)) : undefined;
  }

  /** Creates the binder for one side of a trade. It is never synced. */
  async createTradeBinder(tradeId: string, record: BinderLike = {}): Promise<Binder> {
    if (record.id) throw new Error('Binder already has ID. Use .cloneBinder() instead.');
    const binder: Binder = {
      ...copyContent(record),
      id: Uuids.generateUUID(),
      source: 'trade',
      sourceId: tradeId,
      type: 'trades',
    };
    this.storeBinders([binder], { syncState: SyncState.Disabled });
    return binder;
  }

  /** The binder leaves the lists at once, and the back end and the store after the offer to undo. */
  async deleteBinder(binder: BinderLike | Nil, undoOffer?: Promise<unknown>): Promise<void> {
    if (!binder?.id) return;
    if (binder.builtin) throw new Error(`Cannot delete built-in binders: ${binder.id}`);
    this.sync.markForDeletion({ id: binder.id }, undoOffer);
  }

  /** Undoes a deletion. If a run has carried it out, the binder that is given back has a new id. */
  restore(binder: Binder): Promise<Binder> {
    return this.sync.restore({ ...copyContent(binder), id: binder.id });
  }

  /**
   * An edit like any other, which is still to be committed. It doesn't wait for a running sync, or
   * it would also remove what the user adds in the meantime.
   */
  async removeAllCards({ id }: Identified): Promise<void> {
    this.store.update(id, { cards: {}, totalCards: 0, value: 0 });
  }

  /**
   * Writes the given fields over the stored binder. Version, owner and times are the sync's alone:
   * a page's copy may be older than the last save, and would put the binder in conflict with itself.
   */
  updateBinder(binder: Identified & BinderLike): void {
    this.store.update(binder.id, (stored) =>
      withoutBookkeeping(toStorable(binder, stored) as Binder),
    );
  }

  /** Forgets every binder on this device. The back end keeps its copies. */
  clear(): void {
    this.store.removeAll();
  }
}

/** A deep copy without anything that ties it to a record on the back end. */
function copyContent(record: BinderLike): Omit<Binder, 'id'> {
  const binder = { id: '', cards: {}, totalCards: 0, ...toStorable(record) };
  return Objects.clone(withoutBookkeeping(binder));
}
