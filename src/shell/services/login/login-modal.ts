import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import {
  GLOBAL_MODAL_PORTAL,
  ModalDetailOutletComponent,
  NamedOutletService,
  whenIdle,
} from '#navigation';
import { ModalFactory } from '#platform';

const OUTLET = 'modal';
const IN_PLACE = {
  outlet: OUTLET,
  queryParamsHandling: 'preserve',
  preserveFragment: true,
} as const;

/** Shows the login page: as a route of the modal outlet, inside a modal that hosts that outlet. */
@Service()
export class LoginModal {
  private readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);
  private readonly modals = inject(ModalFactory);

  /** Gives the modal before it is presented; none when another navigation came between. */
  async create(): Promise<HTMLIonModalElement | undefined> {
    const extras = { ...IN_PLACE, skipLocationChange: true };
    // A URL that names the login page has filled the outlet already.
    if (!this.isRouted() && !(await this.outlets.navigate(['modal', 'login'], extras))) return;
    const modal = await this.modals.create({
      component: ModalDetailOutletComponent,
      componentProps: { id: GLOBAL_MODAL_PORTAL, closeMenu: false },
      cssClass: 'modal-700 modal-thin',
      htmlAttributes: { 'aria-label': 'Log in' },
    });
    this.outlets.setModalElement(OUTLET, modal);
    // A navigation to a whole URL empties the outlet, and would leave a blank modal.
    const emptied = this.router.events
      .pipe(filter((event) => event instanceof NavigationEnd && !this.isRouted()))
      .subscribe(() => void modal.dismiss());
    void modal.onWillDismiss().then(() => emptied.unsubscribe());
    return modal;
  }

  /** Empties the outlet, once a navigation that ours would cancel has ended. */
  async clear(): Promise<void> {
    this.outlets.setModalElement(OUTLET, null);
    await whenIdle(this.router);
    if (this.isRouted()) await this.outlets.navigate([], { ...IN_PLACE, replaceUrl: true });
  }

  private isRouted(): boolean {
    return this.outlets.getRootRoute().children.some(({ outlet }) => outlet === OUTLET);
  }
}
