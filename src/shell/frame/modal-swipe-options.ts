import type { ModalOptions } from '@ionic/core/components';

export type SwipeToCloseOptions = Omit<ModalOptions, 'component'>;

const CARD_FROM = 767.9;

export class ModalSwipeOptions {
  /** Options for a modal that can be swiped away: a sheet on small screens, otherwise a card. */
  static swipeToCloseOpts({ swipeEnabled }: { swipeEnabled?: boolean } = {}): SwipeToCloseOptions {
    const swipes = swipeEnabled !== false;
    const base = { animated: true, backdropDismiss: true, showBackdrop: true, canDismiss: true };
    if (Math.min(innerWidth, innerHeight) < CARD_FROM) {
      const stops = swipes && { breakpoints: [0, 1], initialBreakpoint: 1, backdropBreakpoint: 0 };
      return { ...base, ...stops, handle: false, cssClass: 'modal-full-height' };
    }
    // Only a card that has a presenting element can be swiped. That element shrinks behind the
    // card, so it is one that is not on the page.
    if (swipes) return { ...base, presentingElement: document.createElement('div') };
    return { ...base, handle: false };
  }
}
