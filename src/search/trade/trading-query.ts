/*
 * Reads the trades by the sync state kept in their UI records. The two trade streams first narrow
 * those records to a sorted id list and then follow the trades with these ids.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable, of, switchMap } from 'rxjs';
import { SyncState } from '#core';
import { EntityQuery } from '#platform';
import { equal, type Nil, shareDistinct } from '#util';
import type { Trade } from './trade';
import { type TradingState, TradingStore } from './trading-store';

@Service()
export class TradingQuery extends EntityQuery<Trade, TradingState> {
  /**
   * Must stay above the streams below, which read it while the fields are initialized.
   */
  readonly ui = new EntityQuery(inject(TradingStore).ui);

  readonly selectActiveTrades$ = this.selectBySyncState((state) => state !== SyncState.Deleting);
  readonly selectSyncableTrades$ = this.selectBySyncState(() => true);

  constructor() {
    super(inject(TradingStore));
  }

  /** True while no trade takes part in a sync. */
  getSyncableTradeCount(): boolean {
    // Also true for an empty store.
    return this.ui
      .getAll()
      .every(({ syncState }) => !syncState || syncState === SyncState.Disabled);
  }

  getSyncState$(id: string | Nil): Observable<SyncState | undefined> {
    return id ? this.ui.selectEntity(id, ({ syncState }) => syncState) : of(SyncState.Failed);
  }

  private selectBySyncState(test: (state: SyncState) => boolean): Observable<Trade[]> {
    // Sorting lets equal sets compare as equal, so the inner stream restarts only when a trade
    // joins or leaves. Records without a state are left out.
    return this.ui.selectAll({ filterBy: ({ syncState }) => !!syncState && test(syncState) }).pipe(
      map((records) => records.map(({ id }) => id).sort()),
      shareDistinct<string[]>(equal),
      switchMap((ids) => this.selectMany(ids)),
      shareDistinct(),
    );
  }
}
