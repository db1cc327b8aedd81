/*
 * Looks up full records for the quick results and the selected cards, and keeps them in the search
 * store. A change of cards or preferences leads to a new `lookUp`, whose result replaces the
 * previous `lastPopulation` as a whole. Rows read that through `shown`, which never waits, while
 * `recordOf` does its own look-up for a record that the store lacks.
 */
import { computed, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, firstValueFrom, map, switchMap } from 'rxjs';
import {
  type Card,
  type CardLike,
  type CardPopulateOptions,
  CardPopulater,
  CardSearchClient,
  type SearchOptions,
} from '#cards/core';
import { PreferencesService } from '#core';
import { equal, shareDistinct } from '#util';
import { type CardEntry, keyOf } from './global-search-state';
import { QuickResults } from './quick-results';
import { SearchState } from './search-state';

const SETTLE_MS = 200;

type Ref = Pick<CardEntry, 'id' | 'oracle_id'>;

/** The full records of the cards in the result rows, in the printings that the user prefers. */
@Injectable()
export class CardRecords {
  private readonly store = inject(SearchState).store;
  private readonly results = inject(QuickResults);
  private readonly populater = inject(CardPopulater);
  private readonly client = inject(CardSearchClient);

  private readonly preferred$ = inject(PreferencesService)
    .getPreferences()
    .pipe(
      map((preferences) => this.client.parsePreferences(preferences)),
      shareDistinct<SearchOptions>(equal),
    );
  private readonly records = this.store.query.signal('lastPopulation');
  private readonly selected = this.store.query.signal(({ decks }) => decks.selectedCards);
  /**
   * Reduced to the two ids, so that `equal` sees no difference when only other fields of an entry
   * change.
   */
  private readonly refs = computed(
    () =>
      [...this.results.current().cards, ...this.selected()].map(({ id, oracle_id }) => ({
        id,
        oracle_id,
      })),
    { equal },
  );

  constructor() {
    // Nothing is looked up until both the cards and the preferences are known. Only the cards have
    // to settle for 200 ms; new preferences act at once. `switchMap` drops the result of a look-up
    // that has been overtaken, so that old records can't replace newer ones.
    combineLatest([toObservable(this.refs).pipe(debounceTime(SETTLE_MS)), this.preferred$])
      .pipe(
        switchMap(([refs, preferred]) => this.lookUp(refs, preferred)),
        takeUntilDestroyed(),
      )
      .subscribe((lastPopulation) => this.store.update({ lastPopulation }));
  }

  /** The entry's record, or the entry itself until that has come. */
  shown(entry: CardEntry): CardLike {
    return this.records()[keyOf(entry)] ?? entry;
  }

  /** Waits for the entry's record. There is none for a card that can't be loaded. */
  async recordOf(entry: CardEntry): Promise<Card | undefined> {
    const key = keyOf(entry);
    const known = this.records()[key];
    // What is found here goes to the caller alone and isn't added to the store.
    return known ?? (await this.lookUp([entry], await firstValueFrom(this.preferred$)))[key];
  }

  /**
   * Files each card under the id it was asked for by: `id` where the ref has one, otherwise
   * `oracle_id`. The refs { id: 'a', oracle_id: 'x' } and { oracle_id: 'y' } lead to the keys 'a'
   * and 'y', and 'x' is not asked for.
   */
  private async lookUp(refs: readonly Ref[], preferred: SearchOptions) {
    const found: Partial<Record<string, Card>> = {};
    const find = async (property: 'id' | 'oracle_id', options?: CardPopulateOptions) => {
      // Leaves out what an earlier pass has found. If the preferences gave a card for 'y' but none
      // for 'z', the next pass asks for 'z' only.
      const keys = refs
        .filter(({ id }) => !!id === (property === 'id'))
        .map((ref) => ref[property])
        .filter((key) => key && !found[key]);
      const cards = await firstValueFrom(this.populater.populate(keys, { ...options, property }));
      // The first card for a key stays, even if more printings with the same `oracle_id` follow.
      for (const card of cards) found[card[property]] ??= card;
    };
    // Awaited before the other passes, because whichever card comes first is kept. Cards with an
    // `id` of their own skip this, as they name an exact printing.
    if (Object.keys(preferred).length) await find('oracle_id', { searchOptions: preferred });
    // Any printing is better than none: offline, or where no printing meets the preferences.
    await Promise.all([find('oracle_id'), find('id')]);
    return found;
  }
}
