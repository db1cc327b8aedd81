/*
 * Lays out the first few cards as absolutely placed tiles in a panel that scrolls sideways.
 * `getCards` cuts the input to the limit, and the template pairs each card with the place of the
 * same index. A tap goes through `onCardClicked` into the `clicks` subject, which feeds the public
 * output. After rendering, an effect scrolls a centered stack to its middle.
 */
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  input,
  viewChild,
} from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import { CardBlockComponent } from '#cards/components';
import type { Card } from '#cards/core';
import { ScrollablePanelComponent } from '#ui';
import { DomEvents, type Nil, Numbers } from '#util';

/**
 * Fills the back row of four and the first three places of the front row.
 */
const DEFAULT_LIMIT = 7;

/** Top and left of each tile in pixels: a back row of four, then a front row between them. */
const PLACES = [
  [0, 0],
  [1, 156],
  [1, 314],
  [2, 470],
  [42, 78.5],
  [42, 236.5],
  [42, 391.5],
  [45, 546.5],
  [44, 701.5],
  [45, 854.5],
  [42, 1008.5],
];

/** A handful of cards in two staggered rows, as an eye-catcher. */
@Component({
  selector: 'qv-card-teaser',
  imports: [CardBlockComponent, ScrollablePanelComponent],
  template: `
    <qv-scrollable-panel>
      <div class="card-stack--container" [class]="justify() ? 'flex-' + justify() : ''">
        <div class="card-stack">
          @for (card of getCards(); track $index) {
            <qv-card-block
              button
              hoverEffect
              shadowEffect
              [class]="'card-instance card-instance--' + $index"
              [style.top.px]="places[$index]?.[0] ?? 0"
              [style.left.px]="places[$index]?.[1] ?? 0"
              [card]="card"
              [cursor]="clicks.observed"
              [imageFadeIn]="imageFadeIn()"
              (imageClicked)="onCardClicked(card)"
            />
          }
        </div>
      </div>
    </qv-scrollable-panel>
  `,
  styles: `
    :host {
      display: block;
      width: 100%;
      overflow-y: hidden;
    }
    :host(.ltr) {
      direction: ltr;
    }
    :host(.rtl) {
      direction: rtl;
    }
    .card-stack--container {
      display: flex;
      width: max-content;
      min-width: 100%;
      height: 100%;
    }
    .flex-center {
      justify-content: center;
    }
    .card-stack {
      position: relative;
      width: 625px;
      height: 244px;
      margin: 15px;
      padding-inline: 15px;
      direction: ltr;
      text-align: center;
    }
    .card-stack .card-instance {
      position: absolute;
    }
  `,
  host: { '[class.ltr]': 'direction() === "ltr"', '[class.rtl]': 'direction() === "rtl"' },
})
export class CardTeaserComponent {
  readonly cards = input<readonly Card[] | Nil>();
  readonly imageFadeIn = input(false, { transform: booleanAttribute });
  /**
   * Takes strings as well, since attributes deliver them: "3" gives 3, while "many" gives the
   * default of 7.
   */
  readonly limit = input(DEFAULT_LIMIT, {
    transform: (limit: unknown) => Numbers.ensureInteger(limit, DEFAULT_LIMIT),
  });
  /** With "center" the middle of the stack shows, also where the stack is wider than the teaser. */
  readonly justify = input<string | Nil>();
  readonly direction = input<'default' | 'ltr' | 'rtl'>('default');

  /**
   * A subject and not a plain output, because the template reads `observed`: the tiles get a
   * cursor only while a parent listens to `cardClicked`.
   */
  protected readonly clicks = new Subject<Card>();
  readonly cardClicked = outputFromObservable(this.clicks);

  private readonly panel = viewChild.required(ScrollablePanelComponent);
  protected readonly places = PLACES;

  /**
   * A missing list counts as empty. There are 11 places, so with a higher limit the twelfth card
   * and those after it land at 0, 0.
   */
  readonly getCards = computed(() => (this.cards() ?? []).slice(0, this.limit()));

  constructor() {
    // Needs the rendered panel, so it can't run earlier. It runs again when `justify` changes.
    afterRenderEffect(() => {
      if (this.justify() === 'center') void this.scrollToMiddle();
    });
  }

  onCardClicked(card: Card, event?: Event): void {
    DomEvents.stopPropagation(event);
    this.clicks.next(card);
  }

  private async scrollToMiddle(): Promise<void> {
    const scroller = await this.panel().getScrollElement();
    // Half of what overflows: content 700 pixels wide in a view of 400 scrolls to 150. Where
    // everything fits, both widths are equal and the result is 0.
    scroller.scrollLeft = (scroller.scrollWidth - scroller.clientWidth) / 2;
  }
}

/**
 * An array, which Angular accepts within a component's `imports` just like a single class.
 */
export const CardTeaserModule = [CardTeaserComponent] as const;
