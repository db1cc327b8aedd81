import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { book, chevronDown, share, shareSocial } from 'ionicons/icons';
import { combineLatest, debounceTime, switchMap } from 'rxjs';
import { DeckSummaryComponent } from '#cards/components';
import { CardValuationService, PriceService } from '#cards/core';
import { ActiveBinderService, sumQuantities } from '#collection/core';
import { CardImgUrlPipe } from '#core';
import { NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import { SyncPipe } from '#shell/services';
import { DebouncedClickDirective, ElapsedPipe, mediaSignal, TourStepDirective } from '#ui';
import { selectedRows } from '../selected-rows';
import { BinderTitleComponent } from './binder-title-component';
import type { BinderView } from './binder-view';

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
    SyncPipe,
    TourStepDirective,
  ],
  templateUrl: './binder-header-component.html',
  styleUrl: './binder-header-component.css',
})
export class BinderHeaderComponent {
  readonly view = input.required<BinderView>();

  private readonly active = inject(ActiveBinderService);
  private readonly valuation = inject(CardValuationService);
  private readonly shown = computed(() => this.view().results.visibleCards());

  protected readonly hasRoom = mediaSignal('>=sm');
  protected readonly featuredCard = toSignal(this.active.populatedFeaturedCard$);
  protected readonly figures = toSignal(
    combineLatest([
      toObservable(this.shown),
      this.active.populatedCards$,
      this.active.selection$,
      inject(PriceService).pricePoint$,
    ]).pipe(
      debounceTime(STATS_PAUSE_MS),
      switchMap(async ([shown = [], held, selection, point]) => {
        const selected = selectedRows(held, selection);
        const unselected = () =>
          this.view().searchActive() ? shown.map((row) => this.view().entries.current(row)) : held;
        const rows = (selected.length ? selected : unselected()).filter(
          ({ quantity }) => quantity > 0,
        );
        const stats = await this.valuation.getStats(rows, {
          detail: { default: false, point },
          useVariation: true,
        });
        return { stats, point, total: sumQuantities(rows) };
      }),
    ),
  );

  constructor() {
    addIcons({ book, chevronDown, share, shareSocial });
  }
}
