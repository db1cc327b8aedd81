/*
 * Brings together the services that the table's side menu entries act through, and adds the one
 * action of its own, leaving the table. The directive on the host keeps a mouse press on an entry
 * from focusing it, inputs excepted.
 */
import { Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { NavMenuItemComponent } from '#shell/menu';
import { SimulationParticipantsService } from '#simulator/core';
import { SimulatorActionsService } from '../../actions/simulator-actions-service';
import { TableSheets } from '../../actions/table-sheets';
import { TableDecks } from '../menus/table-decks';
import { TableMenus } from '../menus/table-menus';
import { TableTokens } from '../menus/table-tokens';
import { GameReset } from '../session/game-reset';
import { TableSession } from '../session/table-session';
import { TableStatus } from '../table-status';
import { TableTurns } from '../turns/table-turns';
import { NoClickFocusDirective } from './no-click-focus-directive';

/** The entries that the table lends to the upper or the lower half of the side menu. */
@Component({
  selector: 'qv-table-menu-items',
  imports: [NavMenuItemComponent],
  hostDirectives: [NoClickFocusDirective],
  templateUrl: './table-menu-items-component.html',
  styles: `
    :host {
      display: block;
    }
    hr {
      height: 1px;
      margin: var(--q-2) var(--q-3);
      background: var(--q-line);
    }
    .unlined {
      background: none;
    }
  `,
})
export class TableMenuItemsComponent {
  /**
   * Required, so each use has to say which half it fills. One component serves both.
   */
  readonly part = input.required<'start' | 'end'>();
  /** Where "Exit" leads on a table that was opened for a deck. */
  readonly backURL = input<string>();

  protected readonly participants = inject(SimulationParticipantsService);
  protected readonly actions = inject(SimulatorActionsService);
  protected readonly status = inject(TableStatus);
  protected readonly session = inject(TableSession);
  protected readonly menus = inject(TableMenus);
  protected readonly decks = inject(TableDecks);
  protected readonly tokens = inject(TableTokens);
  protected readonly turns = inject(TableTurns);
  protected readonly resets = inject(GameReset);
  protected readonly sheets = inject(TableSheets);
  /**
   * Read once at construction. Field initialisers run in order, so this has to stay below the
   * menus field that it uses.
   */
  protected readonly toolsRoute = this.menus.getToolsDetailRoute();
  private readonly nav = inject(NavController);

  /** Not a link: as one, "/simulate" would count as the current place. */
  protected exit(): void {
    // Falls back to the simulator's start page when no backURL was given. navigateBack makes Ionic
    // play the transition as a step back, although the target need not be the page visited before.
    void this.nav.navigateBack(this.backURL() ?? '/simulate');
  }
}
