/*
 * Opens the viewer as a modal, notes the card as recently viewed, and hands the modal back to the
 * caller. The inputs travel through a child injector, so the component can inject them next to
 * everything the parent provides.
 */
import { Injector } from '@angular/core';
import { ModalSwipeOptions } from '#shell/frame';
import { getName } from '#cards/core';
import { RecentItemsService } from '#core';
import { ModalFactory } from '#platform';
import { CARD_VIEWER_INPUTS, type CardViewerInputs } from './card-viewer-options';
import { ModalCardImageViewerComponent } from './modal-card-image-viewer-component';

/** Resolves as soon as the modal begins to enter. */
export async function openCardViewer(
  inputs: CardViewerInputs,
  parent: Injector,
): Promise<HTMLIonModalElement> {
  const providers = [{ provide: CARD_VIEWER_INPUTS, useValue: inputs }];
  const modal = await parent.get(ModalFactory).create({
    ...ModalSwipeOptions.swipeToCloseOpts(),
    component: ModalCardImageViewerComponent,
    injector: Injector.create({ providers, parent }),
    cssClass: 'modal-large modal-transparent',
    mode: 'ios',
    htmlAttributes: { 'aria-label': getName(inputs.card) },
  });
  parent.get(RecentItemsService).addRecentlyViewedCard(inputs.card);
  // Not awaited, so the caller can work with the modal while it animates.
  void modal.present();
  return modal;
}
