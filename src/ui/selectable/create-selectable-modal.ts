/*
 * Builds the dialog of a select box through the modal factory. Style, animations and label are
 * read once, at the call, while the field itself is handed over, so the dialog works on its live
 * state. The caller presents it.
 */
import type { Injector } from '@angular/core';
import { ModalFactory } from '#platform';
import type { SelectableComponent } from './selectable-component';
import { SelectableModalComponent } from './selectable-modal-component';

export function createSelectableModal<T>(
  selectComponent: SelectableComponent<T>,
  injector: Injector,
): Promise<HTMLIonModalElement> {
  return injector.get(ModalFactory).create({
    component: SelectableModalComponent,
    componentProps: { selectComponent },
    cssClass: ['selectable-modal', selectComponent.modalCssClass()],
    backdropDismiss: selectComponent.shouldBackdropClose(),
    enterAnimation: selectComponent.modalEnterAnimation(),
    leaveAnimation: selectComponent.modalLeaveAnimation(),
    htmlAttributes: { 'aria-label': selectComponent.label() || 'Select' },
  });
}
