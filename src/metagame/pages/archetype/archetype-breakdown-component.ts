/*
 * Draws the card groups that `ArchetypeView` supplies, letting them appear one by one on a timer.
 * A click on a card goes to `ArchetypeCursor`, whose selected id in turn dims that card here. A
 * click on a group header is only passed on to the parent. When the top cards fail to load, the
 * retry button asks the view to load them again.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { interval, map, startWith, switchMap, take } from 'rxjs';
import {
  CardBlockComponent,
  CardGroupHeaderComponent,
  CardPriceComponent,
} from '#cards/components';
import { FixedPipe, RequestFailedComponent } from '#ui';
import { ArchetypeCursor } from './archetype-cursor';
import { ArchetypeView } from './archetype-view';

/**
 * With five groups, the first appears after 100 ms and the last after 500 ms.
 */
const GROUP_INTERVAL_MS = 100;

/** Every card that decks of the archetype play, with how many of them play how many copies. */
@Component({
  selector: 'app-archetype-breakdown',
  imports: [
    CardBlockComponent,
    CardGroupHeaderComponent,
    CardPriceComponent,
    FixedPipe,
    RequestFailedComponent,
  ],
  template: `
    @if (view.topCards.hasFailed()) {
      <qv-request-failed compact (retry)="view.retry()" />
    }
    @for (group of groups(); track group.name) {
      <section>
        <qv-card-group-header
          separator
          button
          [group]="group"
          [showQuantity]="false"
          (click)="headerClicked.emit()"
        />
        @for (card of group.cards; track card.oracle_id) {
          <figure>
            <qv-card-block
              imageFadeIn
              hoverEffect
              shadowEffect
              button
              [class.dimmed]="card.oracle_id === cursor.selectedId()"
              [card]="card"
              [size]="mobile() ? 'small' : 'medium'"
              (imageClicked)="cursor.openCardDetails(card)"
            />
            <figcaption>
              <div>
                <b>{{ card.quantity | fixed: { precision: 1, required: true } }}</b> in
                <b>{{ card.percent }}%</b> of decks
              </div>
              <div class="prices">
                <qv-card-price summary="lowest" point="usd" [card]="card" /> –
                <qv-card-price summary="average" point="usd" [card]="card" /> |
                <qv-card-price summary="lowest" point="tix" [card]="card" />
              </div>
            </figcaption>
          </figure>
        }
      </section>
    }
  `,
  styleUrl: './archetype-breakdown-component.css',
  host: { '[class.mobile]': 'mobile()' },
})
export class ArchetypeBreakdownComponent {
  readonly mobile = input(false);
  readonly headerClicked = output();

  /**
   * This component provides neither the cursor nor the view itself, so it shares the instances of
   * the injector above it, and with them the selection and the loaded data.
   */
  protected readonly cursor = inject(ArchetypeCursor);
  protected readonly view = inject(ArchetypeView);

  /** Groups are drawn one after another, so that a hundred images don't hold up the first screen. */
  private readonly revealed = toSignal(
    toObservable(computed(() => this.view.topCardGroups().length)).pipe(
      switchMap((count) =>
        interval(GROUP_INTERVAL_MS).pipe(
          take(count),
          map((at) => at + 1),
          startWith(0),
        ),
      ),
    ),
    { initialValue: 0 },
  );
  /**
   * The timer depends on the number of groups alone. When that changes, the count starts again
   * from 0; a new list of the same length keeps the count and is replaced in place. A count beyond
   * the end of the list does no harm, as `slice` stops there.
   */
  protected readonly groups = computed(() => this.view.topCardGroups().slice(0, this.revealed()));
}
