import { Component, computed, input, output } from '@angular/core';
import { CardImgComponent, CardNameComponent, CardSymbolComponent } from '#cards/components';
import type { CardLike } from '#cards/core';

/** What shows of a card under the next one of its stack. Children take the place of the cost. */
@Component({
  selector: 'qv-card-spine',
  imports: [CardImgComponent, CardNameComponent, CardSymbolComponent],
  template: `
    <qv-card-img
      aria-hidden="true"
      size="art_crop"
      fadeIn
      [card]="card()"
      [face]="card().details?.face"
      [cached]="cached()"
    />
    <button type="button" [attr.aria-current]="selected() || null" (click)="opened.emit()">
      <span class="count" [class.short]="short()">{{ count() }}</span>
      <qv-card-name class="q-cut" shorten [card]="card()" />
      <qv-card-symbol [interpolate]="cost()" [size]="14" />
    </button>
    <div class="controls"><ng-content /></div>
  `,
  styleUrl: './card-spine-component.css',
  host: { '[class.selected]': 'selected()', '[class.invalid]': 'invalid()' },
})
export class CardSpineComponent {
  readonly card = input.required<CardLike>();
  readonly cached = input(false);
  readonly count = input<number | null>(null);
  /** The user doesn't own enough copies. */
  readonly short = input(false);
  readonly selected = input(false);
  readonly invalid = input(false);
  readonly opened = output();

  /** Of the first half alone, like the name: there is no room for both. */
  protected readonly cost = computed(() => this.card().mana_cost?.split(' // ')[0]);
}
