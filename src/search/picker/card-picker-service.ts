/*
 * Opens the card picker as a modal and resolves with what the user chose. `chooseCardVersion` just
 * narrows the props and goes through `chooseCard`, so both share the `isOpen` flag and the
 * tracking. The props reach the dialog through an injector created for that one opening.
 */
import { inject, Injector, Service } from '@angular/core';
import { AlreadyOpenError, PlatformService, TrackingService } from '#core';
import { ModalFactory } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import type { Nil } from '#util';
import { CARD_PICKER_PROPS, type CardPickerProps } from './card-picker-props';
import type { CardPickerResult } from './card-picker-result';
import { pickerTitle } from './picker-rules';

const CATEGORY = 'card-picker';

/** An empty record after the close button, and nothing after a swipe, the backdrop or Back. */
export type CardPickerOutcome = Partial<CardPickerResult> | undefined;

/** Opens the card picker, one at a time. The dialog's code is loaded on first use. */
@Service()
export class CardPickerService {
  private readonly injector = inject(Injector);
  private readonly modals = inject(ModalFactory);
  private readonly platform = inject(PlatformService);
  private readonly tracking = inject(TrackingService);
  private isOpen = false;

  async chooseCard(props: CardPickerProps = {}): Promise<CardPickerOutcome> {
    // Thrown before the `try`, so that a refused call doesn't run the `finally` and clear the flag
    // of the picker that is open.
    if (this.isOpen) throw new AlreadyOpenError('Card picker modal already active.');
    // Set before the first `await`, so a second call is refused even while the dialog's code is
    // loading.
    this.isOpen = true;
    try {
      const modal = await this.createModal({ ...props });
      this.track('card-picker-show', this.platform.getMode());
      // Listening for the dismissal starts before the modal is presented, so even a very early one
      // is noticed.
      const [{ data }] = await Promise.all([
        modal.onDidDismiss<CardPickerOutcome>(),
        modal.present(),
      ]);
      if (data?.selected) this.track('card-selected', data.selected.name);
      return data ?? undefined;
    } finally {
      // Also runs when loading or presenting fails, as the picker could otherwise not be opened
      // again.
      this.isOpen = false;
    }
  }

  /** Lets the user choose among the printings of one card. */
  async chooseCardVersion(
    oracleId: string | Nil,
    props: CardPickerProps = {},
  ): Promise<CardPickerOutcome> {
    if (!oracleId?.trim()) throw new Error('oracle_id must be provided to select card version.');
    // What follows the spread overrides the caller's props, and `opts` is replaced rather than
    // merged. The title is the exception: the caller's is kept unless it is empty.
    return this.chooseCard({
      ...props,
      opts: { oracle_id: oracleId, unique: false },
      searchPlaceholder: 'Find / filter version',
      searchProperty: 'set_name',
      searchSet: true,
      title: props.title || 'Select new version',
    });
  }

  private async createModal(props: CardPickerProps): Promise<HTMLIonModalElement> {
    const { ModalCardPickerComponent } = await import('./modal-card-picker-component');
    const providers = [{ provide: CARD_PICKER_PROPS, useValue: props }];
    // The child injector adds the props and leaves other lookups to this service's injector.
    return this.modals.create({
      ...ModalSwipeOptions.swipeToCloseOpts(),
      cssClass: 'modal-tall',
      component: ModalCardPickerComponent,
      injector: Injector.create({ providers, parent: this.injector }),
      htmlAttributes: { 'aria-label': pickerTitle(props) },
    });
  }

  private track(event: string, label: string): void {
    void this.tracking.track(event, { category: CATEGORY, label });
  }
}

export const CardPickerModule = [CardPickerService];
