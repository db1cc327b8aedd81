import { Component, DestroyRef, inject, viewChild } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { MenuController } from '@ionic/angular/menu-controller';
import { PortalOutletComponent } from './portal-outlet-component';

/** Ionic's mark of a modal that lets the focus leave it. */
export const NO_FOCUS_TRAP_CLASS = 'ion-disable-focus-trap';

/**
 * The page of a modal that shows the content of a portal slot, and closes when it loses it. The
 * content stays in view while the modal slides away, unless another outlet asks for it.
 */
@Component({
  selector: 'qv-modal-detail-outlet',
  imports: [PortalOutletComponent],
  template: `<qv-portal-outlet
    label="mdc-modal-outlet"
    autoAttach
    [slot]="id"
    (detached)="contentOutletAttached(false)"
  />`,
  host: { class: 'ion-page' },
})
export class ModalDetailOutletComponent {
  /** The slot to show. The modal assigns this and `closeMenu` from its `componentProps`. */
  id = '';
  /** Switches the start menu off while the modal is open. */
  closeMenu = false;

  private readonly outlet = viewChild.required(PortalOutletComponent);
  private readonly dialog = inject(IonModalToken);
  private readonly menus = inject(MenuController);
  private isDismissing = false;

  constructor() {
    const listening = new AbortController();
    inject(DestroyRef).onDestroy(() => listening.abort());
    const on = (name: string, listener: () => void) =>
      this.dialog.addEventListener(name, listener, { signal: listening.signal });
    on('ionModalWillPresent', () => requestAnimationFrame(() => this.restorePlace()));
    on('ionModalDidPresent', () => {
      this.restorePlace();
      this.takeFocus();
    });
    on('ionModalWillDismiss', () => (this.isDismissing = true));
  }

  async ionViewWillEnter(): Promise<void> {
    if (!this.closeMenu) return;
    const dismissing = this.dialog.onWillDismiss();
    if (!(await this.menus.isEnabled('start'))) return;
    await this.menus.enable(false, 'start');
    await dismissing;
    await this.menus.enable(true, 'start');
  }

  enable(enabled: boolean): void {
    this.outlet().enable(enabled);
  }

  contentOutletAttached(attached: boolean): void {
    if (attached) return;
    this.enable(false);
    // The content takes the focus along to its new place.
    this.dialog.classList.add(NO_FOCUS_TRAP_CLASS);
    if (this.isDismissing) return;
    void this.dialog.dismiss();
  }

  /** Moves the focus into the modal, unless the content has already taken it. */
  private takeFocus(): void {
    if (this.outlet().isAttached() && !this.dialog.matches(':focus-within')) this.dialog.focus();
  }

  private restorePlace(): void {
    if (!this.isDismissing) this.outlet().restorePlace();
  }
}
