/*
 * Shows the binder's header and derives its figures from one combined stream. Search results, the
 * cards held, the selection and the price settings flow together, and after a pause the rows to
 * count are chosen and handed to a `RowTally`. Selected rows come before search results, and these
 * before the whole binder. If newer input arrives during a count, `switchMap` drops the older
 * outcome.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { book, chevronDown, share, shareSocial } from 'ionicons/icons';
import { combineLatest, debounceTime, map, startWith, switchMap } from 'rxjs';
import { DeckSummaryComponent } from '#cards/components';
import { CardValuationService, PriceService } from '#cards/core';
import { ActiveBinderService, binderPricing } from '#collection/core';
import { CardImgUrlPipe } from '#core';
import { NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import { SyncSignComponent } from '#shell/services';
import { DebouncedClickDirective, ElapsedPipe, mediaSignal, TourStepDirective } from '#ui';
import { selectedRows } from '../selected-rows';
import { BinderTitleComponent } from './binder-title-component';
import type { BinderView } from './binder-view';
import { RowTally } from './row-tally';

const STATS_PAUSE_MS = 500;

/** The binder's name and buttons over its icon's art, and the figures of the selection or of all rows. */
@Component({
  selector: 'app-binder-header',
  imports: [
    BinderTitleComponent,
    CardImgUrlPipe,
    DebouncedClickDirective,
    DeckSummaryComponent,
    ElapsedPipe,
    IonButton,
    IonIcon,
    NavHeaderComponent,
    NavHeaderIconComponent,
    SyncSignComponent,
    TourStepDirective,
  ],
  templateUrl: './binder-header-component.html',
  styleUrl: './binder-header-component.css',
})
export class BinderHeaderComponent {
  readonly view = input.required<BinderView>();

  private readonly active = inject(ActiveBinderService);
  private readonly valuation = inject(CardValuationService);
  private readonly prices = inject(PriceService);
  /**
   * `undefined` means that no search is active, so the figures fall back to the cards held. An
   * empty array means a search that has no rows yet, and must not count as the whole binder.
   */
  private readonly found = computed(() =>
    this.view().searchActive() ? (this.view().results.visibleCards() ?? []) : undefined,
  );
  /** Sums that were made under other price settings are of no use. */
  private readonly tally$ = combineLatest([this.prices.pricePoint$, this.prices.priceConfig$]).pipe(
    map(([point]) => {
      // Just the price point goes into the pricing. The configuration is among the sources so that
      // its change, too, replaces the tally and its earlier sums.
      const pricing = binderPricing(point);
      return { point, tally: new RowTally((rows) => this.valuation.getStats(rows, pricing)) };
    }),
  );

  protected readonly hasRoom = mediaSignal('>=sm');
  protected readonly featuredCard = toSignal(this.active.populatedFeaturedCard$);
  protected readonly figures = toSignal(
    combineLatest([
      toObservable(this.found),
      this.active.populatedCards$,
      // The Arena binder isn't stored, and so never has a selection.
      this.active.selection$.pipe(startWith({})),
      this.tally$,
    ]).pipe(
      debounceTime(STATS_PAUSE_MS),
      switchMap(async ([found, held, selection, { point, tally }]) => {
        const selected = selectedRows(held, selection);
        // A function, because bringing each found row up to date is needless while something is
        // selected. Signals read in here don't trigger a new count; that is left to the combined
        // sources.
        const unselected = () => found?.map((row) => this.view().entries.current(row)) ?? held;
        // The price point is returned along with the sums, so the template gets the two that
        // belong together even if the setting has changed since.
        return { point, stats: await tally.count(selected.length ? selected : unselected()) };
      }),
    ),
  );

  constructor() {
    addIcons({ book, chevronDown, share, shareSocial });
  }
}
