/*
 * Loads and shows a picker modal, waits for its dismissal and returns what it was dismissed with.
 * The options reach the modal's component through a child injector, and showing and choosing are
 * both tracked.
 */
import { inject, Injector, type Type } from '@angular/core';
import { AlreadyOpenError, PlatformService, TrackingService } from '#core';
import { ModalFactory } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import { type Nil, Strings } from '#util';
import {
  LIST_PICKER_OPTIONS,
  type ListPickerOptions,
  type ListPickerOutcome,
} from './list-picker-options';

/** Opens the modal of a deck or binder picker, one at a time. Needs an injection context. */
export class ListPickerOpener<List> {
  private readonly injector = inject(Injector);
  private readonly modals = inject(ModalFactory);
  private readonly platform = inject(PlatformService);
  private readonly tracking = inject(TrackingService);
  /**
   * Belongs to the instance, so the limit of one open modal holds only for callers that share an
   * opener.
   */
  private isOpen = false;

  /** @param labelOf Gives the analytics label of a chosen list. */
  constructor(
    private readonly noun: 'deck' | 'binder',
    private readonly loadComponent: () => Promise<Type<unknown>>,
    private readonly labelOf: (list: List) => string | Nil,
  ) {}

  async open(options: ListPickerOptions<List>): Promise<ListPickerOutcome<List>> {
    const { noun } = this;
    if (this.isOpen)
      throw new AlreadyOpenError(`${Strings.capitalizeFirst(noun)} picker modal already active.`);
    // Set before the first await, so a second call is refused even while the component is still
    // loading.
    this.isOpen = true;
    try {
      const modal = await this.createModal(options);
      this.track(`${noun}-picker-show`, this.platform.getMode());
      // Listens for the dismissal before presenting, so that an early one is not missed.
      const [{ data }] = await Promise.all([
        modal.onDidDismiss<ListPickerOutcome<List>>(),
        modal.present(),
      ]);
      // Closing without a choice yields data without a selected list, and then no selection is
      // tracked.
      if (data?.selected) this.track(`${noun}-selected`, this.labelOf(data.selected));
      return data ?? undefined;
    } finally {
      // Runs after failures too; otherwise one failed load would block every later call.
      this.isOpen = false;
    }
  }

  private async createModal(options: ListPickerOptions<List>): Promise<HTMLIonModalElement> {
    const providers = [{ provide: LIST_PICKER_OPTIONS, useValue: options }];
    return this.modals.create({
      ...ModalSwipeOptions.swipeToCloseOpts(),
      cssClass: 'modal-tall',
      component: await this.loadComponent(),
      injector: Injector.create({ providers, parent: this.injector }),
      htmlAttributes: { 'aria-label': options.title ?? `Choose a ${this.noun}` },
    });
  }

  private track(event: string, label: string | Nil): void {
    // Not awaited, so tracking does not delay the picker.
    void this.tracking.track(event, { category: `${this.noun}-picker`, label: label ?? undefined });
  }
}
