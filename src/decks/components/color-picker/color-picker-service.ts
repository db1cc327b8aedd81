/*
 * Opens the palette modal and turns the way it closes into a promise. The options reach the
 * component through an injector made for each call, whose parent is the service's own.
 */
import { inject, Injector, Service } from '@angular/core';
import { ModalFactory } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import {
  COLOR_PICKER_OPTIONS,
  type ColorPickerOptions,
  ModalColorPickerComponent,
} from './modal-color-picker-component';
import { type ColorPair, isValidColor } from './tag-colors';

@Service()
export class ColorPickerService {
  private readonly modals = inject(ModalFactory);
  private readonly injector = inject(Injector);

  /** Opens the colour picker. Resolves to nothing if the user closes it. */
  async chooseColor(options: ColorPickerOptions = {}): Promise<ColorPair | undefined> {
    const providers = [{ provide: COLOR_PICKER_OPTIONS, useValue: options }];
    const modal = await this.modals.create({
      ...ModalSwipeOptions.swipeToCloseOpts(),
      component: ModalColorPickerComponent,
      injector: Injector.create({ providers, parent: this.injector }),
      htmlAttributes: { 'aria-label': options.title ?? 'Choose a color' },
    });
    // The dismissal is listened for before the modal is presented, so even a very early close is
    // caught. Closing without a choice gives no data, which the check below turns into undefined.
    const [{ data }] = await Promise.all([modal.onDidDismiss<ColorPair>(), modal.present()]);
    return isValidColor(data) ? data : undefined;
  }
}
