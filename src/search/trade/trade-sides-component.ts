/*
 * Shows the active trade in two columns, one section per participant, with a hint line below. The
 * streams of ActiveTradeService become signals, and sides joins them by the participant's
 * targetId, the key of both the binder map and the entry map. An entry is drawn only once records
 * holds a card under its id, so entries can be known before they appear. A tap hands the trade,
 * the participant, the entry and the price controls template to TradeActions, and the edits come
 * back through the same streams.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { delay } from 'rxjs';
import { CardGroupHeaderComponent } from '#cards/components';
import { mediaSignal } from '#ui';
import { ActiveTradeService } from './active-trade-service';
import { EntryPriceControlsComponent } from './entry-price-controls-component';
import { TRADE_SIDES } from './trade';
import { TradeActions } from './trade-actions';
import { TradeEntryComponent } from './trade-entry-component';

const HINT_DELAY_MS = 1000;

/** The two sides of the active trade, next to each other. A tap on an entry edits it. */
@Component({
  selector: 'qv-trade-sides',
  imports: [CardGroupHeaderComponent, EntryPriceControlsComponent, TradeEntryComponent],
  template: `
    @if (trade(); as trade) {
      @for (side of sides(); track side.participant.targetId; let mirrored = $odd) {
        <section [attr.aria-label]="side.name">
          <qv-card-group-header separator [label]="side.name" />
          @for (entry of side.entries; track entry.refId) {
            @if (records()?.[entry.id]; as card) {
              <qv-trade-entry
                [entry]="entry"
                [card]="card"
                [mirrored]="mirrored"
                [narrow]="narrow()"
                (tap)="
                  actions.tradeItemClicked(trade, side.participant, entry, cardDetailsEditTemplate)
                "
              />
            }
          }
        </section>
      }
      <p>{{ hint() }}</p>
    }
    <ng-template #cardDetailsEditTemplate let-edit="edit">
      <qv-entry-price-controls [edit]="edit" />
    </ng-template>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      align-content: start;
      column-gap: min(2vw, var(--q-6));
    }
    p {
      grid-column: 1 / -1;
      min-height: 1lh;
      margin: var(--q-5) var(--q-4);
      color: var(--q-text-2);
      font-size: var(--q-type-control);
      text-align: center;
    }
  `,
})
export class TradeSidesComponent {
  /** What to tell the user while the trade has no entries. */
  readonly emptyHint = input.required<string>();

  private readonly active = inject(ActiveTradeService);
  protected readonly actions = inject(TradeActions);
  protected readonly narrow = mediaSignal('<375px');
  protected readonly trade = toSignal(this.active.trade$);
  protected readonly records = toSignal(this.active.populationById$);
  private readonly binders = toSignal(this.active.bindersById$);
  private readonly entries = toSignal(this.active.cardsByBinderId$);
  /**
   * The delay holds each value for a second, so the hint also lags when the last entry goes. Until
   * the first value arrives the signal is undefined, which hint tells apart from false.
   */
  private readonly hasEntries = toSignal(this.active.hasEntries$.pipe(delay(HINT_DELAY_MS)));

  /**
   * Joins the participants with names and entries that may arrive later. A missing or empty binder
   * name falls back by position, so a nameless second binder reads Receiving. Without a trade the
   * list is empty.
   */
  protected readonly sides = computed(() =>
    (this.trade()?.participants ?? []).map((participant, position) => ({
      participant,
      name: this.binders()?.[participant.targetId]?.name || TRADE_SIDES[position],
      entries: this.entries()?.[participant.targetId] ?? [],
    })),
  );
  protected readonly hint = computed(() => {
    // Blank while unknown, so that a trade still loading is not called empty.
    if (this.hasEntries() === undefined) return '';
    return this.hasEntries()
      ? 'TIP: Tap entries to choose version, adjust quantity, foiling, or price.'
      : this.emptyHint();
  });
}
