import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { distinctUntilChanged, map } from 'rxjs';
import { CardListCursorService } from '#cards/components';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { CardDetail } from './card-detail';

const SEGMENTS = ['general', 'details', 'versions', 'rulings', 'synergy'] as const;

export type CardSegment = (typeof SEGMENTS)[number];

/** Which segments the detail page offers, and which of them it shows. */
@Injectable()
export class CardSegments {
  private readonly detail = inject(CardDetail);
  private readonly access = inject(AccessService);
  private readonly list = toSignal(inject(CardListCursorService).selectActiveList$);
  private readonly chosen = signal<CardSegment>('general');

  /** Whether a deck or a binder has lent the page the details of its entry. */
  readonly contentDetailsAttached = signal(false);

  private readonly hasDetails = computed(() => {
    const id = this.detail.current()?.id;
    return (
      this.contentDetailsAttached() &&
      !!id &&
      id === this.list()?.lastCard?.id &&
      this.access.can(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS)
    );
  });

  readonly offered = computed(() =>
    SEGMENTS.filter((segment) => segment !== 'details' || this.hasDetails()),
  );
  readonly segment = computed(() =>
    this.offered().includes(this.chosen()) ? this.chosen() : 'general',
  );

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('segment')?.trim().toLowerCase()),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((name) => this.setSegment(name));
  }

  /** Other names are passed over: the pages of all outlets share the one query parameter. */
  setSegment(name: unknown): void {
    const segment = SEGMENTS.find((known) => known === name);
    if (segment) this.chosen.set(segment);
  }
}
