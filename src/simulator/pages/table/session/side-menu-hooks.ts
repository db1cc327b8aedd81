import { inject, Injectable } from '@angular/core';
import { Subscription } from 'rxjs';
import { MenuService } from '#shell/menu';
import { SimulatorInteractionService } from '#simulator/core';
import { TableSheets } from '../../actions/table-sheets';

/** Keeps the side menus and dragged cards from taking each other's gestures. */
@Injectable()
export class SideMenuHooks {
  private readonly menu = inject(MenuService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly sheets = inject(TableSheets);

  /** A menu can be swiped shut, but not open, until the result is unsubscribed. */
  follow(): Subscription {
    const { menu } = this;
    const hooks = new Subscription(() => this.allowSwipes(true));
    hooks.add(menu.willOpen$.subscribe(() => this.interaction.setDragEnabled(false)));
    hooks.add(menu.didOpen$.subscribe((side) => void menu.swipeGesture(true, side)));
    hooks.add(
      menu.didClose$.subscribe((side) => {
        this.sheets.resumeDragging();
        void menu.swipeGesture(false, side);
      }),
    );
    // A menu that led away from the table closed unheard.
    this.sheets.resumeDragging();
    void menu.isSplitScreenVisible().then((isSplit) => {
      if (!isSplit && !hooks.closed) this.allowSwipes(false);
    });
    return hooks;
  }

  private allowSwipes(allowed: boolean): void {
    for (const side of ['start', 'end']) void this.menu.swipeGesture(allowed, side);
  }
}
