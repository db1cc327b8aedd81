import { Component, computed, input } from '@angular/core';
import { type CardLike, isArenaOnly } from '#cards/core';
import { CARD_ASSETS } from '../shared';
import { SetImgComponent } from './set-img-component';

/** The Arena logo before the name of a card that exists only there or was rebalanced ("A-…"). */
@Component({
  selector: 'qv-digital-logo',
  imports: [SetImgComponent],
  template: `
    @if (isDigital()) {
      <qv-set-img rarity="mythic" [url]="logo" [size]="size()" />
    }
  `,
  styles: 'qv-set-img { margin-inline-end: var(--q-1); }',
})
export class DigitalLogoComponent {
  readonly card = input.required<CardLike>();
  readonly size = input(16);

  protected readonly logo = CARD_ASSETS.arenaLogo;
  protected readonly isDigital = computed(
    () => isArenaOnly(this.card()) || !!this.card().name?.includes('A-'),
  );
}
