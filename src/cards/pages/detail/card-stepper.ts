/*
 * Turns requests for the previous or next card into navigation of the detail outlet. Both public
 * methods feed one subject, whose throttled output reaches a private step. That step reads the
 * active list, asks the helper for the neighbour and navigates to its route, with the list's id
 * and the new index in the query.
 */
import { computed, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params } from '@angular/router';
import { asyncScheduler, Subject, throttleTime } from 'rxjs';
import { NamedOutletService } from '#navigation';
import { CardListCursorService, detailsRoute } from '#cards/components';
import { CardListHelper } from '#cards/core';
import { Numbers } from '#util';
import { CardSegments } from './card-segments';

type Direction = -1 | 1;

/**
 * In milliseconds. With both edges on, the first request steps at once and the latest of the rest
 * steps when the interval ends, so five quick presses move two cards.
 */
const STEP_INTERVAL = 300;

/** Steps the detail page through the list from which it was opened. */
@Injectable()
export class CardStepper {
  private readonly helper = inject(CardListHelper);
  private readonly outlets = inject(NamedOutletService);
  private readonly route = inject(ActivatedRoute);
  private readonly segments = inject(CardSegments);
  private readonly list = toSignal(inject(CardListCursorService).selectActiveList$);
  private readonly steps = new Subject<Direction>();

  readonly hasCards = computed(() => this.helper.hasCards(this.list()));
  readonly hasPrev = computed(() => this.helper.hasPrevCard(this.list()));
  readonly hasNext = computed(() => this.helper.hasNextCard(this.list()));

  constructor() {
    this.steps
      .pipe(
        throttleTime(STEP_INTERVAL, asyncScheduler, { leading: true, trailing: true }),
        takeUntilDestroyed(),
      )
      .subscribe((direction) => this.step(direction));
  }

  listPrev(): void {
    this.steps.next(-1);
  }

  listNext(): void {
    this.steps.next(1);
  }

  private step(direction: Direction): void {
    const list = this.list();
    // Checked after the throttle, because the list may have changed while a trailing step waited.
    if (!list || !(direction < 0 ? this.hasPrev() : this.hasNext())) return;
    const card = direction < 0 ? this.helper.getPrevCard(list) : this.helper.getNextCard(list);
    const route = card && detailsRoute(card);
    if (!route) return;

    // An `activeIndex` of 4 gives `i` 5 going forward and 3 going back. The segment sent is the
    // one shown, which may differ from the one chosen.
    const { id, activeIndex, prop } = list;
    const queryParams: Params = {
      s: id,
      i: Numbers.isInteger(activeIndex) ? activeIndex + direction : null,
      ...(prop && { [prop]: card[prop] }),
      segment: this.segments.segment(),
      // Only the format is carried along: the list's page would run an old `q` again.
      format: this.route.snapshot.queryParams['format'],
    };
    void this.outlets.navigate(route, { queryParams });
  }
}
