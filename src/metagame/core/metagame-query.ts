/*
 * Offers the contents of `MetagameStore` as streams of results, the active result and the user's
 * preferences. They compare by content through `equal`, so that a store update which leaves a
 * value the same need not disturb its readers.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { EntityQuery } from '#platform';
import { equal, shareDistinct } from '#util';
import type { TournamentResult } from './metagame-records';
import {
  METAGAME_DEFAULTS,
  type MetagamePrefs,
  type MetagameState,
  MetagameStore,
} from './metagame-store';

@Service()
export class MetagameQuery extends EntityQuery<TournamentResult, MetagameState> {
  readonly selectVisibleTournamentResults$ = this.selectAll().pipe(shareDistinct(equal));
  readonly selectActive$ = this.selectActive().pipe(shareDistinct(equal));
  readonly selectFormats$ = this.selectPref('filterFormats');
  readonly selectedFormat$ = this.selectPref('selectedFormat');
  readonly selectSortByMode$ = this.selectPref('sortByMode');

  constructor() {
    super(inject(MetagameStore));
  }

  /**
   * Falls back to the default for a preference that the state lacks, so `sortByMode` gives
   * `percent`. An empty list of formats is a value and stays.
   */
  private selectPref<Key extends keyof MetagamePrefs>(key: Key): Observable<MetagamePrefs[Key]> {
    return this.select(({ prefs }) => prefs?.[key] ?? METAGAME_DEFAULTS.prefs[key]).pipe(
      shareDistinct(equal),
    );
  }
}
