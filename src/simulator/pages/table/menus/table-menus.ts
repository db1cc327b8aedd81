/*
 * Builds the table's action sheets and carries out what is chosen in them. The actions,
 * participant and chat menus each assemble a list of entries and hand it to `sheets.show`; `when`
 * holds an entry's condition and `handler` its work. Many handlers pass straight on to the deck,
 * token, tip, reset and link services, while hosting, removing a participant, flipping a coin and
 * rolling dice are worked out here. The simulation and the conditions are read anew at each
 * opening, so the entries fit the state at that moment. The one thing remembered between openings
 * is the number of sides last rolled.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AccessService, PlatformService } from '#core';
import { NamedOutletService } from '#navigation';
import { MenuService } from '#shell/menu';
import {
  SharedSimulationService,
  type Simulation,
  SimulationAnalyzer,
  type SimulationParticipant,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
} from '#simulator/core';
import { PromptsService } from '#ui';
import { DomEvents, type Nil, Numbers } from '#util';
import { SimulatorActionsService } from '../../actions/simulator-actions-service';
import { type SheetEntry, TableSheets } from '../../actions/table-sheets';
import { ZoneSheets } from '../../actions/zone-sheets';
import { GameReset } from '../session/game-reset';
import { TableLink } from '../session/table-link';
import { TableStatus } from '../table-status';
import { SimulatorTips } from './simulator-tips';
import { TableDecks } from './table-decks';
import { TableTokens } from './table-tokens';

/**
 * Each text becomes one entry of the chat sheet, in this order. The sheet shows it in quotation
 * marks, but the message is sent without them.
 */
const MESSAGES = ['Oops!', 'Your go.', 'May I proceed?', "That's fine."];

/** The sheets that concern the whole table: its actions, a participant's, and the messages. */
@Injectable()
export class TableMenus {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly provider = inject(SimulationService);
  private readonly realtime = inject(SharedSimulationService);
  private readonly analyzer = inject(SimulationAnalyzer);
  private readonly actions = inject(SimulatorActionsService);
  private readonly status = inject(TableStatus);
  private readonly sheets = inject(TableSheets);
  private readonly zones = inject(ZoneSheets);
  private readonly decks = inject(TableDecks);
  private readonly tokens = inject(TableTokens);
  private readonly tips = inject(SimulatorTips);
  private readonly resets = inject(GameReset);
  private readonly link = inject(TableLink);
  private readonly access = inject(AccessService);
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly menu = inject(MenuService);
  private readonly detail = inject(NamedOutletService);
  private readonly nav = inject(NavController);
  /**
   * The number of sides that the dice prompt starts with. It is 6 until the first roll and then
   * follows the player's last choice for as long as this instance lives.
   */
  private lastDiceRollMax = 6;

  getToolsDetailRoute(): string[] {
    return ['simulate', 'tools'];
  }

  /**
   * The "View simulation log" entry of the actions menu uses this too, so the log and the tools
   * share one route.
   */
  goToTools(): Promise<boolean> {
    return this.detail.navigate(this.getToolsDetailRoute());
  }

  async showActionsMenu(trigger?: Event | Nil): Promise<void> {
    const simulation = this.status.simulation();
    if (!simulation) return;
    // Someone who is not a controller still gets the general and table entries, but neither the
    // reset nor the entries that play.
    const plays = this.participants.isController();
    await this.sheets.show({
      trigger,
      header: 'Simulator actions',
      cssClass: 'action-sheet-hands-menu',
      showEvent: 'action-menu-show',
      cancelEvent: 'action-menu-cancel',
      entries: [
        {
          when: plays,
          text: 'Reset simulation',
          role: 'destructive',
          icon: 'refresh-outline',
          handler: () => this.resets.reset(),
        },
        ...this.generalEntries(),
        ...this.tableEntries(simulation),
        ...(plays ? this.playEntries() : []),
      ],
    });
  }

  async showParticipantMenu(participant: SimulationParticipant, event?: Event | Nil) {
    // This comes before the check for a simulation, so the event goes no further up even when no
    // menu opens.
    DomEvents.stopPropagation(event);
    const { analyzer } = this;
    const simulation = this.status.simulation();
    if (!simulation) return;
    // The host can remove others but not themselves: the first check asks about the current user,
    // the second about the participant who was tapped. Removing a deck is judged separately, for a
    // local participant.
    const entries: SheetEntry[] = [
      {
        when:
          analyzer.isHost(simulation) && !analyzer.isHost(simulation, { userId: participant.id }),
        text: 'Remove participant',
        role: 'destructive',
        handler: () => this.remove(simulation, participant),
      },
      this.inviteCodeEntry(simulation),
      {
        when: analyzer.canRemoveLocalParticipant(simulation, participant.id),
        text: 'Remove deck',
        role: 'destructive',
        handler: () => this.decks.removeDeck(participant.id),
      },
    ];
    // Without this check a participant for whom nothing applies would get a sheet with a header
    // and no actions. Each entry above has a `when`; one added without it would not count here and
    // could leave the menu closed.
    if (!entries.some(({ when }) => when)) return;
    await this.sheets.show({
      header: 'Participant actions',
      subHeader: this.participants.getParticipantName(participant.id),
      cssClass: 'action-sheet-hands-menu',
      showEvent: 'participant-menu-show',
      cancelEvent: 'action-menu-cancel',
      anyDeal: true,
      entries,
    });
  }

  async showChatOptionsMenu(trigger?: Event | Nil): Promise<void> {
    await this.sheets.show({
      trigger,
      header: 'Send a message',
      cssClass: 'action-sheet-message-menu',
      showEvent: 'chat-menu-open',
      cancelEvent: 'chat-menu-cancel',
      anyDeal: true,
      entries: MESSAGES.map((message) => ({
        text: `"${message}"`,
        // The message goes out inside `changeOwnGame`, not by a direct call to the simulator, so
        // the link decides how the change is made to the player's own game.
        handler: () => this.link.changeOwnGame(() => this.simulator.sendPriorityMessage(message)),
      })),
    });
  }

  private generalEntries(): SheetEntry[] {
    // Read once, so that the text, the icon and the handler agree. If previews are on now, the
    // entry reads "Disable card previews" and its handler passes false.
    const showsPreviews = this.status.showsPreviews();
    return [
      {
        when: !this.platform.isTouch(),
        text: `${showsPreviews ? 'Disable' : 'Enable'} card previews`,
        icon: showsPreviews ? 'eye-off-outline' : 'eye-outline',
        handler: () => this.provider.updateShowCardTooltips(!showsPreviews),
      },
      { text: 'Show global search', icon: 'search-outline', handler: () => this.menu.open('end') },
      {
        text: 'View simulator tips',
        icon: 'help-outline',
        handler: () => this.tips.showHints({ force: true }),
      },
      { text: 'View simulation log', icon: 'list-outline', handler: () => this.goToTools() },
    ];
  }

  /**
   * Sharing and leaving exclude each other through `isHosted`: a simulation that is not hosted can
   * be shared, given the access right, while a hosted one can be left by a participant who is not
   * its host. The host therefore never sees "Leave simulation".
   */
  private tableEntries(simulation: Simulation): SheetEntry[] {
    const { analyzer, participants } = this;
    const isHosted = analyzer.isHosted(simulation);
    return [
      {
        when: analyzer.canAddLocalParticipant(simulation),
        text: 'Add deck to simulation',
        icon: 'add-circle-outline',
        handler: () => this.decks.promptAddDeckToSimulation(),
      },
      {
        when: analyzer.canRemoveLocalParticipant(simulation, participants.getActingParticipantId()),
        text: 'Remove current deck from simulation',
        icon: 'remove-outline',
        handler: () => this.decks.promptRemoveSimulationDeck(),
      },
      {
        when: !isHosted && this.access.can(this.access.actions.decks.SIMULATE.STREAM),
        text: 'Share / Host this simulation',
        icon: this.platform.is('ios') ? 'share-outline' : 'share-social-outline',
        event: 'save-simulation',
        immediate: true,
        handler: () => this.host(),
      },
      this.inviteCodeEntry(simulation),
      {
        when:
          isHosted &&
          !analyzer.isHost(simulation) &&
          analyzer.isParticipant(participants.getCurrentUserId(), simulation),
        text: 'Leave simulation',
        icon: 'arrow-back-outline',
        handler: () => this.link.leave(simulation),
      },
    ];
  }

  /**
   * As long as a mulligan can be taken, it is the one play entry; the zone, coin, dice and token
   * entries come back once `canMulligan` turns false.
   */
  private playEntries(): SheetEntry[] {
    const { simulator } = this;
    if (simulator.canMulligan()) {
      return [{ text: 'Take a mulligan', icon: 'backspace', handler: () => simulator.mulligan() }];
    }
    const zone = this.status.activeZone();
    // In the first entry `when` has to stand after the spread. There it replaces whatever
    // condition `entryFor` set, and an empty zone gets no entry.
    return [
      { ...this.zones.entryFor(zone), when: simulator.hasCards(zone) },
      { text: 'Flip a Coin', icon: 'disc-outline', handler: () => this.flipCoin() },
      {
        text: 'Roll Dice',
        icon: 'assets/img/life-counter/dice-three.svg',
        handler: () => this.rollDice(),
      },
      {
        text: 'Create a Token / Emblem',
        icon: 'add-outline',
        handler: () => this.tokens.createToken(),
      },
    ];
  }

  /**
   * Shared by the actions menu and the participant menu, so both offer the code under the same
   * conditions: the user is the host and there is room for another participant.
   */
  private inviteCodeEntry(simulation: Simulation): SheetEntry {
    return {
      when: this.analyzer.isHost(simulation) && this.analyzer.canAddParticipant(simulation),
      text: 'Copy invite code',
      icon: 'copy-outline',
      immediate: true,
      handler: () => this.actions.copyInviteCode(simulation.code ?? ''),
    };
  }

  /**
   * Creates the shared simulation from the current deck, state and turn, then opens it under its
   * code. The steps depend on each other: the code comes from the created simulation, and both the
   * route and the invite link need it.
   */
  private async host(): Promise<void> {
    const { simulator } = this;
    const deck = simulator.getDeck();
    const turn = this.participants.getCurrentTurnNum();
    const hosting = deck && this.realtime.createSharedSimulation(deck, simulator.current, turn);
    // A missing deck leaves `hosting` undefined, and a rejected request is turned into undefined.
    // Both end up without a code, so the one alert below covers them and nothing is thrown to the
    // sheet's handler.
    const code = await hosting?.then(
      (hosted) => hosted.code,
      () => undefined,
    );
    if (!code) {
      return this.prompts.notifyMessageAlert({
        header: 'Failed to host',
        subHeader: 'The network connection failed.',
        message: 'Please contact feedback / support if this problem continues.',
      });
    }
    // The link is copied after the navigation has finished, so the player is already on the hosted
    // table by then.
    await this.nav.navigateForward(['/', 'simulate', code]);
    await this.actions.copyInviteLink(code);
  }

  private async remove(simulation: Simulation, participant: SimulationParticipant): Promise<void> {
    const { participants } = this;
    const own = participants.getCurrentUserParticipant();
    // If the board on screen belongs to the participant about to go, the view moves to the user's
    // own board first. Otherwise the table would be showing a participant who no longer takes
    // part. A user without a participant of their own has no board to move to, and the view stays.
    if (own && participants.isActingParticipant(participant)) participants.viewParticipant(own.id);
    await this.actions
      .removeParticipant(simulation, participant)
      .catch(() =>
        this.prompts.notifyMessage({ message: 'Failed to remove participant.', color: 'danger' }),
      );
  }

  private flipCoin(): Promise<unknown> {
    // The range includes both ends, so the result is 0 or 1: 1 gives HEADS and 0 gives TAILS.
    const side = Numbers.getRandomIntInclusive(0, 1) ? 'HEADS' : 'TAILS';
    return this.prompts.notifyMessage({ message: `Coin landed ${side} up` });
  }

  private rollDice(): Promise<void> {
    // The choice is stored before the result is shown. Choosing 20 yields a number from 1 to 20,
    // and the next prompt then opens with 20 as its default and placeholder.
    const roll = (sides: number) => {
      this.lastDiceRollMax = sides;
      const message = `You rolled a ${Numbers.getRandomIntInclusive(1, sides)}`;
      return this.prompts.notifyMessage({ message });
    };
    return this.actions.performActionWithX(roll, {
      header: 'Roll an X sided die',
      message: 'Choose the number of sides.',
      min: 1,
      default: this.lastDiceRollMax,
      placeholder: this.lastDiceRollMax,
      trackingEvent: 'roll-dice-x',
    });
  }
}
