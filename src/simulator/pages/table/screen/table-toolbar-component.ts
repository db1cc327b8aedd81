/*
 * Shows the menu button in any case, and the rest only once the session is open: the question
 * while mulligans are resolved, the zones afterwards. A click on a zone goes to ZoneViews, which
 * switches the view with its delay; activeZone then marks the new entry as current. A long press
 * or a right click opens the actions of that zone without switching to it.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { MenuService } from '#shell/menu';
import { SimulationParticipantsService, SimulatorService } from '#simulator/core';
import { SimulatorActionsService } from '../../actions/simulator-actions-service';
import { ZoneViews } from '../play/zone-views';
import { TableSession } from '../session/table-session';
import { TableStatus } from '../table-status';

/** The menu button, and beside it the mulligan question or the zone bar. */
@Component({
  selector: 'qv-table-toolbar',
  imports: [IonIcon],
  template: `
    <button type="button" class="menu" aria-label="Open menu" (click)="menu.open('start')">
      <ion-icon name="menu" aria-hidden="true" />
    </button>
    @if (session.isOpen()) {
      @if (status.isResolvingMulligans()) {
        <h2 animate.enter="q-entering" aria-live="polite">{{ prompt() }}</h2>
      } @else {
        <nav animate.enter="q-entering" aria-label="Zones">
          @for (entry of entries(); track entry.zone) {
            <button
              type="button"
              [attr.aria-label]="entry.text"
              [attr.aria-current]="entry.zone === status.activeZone() || null"
              (click)="views.setView(entry.zone)"
              (press)="actions.showZoneActionsMenu($event, entry.zone)"
              (contextmenu)="actions.showZoneActionsMenu($event, entry.zone)"
            >
              @if (status.isMobile()) {
                <ion-icon aria-hidden="true" [icon]="entry.icon" />
                @if (entry.count) {
                  <small>{{ entry.count }}</small>
                }
              } @else {
                <span>{{ entry.text }}</span>
              }
            </button>
          }
        </nav>
      }
    }
  `,
  styleUrl: './table-toolbar-component.css',
})
export class TableToolbarComponent {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  protected readonly status = inject(TableStatus);
  protected readonly session = inject(TableSession);
  protected readonly views = inject(ZoneViews);
  protected readonly actions = inject(SimulatorActionsService);
  protected readonly menu = inject(MenuService);

  /**
   * The name is added only with several participants, where it tells who has to answer: the
   * question is followed by the name in square brackets.
   */
  protected readonly prompt = this.status.read(() => {
    const question = this.simulator.getMulliganAction();
    const name = this.participants.getActingParticipantName();
    return this.status.isMultiParticipant() ? `${question} [${name}]` : question;
  });

  /**
   * Built anew from the counts, so the entries are tracked by zone in the template and the buttons
   * survive a change of count.
   */
  protected readonly entries = this.status.read(() =>
    this.status.zones().map(({ zone, name, icon, iconSrc }) => {
      // The sideboard is given as 0, which hides its number in both layouts, however many cards it
      // holds.
      const count = zone === 'sideboard' ? 0 : this.simulator.count(zone);
      // A zone's own image goes before the named icon. A zone called Hand with seven cards reads
      // "Hand • 7", and an empty one just "Hand". The text also serves as the button's label, so
      // the count is announced where only the icon is visible.
      return { zone, count, icon: iconSrc ?? icon, text: count ? `${name} • ${count}` : name };
    }),
  );
}
