import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';

/** Switches the side menus on again on the way out of a flow. */
@Service()
export class EnableMenusGuard {
  private readonly menus = inject(MenuController);

  async canDeactivate(): Promise<boolean> {
    await this.enableMenus();
    return true;
  }

  async enableMenus(): Promise<void> {
    await this.menus.enable(true, 'start');
    await this.menus.enable(true, 'end');
  }
}
