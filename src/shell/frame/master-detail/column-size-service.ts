/*
 * Joins the stored column size and the current window width in one computed grid, which follows a
 * change of either.
 */
import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { DynamicStore } from '#core';
import { signalOf } from '#platform';
import { MediaService } from '#ui';
import { columnGrid, type ColumnSize } from './column-grid';

/** The size of card columns that the user chose, and the grid that all frames make of it. */
@Service()
export class ColumnSizeService {
  readonly store$ = DynamicStore.createStore<{ columnSize: ColumnSize }>({
    name: 'master-detail-ui-store',
    persistent: true,
    initialState: { columnSize: 'small' },
  });

  readonly columnSize$ = this.store$.query.select('columnSize');
  readonly columnSize = signalOf(this.columnSize$);

  /**
   * The initial value gives the grid a width before the first resize is reported.
   */
  private readonly windowWidth = toSignal(
    inject(MediaService)
      .whenResized()
      .pipe(map(() => innerWidth)),
    { initialValue: innerWidth },
  );

  /**
   * With "small" (190) in a 600 px window 3 columns fit, which columnGrid raises to 4, with 0 for
   * the panel.
   */
  readonly grid = computed(() => columnGrid(this.columnSize(), this.windowWidth()));
}
