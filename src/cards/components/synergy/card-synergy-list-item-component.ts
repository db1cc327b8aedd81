/*
 * Shows the cards of one synergy as rows beside a button with its signed score. The synergy comes
 * in whole, and the card it was looked up for is filtered out before the rows are drawn. Clicks
 * leave through emitters, whose `observed` flag also decides whether a row acts as a button and
 * whether the score can be pressed.
 */
import { Component, computed, EventEmitter, input, Output } from '@angular/core';
import type { Card, CardLike, CardSynergy } from '#cards/core';
import { DebouncedClickDirective } from '#ui';
import type { Nil } from '#util';
import { CardListItemComponent } from '../row';

/** The cards of one synergy, with its score. */
@Component({
  selector: 'qv-card-synergy-list-item',
  imports: [CardListItemComponent, DebouncedClickDirective],
  template: `
    <div class="cards">
      @for (card of cards(); track card.oracle_id) {
        <qv-card-list-item
          name="name"
          [card]="card"
          [button]="cardClicked.observed"
          [lines]="card === synergy().cards?.at(-1) ? 'none' : lines()"
          (click)="cardClicked.emit(card)"
          (imageClicked)="cardImageClicked.emit(card)"
        />
      }
    </div>
    <button
      type="button"
      class="score"
      [attr.aria-label]="'Score ' + sign() + score()"
      [disabled]="!scoreClicked.observed"
      (debouncedClick)="scoreClicked.emit(synergy())"
    >
      {{ sign() }}<b>{{ score() }}</b>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    .cards {
      flex: 0 1 calc(100% - 29px);
      min-width: 0;
    }
    .score {
      flex: none;
      min-height: 44px;
      margin-inline-end: var(--qv-margin-end, 5px);
      padding: 0 var(--q-2);
      border-radius: var(--q-round-m);
      background: none;
      color: var(--q-text);
      font: inherit;
      white-space: nowrap;
      transition: background var(--q-fast);
    }
    .score:enabled:hover {
      background: var(--q-lifted);
      cursor: pointer;
    }
  `,
})
export class CardSynergyListItemComponent {
  readonly synergy = input.required<CardSynergy>();
  /** The card whose synergies are listed; it is left out. */
  readonly source = input<CardLike | Nil>();
  readonly lines = input('none');
  // Emitters, since only they tell whether somebody listens.
  @Output() readonly cardClicked = new EventEmitter<Card>();
  @Output() readonly cardImageClicked = new EventEmitter<Card>();
  /**
   * Carries the whole synergy, not just the number. The score button is disabled while nobody
   * listens here.
   */
  @Output() readonly scoreClicked = new EventEmitter<CardSynergy>();

  /**
   * Compares by `oracle_id`, so another printing of the source card is left out too. Without a
   * source, cards that have an id all stay; a synergy without cards gives an empty list.
   */
  protected readonly cards = computed(
    () => this.synergy().cards?.filter((card) => card.oracle_id !== this.source()?.oracle_id) ?? [],
  );
  /**
   * Only the plus has to be added, because a negative number brings its own minus: 3 is shown as
   * "+3.0", 0 as "+0.0" and -1.5 as "-1.5".
   */
  protected readonly sign = computed(() => (this.synergy().score >= 0 ? '+' : ''));
  protected readonly score = computed(() => this.synergy().score.toFixed(1));
}

export const CardSynergyListItemModule = [CardSynergyListItemComponent] as const;
