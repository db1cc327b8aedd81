import { inject, Service } from '@angular/core';
import { RouteGuardBase } from '#core';
import { MenuService, type MenuSide } from './menu-service';

export interface DisableMenusOptions {
  /** Leaves the menus alone while the start menu stands beside the page. */
  mobileOnly: boolean;
  sides: MenuSide | readonly MenuSide[];
  /** With "all" or "side", each disabled menu is closed as well. */
  close: string | readonly string[];
}

/** Switches the side menus off on the way into a flow that has the screen to itself. */
@Service()
export class DisableMenusGuard extends RouteGuardBase<DisableMenusOptions> {
  static readonly DATA_KEY = 'disableMenusGuard';

  private readonly menus = inject(MenuService);

  getOptionsKey(): string {
    return DisableMenusGuard.DATA_KEY;
  }

  async canActivateOrLoad(_url: string, options: Partial<DisableMenusOptions>): Promise<boolean> {
    await this.disableMenus(options);
    return true;
  }

  onAccessDenied(): void {
    // The guard never refuses a navigation.
  }

  async disableMenus(options: Partial<DisableMenusOptions>): Promise<void> {
    const { mobileOnly, sides = ['start', 'end'], close = 'all' } = options;
    if (mobileOnly && (await this.menus.isSplitScreenVisible())) return;
    const closes = [close].flat().some((word) => word === 'all' || word === 'side');
    for (const side of [sides].flat()) {
      await this.menus.enable(false, side);
      if (closes) await this.menus.close(side);
    }
  }
}
