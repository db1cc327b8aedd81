import { Component, computed, input, signal } from '@angular/core';
import { CardImgComponent } from '#cards/components';
import type { Card } from '#cards/core';
import { ScopedTimer } from '#ui';
import type { Nil } from '#util';

const PATIENCE_MILLIS = 2500;

/** The icon of a deck or binder. It stays empty for a while rather than flash the fallback image. */
@Component({
  selector: 'qv-list-thumbnail',
  imports: [CardImgComponent],
  template: `
    @if (isDue()) {
      <qv-card-img size="thumb" fadeIn [card]="card()" [cached]="cached()" />
    }
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      width: 90px;
      aspect-ratio: 90 / 67;
      overflow: hidden;
      border-radius: var(--q-round-m);
      background: var(--q-lifted);
      pointer-events: none;
    }
    qv-card-img {
      display: block;
      height: 100%;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class ListThumbnailComponent {
  /** The id of the list's featured card, if it has one. */
  readonly cardId = input<string | Nil>();
  /** That card's record, once it has arrived. */
  readonly card = input<Card | Nil>();
  readonly cached = input(false);

  private readonly hasWaited = signal(false);
  protected readonly isDue = computed(() => !this.cardId() || !!this.card() || this.hasWaited());

  constructor() {
    new ScopedTimer().start(PATIENCE_MILLIS, () => this.hasWaited.set(true));
  }
}
