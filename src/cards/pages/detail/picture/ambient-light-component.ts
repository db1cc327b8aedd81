/*
 * Paints a blurred thumbnail of the current card behind the page, as decoration that takes no
 * clicks and is hidden from screen readers. The list of lights is keyed by card id and face: when
 * that key changes, the loop creates a new image, which is lit once it has loaded, while the old
 * one fades out under its leaving class.
 */
import { Component, computed, inject } from '@angular/core';
import { CardImgComponent } from '#cards/components';
import { hasImages } from '#cards/core';
import { CardDetail } from '../card-detail';

/** The colour that the open card throws on the page: a small copy of its art, much blurred. */
@Component({
  selector: 'qv-ambient-light',
  imports: [CardImgComponent],
  template: `
    <!-- An element for each image, so that one light can fade into the next. -->
    @for (light of lights(); track light.card.id + light.face) {
      <qv-card-img
        #picture
        size="thumb"
        animate.leave="leaving"
        [class.lit]="picture.isLoaded()"
        [card]="light.card"
        [face]="light.face"
        [cached]="detail.cached()"
        [fallbackImage]="false"
      />
    }
  `,
  styles: `
    :host {
      position: absolute;
      inset: -60px -80px auto;
      height: 620px;
      pointer-events: none;
      transition: opacity var(--q-slow);
    }
    /* At night it is held back, or a white sky would outshine the name above it. */
    :host-context(.theme-default) {
      --strength: 1;
    }
    qv-card-img {
      position: absolute;
      inset: 0;
      opacity: 0;
      will-change: opacity;
      transition: opacity var(--q-slow);
    }
    /* On the image itself, where it is painted once and not for every frame of a fade. */
    qv-card-img ::ng-deep img {
      filter: blur(60px) saturate(1.7) brightness(var(--strength, 0.62));
      mask: linear-gradient(black 35%, transparent 96%);
    }
    .lit:not(.leaving) {
      opacity: var(--q-ambient);
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class AmbientLightComponent {
  protected readonly detail = inject(CardDetail);

  /**
   * An array of none or one, as it is the loop that swaps elements by key. If face 1 has no images
   * according to hasImages, the light stays with face 0; the key is then unchanged and no fade
   * runs.
   */
  protected readonly lights = computed(() => {
    const card = this.detail.current();
    const face = this.detail.faceNumber();
    return card ? [{ card, face: hasImages(card, { face }) ? face : 0 }] : [];
  });
}
