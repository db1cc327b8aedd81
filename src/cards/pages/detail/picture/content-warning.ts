import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CardsQuery, CardsService } from '#cards/core';
import { ignoreCancel, PromptsService } from '#ui';
import { CardDetail } from '../card-detail';

/** Covers the image of a card that carries a warning, until the user chooses to see it. */
@Injectable()
export class ContentWarning {
  private readonly card = inject(CardDetail).card;
  private readonly cards = inject(CardsService);
  private readonly prompts = inject(PromptsService);

  /** The user's choice to show or hide this card. A new record of the same card keeps it. */
  private readonly choice = linkedSignal<string | undefined, 'cover' | 'show' | null>({
    source: computed(() => this.card()?.id),
    computation: () => null,
  });

  readonly isOffOnDevice = toSignal(inject(CardsQuery).selectRemoveContentWarnings$);
  readonly warning = computed(() =>
    this.card()?.annotations?.find(({ type }) => type === 'censor'),
  );
  /** The card's other annotations. */
  readonly notes = computed(
    () => this.card()?.annotations?.filter(({ type }) => type !== 'censor') ?? [],
  );
  readonly isCovered = computed(
    () => !!this.warning() && (this.choice() ? this.choice() === 'cover' : !this.isOffOnDevice()),
  );

  removeBlur(): void {
    this.choice.set('show');
  }

  blurTemporarily(): void {
    this.choice.set('cover');
  }

  /** Switches the warnings of all cards off on this device, or on again. */
  removeBlurPermanently(remove: boolean): Promise<unknown> {
    if (!remove) {
      this.switchOff(false);
      return this.prompts.notifyMessage({ header: 'Content warnings enabled.' });
    }
    return this.prompts
      .verifyProceed({
        header: 'Remove warnings?',
        subHeader:
          'Content warnings will not be displayed on ANY cards on this device. ' +
          'This can be re-enabled here, or in Account -> Cards & prices.',
      })
      .then(() => this.switchOff(true), ignoreCancel);
  }

  private switchOff(off: boolean): void {
    this.cards.removeContentWarnings(off);
    this.choice.set(null);
  }
}
