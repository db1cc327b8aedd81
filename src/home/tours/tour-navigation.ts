import { inject } from '@angular/core';
import type { NavigationExtras } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { MasterDetailPage } from '#shell/frame';
import { MenuService } from '#shell/menu';
import { TourDirection, type TourOptions } from '#ui';
import { Timer } from '#util';
import { TourTimers } from './tour-timers';

/** The sample deck and binder show their locks only with this parameter, also on the way back. */
export const TOUR_EXTRAS: NavigationExtras = { queryParams: { tour: true } };
export const FORM_EXTRAS: NavigationExtras = { ...TOUR_EXTRAS, skipLocationChange: true };

const HOME_SETTLE_MS = 100;

/** The route to a page, with the detail outlet on `detail` or closed. */
export function outletsRoute(primary: string[], detail: string[] | null = null): unknown[] {
  return [{ outlets: { primary, detail } }];
}

/** Takes one run of a tour from page to page and back home. Needs an injection context. */
export class TourNavigation {
  private readonly menus = inject(MenuService);
  private readonly navController = inject(NavController);

  /** Ionic ignores a call to close a menu that is still opening. */
  private opening?: Promise<unknown>;
  private hasEnded = false;
  /** For hooks; they are cancelled when the tour ends. */
  readonly timers = new TourTimers();

  readonly navigate: TourOptions['navigate'] = (direction, route, extras = {}) =>
    direction === TourDirection.NEXT
      ? this.navController.navigateForward(route, {
          ...extras,
          queryParams: { ...extras.queryParams, tour: true },
        })
      : this.navController.navigateBack(route, extras);

  /** The hooks of a step that points at an entry of the side menu. */
  readonly menuHooks = {
    beforeShow: () => (this.opening = this.menus.open('start')),
    beforeHide: async () => {
      if (!(await this.menus.isSplitScreenVisible())) await this.menus.close('start');
    },
  };

  async closeMenuAndWait(ms: number): Promise<void> {
    await this.menus.close('start');
    if (!this.hasEnded) await this.timers.after(ms);
  }

  /** A swipe would pull a menu over the step. */
  allowSwipe(allowed: boolean): Promise<unknown> {
    return Promise.all(['start', 'end'].map((side) => this.menus.swipeGesture(allowed, side)));
  }

  async goHome(): Promise<void> {
    this.hasEnded = true;
    this.timers.cancel();
    try {
      await this.opening;
      await Promise.all([this.menus.close(), this.navController.navigateBack('/')]);
    } finally {
      await this.allowSwipe(true);
    }
    await Timer.fn(() => void MasterDetailPage.active.page?.scrollToTop(), HOME_SETTLE_MS);
  }
}
