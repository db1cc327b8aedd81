/*
 * Draws a grid of buttons whose middle part depends on the table. With several participants there
 * is a button for each seat; otherwise, unless the table is locked, there are buttons for a deck
 * and a token. The menu button before them and the turn button after them are there in either
 * case. The component keeps no state: what is shown comes from the signals of TableStatus, and
 * each press goes straight to a menu, deck, token or turn service.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SimulationParticipantsService } from '#simulator/core';
import { TableSheets } from '../../actions/table-sheets';
import { TableDecks } from '../menus/table-decks';
import { TableMenus } from '../menus/table-menus';
import { TableTokens } from '../menus/table-tokens';
import { TableStatus } from '../table-status';
import { TableTurns } from '../turns/table-turns';

/** The buttons beside the mana row: the menu, the participants and the turn. */
@Component({
  selector: 'qv-battlefield-controls',
  imports: [IonIcon],
  template: `
    @let narrow = status.isNarrow();
    <button type="button" (click)="menus.showActionsMenu($event)">
      @if (!narrow) {
        <ion-icon name="ellipsis-vertical" aria-hidden="true" />
      }
      Menu
    </button>
    @if (status.isMultiParticipant()) {
      @for (seat of status.seats(); track seat.id) {
        <button
          type="button"
          class="seat"
          animate.enter="q-entering"
          animate.leave="q-leaving"
          [class.animate-pulse-out]="seat.needsAttention"
          [class.attention]="seat.needsAttention"
          [attr.aria-pressed]="seat.isShown"
          [attr.aria-description]="seat.hasTurn ? 'Has the turn' : null"
          (click)="participants.viewParticipant(seat.id)"
          (press)="menus.showParticipantMenu(seat.participant, $event)"
          (contextmenu)="menus.showParticipantMenu(seat.participant, $event)"
        >
          @if (seat.hasTurn) {
            <ion-icon
              name="chevron-forward-outline"
              aria-hidden="true"
              [class.animate-pulse-out]="!status.canPassTurn()"
            />
          }
          {{ seat.name }}
        </button>
      }
    } @else if (!status.isLocked()) {
      @if (status.canAddDeck()) {
        <button
          type="button"
          animate.enter="q-entering"
          animate.leave="q-leaving"
          title="Add a deck"
          (click)="decks.promptAddDeckToSimulation()"
        >
          <ion-icon name="add-outline" aria-hidden="true" />{{ narrow ? 'Dek' : 'Deck' }}
        </button>
      }
      <button
        type="button"
        animate.enter="q-entering"
        animate.leave="q-leaving"
        title="Create a token"
        (click)="sheets.run(tokens.createToken())"
      >
        <ion-icon name="add-outline" aria-hidden="true" />{{ narrow ? 'Tok' : 'Tokn' }}
      </button>
    }
    <button type="button" (click)="turns.showTurnMenu($event)">
      {{ narrow ? 'T-' : 'Turn ' }}{{ status.turnNumber() }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-rows: minmax(28px, 40px);
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 72px), 1fr));
      gap: var(--q-1);
      /* The floating buttons stand below. */
      margin-bottom: 54px;
      overflow-y: auto;
      scrollbar-width: none;
    }
    @media (max-width: 549.9px) {
      :host {
        margin-bottom: 100px;
      }
    }
    @media (orientation: landscape) and (max-height: 767.9px) {
      :host {
        grid-template-columns: repeat(3, 1fr);
        font-size: var(--q-type-small);
      }
    }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      padding: 0;
      border-radius: var(--q-round-m);
      background: var(--q-lifted);
      color: var(--q-text);
      font: inherit;
      font-size: var(--q-type-body);
      font-weight: var(--q-weight-strong);
      white-space: nowrap;
      cursor: pointer;
    }
    button:focus-visible {
      outline: 2px solid var(--q-lamp);
      outline-offset: -2px;
    }
    .seat {
      background: none;
      box-shadow: inset 0 0 0 1px var(--q-line-strong);
    }
    .attention {
      box-shadow: inset 0 0 0 2px var(--q-warn);
    }
    .seat[aria-pressed='true'] {
      background: var(--q-lamp-wash);
      box-shadow: inset 0 0 0 1px var(--q-lamp);
      color: var(--q-lamp-text);
    }
    @media (hover: hover) {
      button:hover {
        background: var(--q-high);
      }
    }
  `,
})
export class BattlefieldControlsComponent {
  /**
   * A plain click on a seat changes which participant is viewed. It does not touch the turn.
   */
  protected readonly participants = inject(SimulationParticipantsService);
  /**
   * Decides both which buttons exist and how they are worded. On a narrow table turn 3 reads
   * "T-3", otherwise "Turn 3". The chevron on a seat marks who has the turn, and pulses as long as
   * canPassTurn is false.
   */
  protected readonly status = inject(TableStatus);
  /**
   * A long press and a right click on a seat open the same menu, so touch and mouse reach the same
   * entries. Both pass the event along with the participant.
   */
  protected readonly menus = inject(TableMenus);
  /**
   * Used only by the deck button, which needs three things at once: a single participant, an
   * unlocked table and a true canAddDeck.
   */
  protected readonly decks = inject(TableDecks);
  /**
   * The token button shares the first two of those conditions but does not ask canAddDeck, so it
   * can stand there alone.
   */
  protected readonly tokens = inject(TableTokens);
  /**
   * The turn button opens a menu and does not itself advance the turn.
   */
  protected readonly turns = inject(TableTurns);
  /**
   * Receives the result of createToken through run, whereas the deck prompt is called directly. A
   * new action that gives the same kind of result belongs in run too.
   */
  protected readonly sheets = inject(TableSheets);
}
