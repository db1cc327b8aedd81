import { inject, Service, signal } from '@angular/core';
import { modalController } from '@ionic/core/components';
import { MenuService } from '#shell/menu';
import { NamedOutletService } from '#navigation';

export interface GlobalToolsOptions {
  /** Puts the caret into the tool's field. */
  focus?: boolean;
  route?: readonly string[];
}

const MENU = 'tools';
const LOWEST_Z_INDEX = 1000;

/** Keeps the end menu and the tools outlet in step: whichever opens or closes, the other follows. */
@Service()
export class GlobalTools {
  private readonly menus = inject(MenuService);
  private readonly outlets = inject(NamedOutletService);
  private opening: Promise<unknown> = Promise.resolve();
  private isClosingWithOutlet = false;

  /** Just above every modal that stays open. */
  readonly zIndex = signal(LOWEST_Z_INDEX);

  willOpen(): Promise<void> {
    this.menus._menuWillOpen('end');
    return this.open();
  }

  /** Makes way for the tools and, unless one is showing, opens the given one or the search. */
  open(options: GlobalToolsOptions = {}): Promise<void> {
    const opening = this.openOutlet(options);
    this.opening = opening.catch(() => undefined);
    return opening;
  }

  async didOpen(): Promise<void> {
    this.menus._menuDidOpen('end');
    // Ionic ignores commands while the menu animates, so it may have missed that its page went
    // away.
    await this.opening;
    if (!this.isActive()) await this.contentChanged(false);
  }

  willClose(): void {
    this.menus._menuWillClose('end');
  }

  async didClose(): Promise<void> {
    this.menus._menuDidClose('end');
    this.trapFocusInSheet(true);
    const wasClosingWithOutlet = this.isClosingWithOutlet;
    this.isClosingWithOutlet = false;
    if (!this.isActive()) return;
    if (wasClosingWithOutlet) await this.menus.open(MENU);
    else await this.outlets.close({ outlet: 'tools' });
  }

  async contentChanged(isAttached: boolean): Promise<void> {
    if (isAttached) {
      await this.menus.open(MENU);
    } else if (await this.menus.isOpen(MENU)) {
      this.isClosingWithOutlet = true;
      await this.menus.close(MENU);
    }
  }

  async openAdminTools(): Promise<void> {
    if (this.isActive()) return;
    await this.menus.close();
    await this.outlets.navigate(['tools', 'admin'], { outlet: 'tools' });
  }

  private async openOutlet(options: GlobalToolsOptions): Promise<void> {
    try {
      this.zIndex.set((await this.dismissModals()) + 1);
      this.trapFocusInSheet(false);
    } finally {
      if (!this.isActive()) {
        await this.outlets.navigate(options.route ?? ['tools', 'search'], {
          outlet: 'tools',
          queryParams: options,
          skipLocationChange: true,
        });
      }
    }
  }

  /** Down to the detail sheet, or to a modal that refuses to go. Answers the highest z-index seen. */
  private async dismissModals(): Promise<number> {
    let highest = LOWEST_Z_INDEX;
    for (;;) {
      const modal = await modalController.getTop();
      if (!modal) return highest;
      highest = Math.max(highest, parseInt(modal.style.zIndex, 10) || 0);
      if (this.outlets.isDetailModal(modal) || !(await modal.dismiss())) return highest;
    }
  }

  /** The sheet below the tools would otherwise pull the focus out of their fields, and take Escape. */
  private trapFocusInSheet(traps: boolean): void {
    const sheet = this.outlets.getModalElement();
    if (sheet) sheet.focusTrap = sheet.backdropDismiss = traps;
  }

  private isActive(): boolean {
    return this.outlets.isActive('tools');
  }
}
