/*
 * Shows the images of a card that arrives over the bridge, and follows the overlay's opacity and
 * zoom settings. Each subscription writes to a signal, and the template redraws from these. For a
 * card placed on the right the row is reversed, so that its first face stands at the right edge.
 */
import { Component, computed, inject, signal } from '@angular/core';
import type { Card } from '#cards/core';
import { CardImageUrls } from '#core';
import { ArenaController, percentOf } from '#desktop/core';
import { TransparentPage } from './transparent-page';

/** The card window: both faces of the card that the pointer rests on in the overlay. */
@Component({
  selector: 'app-arena-overlay-card',
  template: `
    <div [class.right]="alignRight()" [style.opacity]="opacity()" [style.zoom]="zoom()">
      @for (face of faces(); track face.url) {
        <img decoding="async" [src]="face.url" [alt]="face.name" />
      }
    </div>
  `,
  styles: `
    div {
      display: flex;
    }

    .right {
      flex-direction: row-reverse;
    }

    img {
      box-sizing: border-box;
      flex: none;
      width: 300px;
      max-width: none;
      height: 425px;
      margin: 0 15px 15px 0;
      border: 1px solid #000;
      border-radius: 15px;
    }

    .right img:first-child {
      margin-right: 0;
    }
  `,
})
export class ArenaOverlayCardPage extends TransparentPage {
  private readonly controller = inject(ArenaController);
  private readonly card = signal<Card | null>(null);

  protected readonly alignRight = signal(false);
  protected readonly opacity = signal(1);
  protected readonly zoom = signal(0.8);
  /**
   * At most two faces are used, and one without an image address is left out. Without a card the
   * list is empty and the window shows nothing.
   */
  protected readonly faces = computed(() =>
    (this.card()?.card_faces ?? []).slice(0, 2).flatMap(({ name = '' }, index) => {
      const url = CardImageUrls.getImageURL(this.card(), index, 'normal');
      return url ? { url, name } : [];
    }),
  );

  protected start(): void {
    this.follow(this.bridge.on<(Card & { position?: string }) | null>('card'), (card) => {
      console.log('Card data received', card?.name);
      this.card.set(card ?? null);
      // An empty message clears the card but leaves the alignment as it was for the last one.
      if (card) this.alignRight.set(card.position === 'right');
    });
    this.follow(this.controller.onOverlayOpacityChanged(), (value) => {
      // The style wants a fraction, so 75 percent becomes 0.75. The zoom below is scaled in the
      // same way.
      this.opacity.set(percentOf(value, 100) / 100);
      console.log('overlay opacity level changed', this.opacity());
    });
    this.follow(this.controller.onOverlayZoomChanged(), (value) => {
      this.zoom.set(percentOf(value) / 100);
      console.log('overlay zoom level changed', this.zoom());
    });
  }
}
