import { Service } from '@angular/core';
import type { Binder } from '#collection/core';
import { ListPickerOpener, type ListPickerOutcome } from '#decks/picker';
import type { BinderPickerOptions } from './binder-picker-options';

/** Asks the user for one of their binders. The dialog's code is loaded on first use. */
@Service()
export class BinderPickerService {
  private readonly opener = new ListPickerOpener<Binder>(
    'binder',
    () => import('./modal-binder-picker-component').then((m) => m.ModalBinderPickerComponent),
    ({ type }) => type,
  );

  /** A binder was chosen only if the outcome has `selected`. Fails while a picker is open. */
  chooseBinder(options: BinderPickerOptions = {}): Promise<ListPickerOutcome<Binder>> {
    return this.opener.open(options);
  }
}

export const BinderPickerModule = [BinderPickerService];
