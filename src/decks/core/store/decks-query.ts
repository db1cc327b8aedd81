/*
 * Offers the decks, their UI records and the user's settings as streams for the rest of the
 * application to read. Settings pass through `selectSetting`, which brings an older layout up to
 * date and replaces values that are not allowed. Card lookups pass through `selectEntries`, which
 * filters one zone of one deck and stays silent while the result is the same. The streams of
 * active and syncable decks come from the base class, which also knows the store and the right to
 * edit.
 */
import { inject, Service } from '@angular/core';
import { distinctUntilChanged, filter, map, type Observable } from 'rxjs';
import { COLLECTION_SEARCH_IN_MODES, COLLECTION_SEARCH_MODES } from '#cards/core';
import { ACCESS_ACTIONS } from '#core';
import { allowedOrDefault, Arrays, getOwn, type Nil, shareDistinct } from '#util';
import type { Deck, DeckCard, DeckZoneKey } from '../records';
import { countCards } from '../rules';
import { StoredListsQuery } from '../stored-lists';
import { DECK_SORT_MODES } from './deck-sort';
import { DECK_UI_DEFAULTS, type DeckUI } from './deck-ui';
import {
  DECK_SEARCH_DISPLAY_MODES,
  DECKS_STATE_DEFAULTS,
  type DecksState,
  type DecksUI,
  migrateDecksUI,
} from './decks-state';
import { DecksStore } from './decks-store';

type ZoneEntry = DeckCard & { zone: DeckZoneKey };

/**
 * Old names of groupings that may still be stored. They are translated on reading, in
 * `selectGroupByMode$`.
 */
const RENAMED_GROUPINGS = { cost: 'mana value', type: 'type: mv' };

@Service()
export class DecksQuery extends StoredListsQuery<Deck, DeckUI, DecksState> {
  readonly selectCollectionSearchMode$ = this.selectSetting(
    'collectionSearchMode',
    COLLECTION_SEARCH_MODES,
  );
  readonly selectCollectionSearchInMode$ = this.selectSetting('collectionSearchInMode', [
    'current',
    ...COLLECTION_SEARCH_IN_MODES,
  ]);
  readonly selectColorCountingMode$ = this.selectSetting('colorCountingMode');
  /**
   * A stored mode that is not in the list becomes the default, "name: a-z". It does not reach
   * `DeckSort`, which would sort it as "recent".
   */
  readonly selectDeckSortMode$ = this.selectSetting('sortMode', DECK_SORT_MODES);
  /** Silent until a format has been chosen. */
  readonly selectDefaultFormat$ = this.selectSetting('defaultFormat').pipe(
    filter((format) => format !== null),
  );
  readonly selectDisplayCardFinish$ = this.selectSetting('displayCardFinish');
  readonly selectDisplayCardPrices$ = this.selectSetting('displayCardPrices');
  readonly selectDisplayMissingCards$ = this.selectSetting('displayMissingCards');
  readonly selectDisplayMode$ = this.selectSetting('displayMode');
  readonly selectDisplayModeStacks$ = this.selectSetting('displayModeStacks');
  readonly selectDisplayProblems$ = this.selectSetting('displayProblems');
  /**
   * Two stored names can mean the same grouping, so repeats are dropped once more after the
   * renaming: going from "cost" to "mana value" emits nothing new.
   */
  readonly selectGroupByMode$ = this.selectSetting('groupByMode').pipe(
    map((mode) => getOwn(RENAMED_GROUPINGS, mode) ?? mode),
    distinctUntilChanged(),
  );
  readonly selectGroupTagsMode$ = this.selectSetting('groupTagsMode');
  readonly selectPriceSummaryRange$ = this.selectSetting('priceSummaryRange');
  readonly selectSearchDisplayMode$ = this.selectSetting(
    'searchDisplayMode',
    DECK_SEARCH_DISPLAY_MODES,
  );
  readonly selectShowCommanders$ = this.selectSetting('showCommandersInList');
  readonly selectSortByMode$ = this.selectSetting('sortByMode');

  /**
   * The defaults step in only where `prefs` is missing as a whole. If just its `tags` are missing,
   * `selectPrefsTags$` fills them in, but this stream does not.
   */
  readonly selectPrefs$ = this.select(({ prefs }) => prefs ?? DECKS_STATE_DEFAULTS.prefs);
  readonly selectPrefsTags$ = this.select(
    ({ prefs }) => prefs?.tags ?? DECKS_STATE_DEFAULTS.prefs.tags,
  );

  /** The decks that the user may edit, without those that are being deleted. */
  readonly selectActiveDecks$ = this.inUse$;
  /**
   * Unlike the active decks, these include decks that are being deleted and leave out those
   * without an owner.
   */
  readonly selectSyncableDecks$ = this.syncable$;

  /** The number of cards in the decks whose cards count as owned. */
  readonly selectTotalCardCount$ = this.selectActiveDecks$.pipe(
    map((decks) => Arrays.sum(decks.map((deck) => (deck.inventoryEnabled ? countCards(deck) : 0)))),
    shareDistinct<number>(),
  );

  /**
   * The field initializers above run right after `super` returns, which is why they can already
   * use `select`, `inUse$` and `syncable$`.
   */
  constructor() {
    super(inject(DecksStore), ACCESS_ACTIONS.decks.EDIT_DECK);
  }

  /** The defaults alone while the deck is not stored. */
  getDeckUI$(id: string | Nil): Observable<Omit<DeckUI, 'id'>> {
    return this.ui.selectEntity(id).pipe(map((ui) => ({ ...DECK_UI_DEFAULTS, ...ui })));
  }

  /**
   * The entries come in the order of the zone, not of `ids`, and an id that occurs in several
   * entries yields each of them.
   */
  selectCardsByZoneAndId(
    deckId: string,
    zone: DeckZoneKey,
    ids: readonly string[],
  ): Observable<ZoneEntry[]> {
    return this.selectEntries(deckId, zone, ({ id }) => ids.includes(id));
  }

  /**
   * Gives the first match in the zone, or undefined if the deck or the card is missing.
   */
  selectCardByZoneAndId(
    deckId: string,
    zone: DeckZoneKey,
    id: string,
  ): Observable<ZoneEntry | undefined> {
    return this.selectCardsByZoneAndId(deckId, zone, [id]).pipe(map(([first]) => first));
  }

  /**
   * Finds the other printings of a card as well, since they share its `oracle_id`.
   */
  selectCardsByZoneAndOracleId(
    deckId: string,
    zone: DeckZoneKey,
    oracleIds: readonly string[],
  ): Observable<ZoneEntry[]> {
    return this.selectEntries(deckId, zone, ({ oracle_id }) => oracleIds.includes(oracle_id));
  }

  selectCardByZoneAndOracleId(
    deckId: string,
    zone: DeckZoneKey,
    oracleId: string,
  ): Observable<ZoneEntry | undefined> {
    return this.selectCardsByZoneAndOracleId(deckId, zone, [oracleId]).pipe(
      map(([first]) => first),
    );
  }

  private selectEntries(
    deckId: string,
    zone: DeckZoneKey,
    test: (entry: DeckCard) => boolean,
  ): Observable<ZoneEntry[]> {
    // A missing deck or zone gives an empty list. The comparison stands before `zone` is added, so
    // it sees the stored entries, and new copies are made only when the filtered list has changed.
    return this.selectEntity(deckId, (deck) => deck[zone]).pipe(
      map((entries) => entries?.filter(test) ?? []),
      distinctUntilChanged((a, b) => Arrays.areEqual(a, b, { shallow: true })),
      map((entries) => entries.map((entry) => ({ ...entry, zone }))),
    );
  }

  /**
   * Reads one setting from the migrated layout. With no `version` stored, a `displayMode` of
   * "visual" comes out as "stacks". Pass `allowed` where an outdated value could be stored, so
   * that the default takes its place.
   */
  private selectSetting<Key extends keyof DecksUI>(
    key: Key,
    allowed?: readonly DecksUI[Key][],
  ): Observable<DecksUI[Key]> {
    return this.select(({ ui }) => migrateDecksUI(ui)[key]).pipe(
      allowedOrDefault({ allowed, default: DECKS_STATE_DEFAULTS.ui[key] }),
    );
  }
}
