import { inject, Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { SearchFilters } from '#cards/core';
import { SyncResolution, withoutBookkeeping } from '#core';
import { transaction } from '#platform';
import { type Nil, Numbers, Objects } from '#util';
import { CachedDeckPopulater, type Populated, type PopulateDeckOptions } from '../population';
import type { Deck, DeckLike, NewDeck } from '../records';
import { DECKS_STATE_DEFAULTS, DecksQuery, DecksStore, type DecksUI, type DeckUI } from '../store';
import type { RecentListOptions, TagPref } from '../stored-lists';
import { DeckSync } from '../sync';
import { DeckAssessor } from './deck-assessor';
import { DeckEntryEditor } from './deck-entry-editor';
import { DeckLoader } from './deck-loader';
import { DeckStatistics } from './deck-statistics';
import { revertStep } from './revert-step';
import { withWholeZones } from './with-whole-zones';

/** A restored sign-in is followed by its renewal, and one run serves both. */
const SIGN_IN_QUIET_MILLIS = 500;

/**
 * Where pages read and change decks. An edit stays on this device, and can be discarded, until it
 * is committed; the sync then carries it to the back end. From its creation on, the service syncs
 * whenever a user is signed in.
 */
@Service()
export class DecksService {
  readonly query = inject(DecksQuery);
  readonly store = inject(DecksStore);

  private readonly sync = inject(DeckSync);
  private readonly assessor = inject(DeckAssessor);
  private readonly entries = inject(DeckEntryEditor);
  private readonly loader = inject(DeckLoader);
  private readonly populater = inject(CachedDeckPopulater);
  private readonly statistics = inject(DeckStatistics);

  /** Where the listing of the user's decks stands. */
  readonly lastSync = this.sync.lastSync.state;

  readonly loadDeck = this.loader.loadDeck;
  readonly loadDecks$ = this.loader.loadDecks$;
  readonly storeDecks = this.loader.storeDecks;
  readonly loadUserDecks = this.loader.loadUserDecks;
  readonly loadUserArenaDecks = this.loader.loadUserArenaDecks;
  readonly loadDeckWinRate = this.loader.loadDeckWinRate;
  readonly loadDeckChanges = this.loader.loadDeckChanges;
  readonly loadBracketTags$ = this.loader.loadBracketTags$;
  readonly purgeLRU = this.loader.purgeLRU;

  readonly updateDeckCardAdd = this.entries.updateDeckCardAdd;
  readonly updateDeckCardRemove = this.entries.updateDeckCardRemove;
  readonly updateDeckCardQuantity = this.entries.updateDeckCardQuantity;
  readonly updateDeckCardQuantityDifference = this.entries.updateDeckCardQuantityDifference;
  readonly updateDeckCardDetails = this.entries.updateDeckCardDetails;
  readonly updateDeckCardVersion = this.entries.updateDeckCardVersion;
  readonly updateDeckCardMetadata = this.entries.updateDeckCardMetadata;

  readonly pricing$ = this.statistics.pricing$;
  readonly getDeckStats = this.statistics.getDeckStats;
  readonly getPriceStatsPoint$ = this.statistics.getPriceStatsPoint$;
  readonly getPriceStatsPointLabel$ = this.statistics.getPriceStatsPointLabel$;
  readonly validateDeck = this.assessor.validateDeck;
  readonly validateDeckBracket = this.assessor.validateDeckBracket;

  readonly updateCollectionSearchMode = this.setterOf('collectionSearchMode');
  readonly updateCollectionSearchInMode = this.setterOf('collectionSearchInMode');
  readonly updateColorCountingMode = this.setterOf('colorCountingMode');
  readonly updateDeckSortMode = this.setterOf('sortMode');
  readonly updateDefaultFormat = this.setterOf('defaultFormat');
  readonly updateDisplayCardPrices = this.setterOf('displayCardPrices');
  readonly updateDisplayFinish = this.setterOf('displayCardFinish');
  readonly updateDisplayMode = this.setterOf('displayMode');
  readonly updateDisplayModeStacks = this.setterOf('displayModeStacks');
  readonly updateGroupByMode = this.setterOf('groupByMode');
  readonly updateGroupTagsMode = this.setterOf('groupTagsMode');
  readonly updateMissingCardsEnabled = this.setterOf('displayMissingCards');
  readonly updatePriceSummaryRange = this.setterOf('priceSummaryRange');
  readonly updateSearchDisplayMode = this.setterOf('searchDisplayMode');
  readonly updateSortByMode = this.setterOf('sortByMode');

  constructor() {
    this.sync.followUser(SIGN_IN_QUIET_MILLIS);
  }

  /** Delivers only complete decks, and fails with a `MissingPrintingsError` if there is none. */
  populateDeck$<D extends DeckLike>(
    deck: D,
    options?: PopulateDeckOptions,
  ): Observable<Populated<D>>;
  populateDeck$<D extends DeckLike>(
    deck: D | Nil,
    options?: PopulateDeckOptions,
  ): Observable<Populated<D> | undefined>;
  populateDeck$(deck: DeckLike | Nil, options?: PopulateDeckOptions) {
    return deck ? this.populater.populate$(deck, options) : of(undefined);
  }

  /** The deck that an "add to deck" should offer first. */
  async getRecentUserDeck(options?: RecentListOptions<Deck>): Promise<Deck | undefined> {
    return this.query.getRecent(options);
  }

  /** Stores a copy of the record under a new id, to be sent with the next run. */
  createDeck(record: Partial<NewDeck>): Deck;
  createDeck(record: Partial<NewDeck> | Nil): Deck | Nil;
  createDeck(record: Partial<NewDeck> | Nil): Deck | Nil {
    if (!record) return record;
    if (record.id) throw new Error('Deck already has ID. Use .cloneDeck() instead.');
    const { id } = this.sync.add({
      main: [],
      sb: [],
      command: [],
      maybe: [],
      ...Objects.clone(withWholeZones(record)),
    });
    return this.query.getEntity(id);
  }

  /** The deck leaves the lists at once, and the back end and the store after the offer to undo. */
  deleteDeck(deck: DeckLike | Nil, undoOffer?: Promise<unknown>): void {
    if (deck?.id) this.sync.markForDeletion({ id: deck.id }, undoOffer);
  }

  /** Undoes a deletion. If a run has carried it out, the deck that is given back has a new id. */
  restore(deck: Deck): Promise<Deck> {
    return this.sync.restore(deck);
  }

  /**
   * Writes the given fields over the stored deck. Version, owner and times are the sync's alone: a
   * page's copy may be older than the last save, and would put the deck in conflict with itself.
   */
  updateDeck(deck: DeckLike): void {
    this.store.update(idOf(deck), withoutBookkeeping(withWholeZones(deck) as Deck));
  }

  updateDecks(decks: readonly DeckLike[]): void {
    transaction(() => decks.forEach((deck) => this.updateDeck(deck)));
  }

  /** Undoes edits: the deck gets exactly the content of an earlier copy, as a new edit. */
  restoreContent(earlier: Deck): void {
    this.sync.writer.restoreContent(withWholeZones(earlier));
  }

  /**
   * Runs edits of one deck as one step, in one transaction. Its `undo` takes back that step's own
   * changes on the deck as it is stored by then, and keeps whatever was edited in between.
   */
  editUndoably<Result>(id: string, edit: () => Result): { result: Result; undo: () => void } {
    const before = this.query.getEntity(id);
    const { result, after } = transaction(() => ({
      result: edit(),
      after: this.query.getEntity(id),
    }));
    const undo = () => {
      const current = this.query.getEntity(id);
      if (current && before && after) this.restoreContent(revertStep(current, before, after));
    };
    return { result, undo };
  }

  updateTier(deck: DeckLike, tier: number | string | Nil): void {
    this.store.update(idOf(deck), ({ details }) => ({
      details: { ...details, tier: Numbers.ensureInteger(tier) },
    }));
  }

  updateTags(tags: TagPref[]): void {
    this.store.updatePrefs({ tags });
  }

  updateDeckUI(id: string, fields: Partial<DeckUI>): void {
    this.store.updateDeckUI(id, fields);
  }

  setPreviewingChangeVersion(id: string, previewChangeId: string | null): void {
    this.updateDeckUI(id, { previewChangeId });
  }

  updateSearchFilters(id: string, searchFilters: SearchFilters): void {
    this.updateDeckUI(id, { searchFilters });
  }

  toggleDisplayProblems(display?: boolean): void {
    const current =
      this.query.getValue().ui.displayProblems ?? DECKS_STATE_DEFAULTS.ui.displayProblems;
    this.store.updateUI({ displayProblems: display ?? !current });
  }

  updateShowCommanders(show: unknown): void {
    this.store.updateUI({ showCommandersInList: !!show });
  }

  /** Whether the deck has edits that are not committed. */
  isDirty(id: string | Nil): boolean {
    return !!id && this.sync.writer.isUnsaved(id);
  }

  isDirty$(id: string | Nil): Observable<boolean> {
    return id ? this.sync.writer.isUnsaved$(id) : of(false);
  }

  /** The commit is made at once. The promise is that of the run which sends it, and never fails. */
  commitChanges(id: string): Promise<void> {
    return transaction(() => {
      this.setPreviewingChangeVersion(id, null);
      return this.sync.commitChanges(id);
    });
  }

  discardChanges(id: string): void {
    transaction(() => {
      this.setPreviewingChangeVersion(id, null);
      this.sync.discardChanges(id);
    });
  }

  /** Writes this device's deck over the back end's. */
  resolveConflictOurs(deck: Deck): Promise<void> {
    return this.sync.resolveConflict(deck, SyncResolution.Ours);
  }

  /** Takes the back end's deck in place of this device's. */
  resolveConflictTheirs(deck: Deck): Promise<void> {
    return this.sync.resolveConflict(deck, SyncResolution.Theirs);
  }

  /** Starts a run. Within three seconds of the last call it does nothing, and resolves at once. */
  syncDecks(): Promise<void> {
    return this.sync.requestSync();
  }

  /** Starts a run however recent the last one was, as "Try again" demands. */
  syncNow(): Promise<void> {
    return this.sync.syncAgain();
  }

  /** Empties the store. The back end and the cache are not touched. */
  clear(): void {
    this.store.removeAll();
  }

  private setterOf<Key extends keyof DecksUI>(key: Key): (value: DecksUI[Key]) => void {
    return (value) => this.store.updateUI({ [key]: value });
  }
}

function idOf(deck: DeckLike | Nil): string {
  if (!deck?.id) throw new Error('Deck ID required for update');
  return deck.id;
}
