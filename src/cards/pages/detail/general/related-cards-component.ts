/*
 * Shows two lists under a card: the parts named in its own record and the cards recommended for it
 * by the search client. Both come from the same pipeline, which turns the card input into a signal
 * of cards, and differ only in the loader handed to it. A group whose signal is still undefined or
 * holds an empty list renders neither heading nor rows.
 */
import { Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { distinctUntilKeyChanged, map, type Observable, startWith, switchMap, timer } from 'rxjs';
import { CardListItemComponent, CardViewerService } from '#cards/components';
import { type Card, CardPopulater, CardSearchClient } from '#cards/core';
import { PreferencesService } from '#core';
import { CardDetail } from '../card-detail';

/** Cards that are only stepped over cause no requests. */
const QUIET_TIME = 100;
/**
 * Asked for before the card itself is filtered out, so fewer than five can end up on the page.
 */
const RECOMMENDATIONS = 5;

/** The tokens and partners of a card, and the cards that are often played with it. */
@Component({
  selector: 'qv-related-cards',
  imports: [CardListItemComponent],
  template: `
    @for (group of groups; track group.title) {
      @if (group.cards()?.length) {
        <h3 class="divider">{{ group.title }}</h3>
        <div class="rows">
          @for (related of group.cards(); track related.id) {
            <qv-card-list-item
              button
              [card]="related"
              [cached]="detail.cached()"
              [lines]="$last ? 'none' : null"
              (click)="viewer.viewFullImage(related)"
            />
          }
        </div>
      }
    }
  `,
  styleUrl: '../section.css',
})
export class RelatedCardsComponent {
  private readonly populater = inject(CardPopulater);
  private readonly client = inject(CardSearchClient);
  private readonly preferences = inject(PreferencesService);
  protected readonly viewer = inject(CardViewerService);
  protected readonly detail = inject(CardDetail);

  readonly card = input.required<Card>();

  /**
   * Must stand after the card input: forEachCard reads this.card while this field is being
   * initialised, which is also when toObservable and toSignal find their injection context.
   */
  protected readonly groups = [
    { title: 'Related cards:', cards: this.forEachCard((card) => this.partsOf(card)) },
    { title: 'Frequently played with:', cards: this.forEachCard((card) => this.playedWith(card)) },
  ];

  /**
   * A new id cancels the wait or the request for the previous card, and startWith empties the list
   * at once so that no old cards stay under a new one. With cards A, B and C arriving 40 ms apart,
   * load runs for C alone, 100 ms after C came. A new record with the same id loads nothing again.
   */
  private forEachCard(load: (card: Card) => Observable<Card[]>) {
    return toSignal(
      toObservable(this.card).pipe(
        distinctUntilKeyChanged('id'),
        switchMap((card) =>
          timer(QUIET_TIME).pipe(
            switchMap(() => load(card)),
            // A card lists itself among its parts, at times as another printing.
            map((cards) => cards.filter(({ oracle_id }) => oracle_id !== card.oracle_id)),
            startWith([]),
          ),
        ),
      ),
    );
  }

  private partsOf({ all_parts }: Card): Observable<Card[]> {
    return this.populater.populate(all_parts?.map(({ id }) => id));
  }

  /**
   * The preferences are read at the time of the request, so a later change to them doesn't reload
   * the list. The fixed options are spread last and win over the same keys among the preferences.
   */
  private playedWith({ oracle_id }: Card): Observable<Card[]> {
    const preferred = this.client.parsePreferences(this.preferences.preferences());
    const options = { ...preferred, games: 'paper', unique: true, limit: RECOMMENDATIONS };
    return this.client
      .getRecommendedCards([oracle_id], null, 1, options)
      .pipe(map(({ docs }) => docs));
  }
}
