/*
 * Decides what a gesture on a card does and passes it to the engine, the card sheets or the
 * full-size viewer. Taps go through a counter that waits for a possible second tap, then to
 * `tapOutcome`, which names the result without touching any state; `act` carries it out. Presses,
 * counter taps and drops act directly, after their own checks on who controls the card. Dragging
 * is switched off while the viewer is open, so each way out of it has to switch it on again.
 */
import { inject, Injectable } from '@angular/core';
import { CardViewerService } from '#cards/components';
import { getPlaneswalkerAbilities } from '#cards/core';
import { PlatformService } from '#core';
import {
  isSeenByAll,
  type PopulatedSimulatorCard,
  SimulationParticipantsService,
  SimulatorInteractionService,
  SimulatorService,
  type SimulatorZone,
  type ZoneTarget,
} from '#simulator/core';
import { Timer } from '#util';
import { TableSheets } from '../../actions/table-sheets';
import { rowOf, upFace } from '../card-facts';
import { SimulatorCardActionsService } from '../card-sheet/simulator-card-actions-service';
import { cardKey, type CardDrop, type CardGesture } from '../grid/grid-events';
import { TableTokens } from '../menus/table-tokens';
import { TapCounter } from './tap-counter';
import { tapOutcome } from './tap-rules';

/** The finger that opened the viewer is still down, and must not close it when it lifts. */
const VIEWER_GRACE_MS = 750;

/** Turns taps, presses and drops on cards into operations of the engine. */
@Injectable()
export class CardPlay {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly cardActions = inject(SimulatorCardActionsService);
  private readonly sheets = inject(TableSheets);
  private readonly viewer = inject(CardViewerService);
  private readonly platform = inject(PlatformService);
  private readonly sheetOptions = inject(TableTokens).showCardActionsOptions;
  /**
   * One counter serves all cards: a tap on a second card has to release the tap still waiting on
   * the first.
   */
  private readonly taps = new TapCounter();

  onCardTapped({ card, zone }: CardGesture, options: { tapCount?: number } = {}): void {
    // The tap acts after a delay, so the deal is captured now and checked again then. If the table
    // was dealt anew in between, the tap is dropped. The key holds the zone as well, so taps on a
    // card before and after it changed zones do not add up to a double tap.
    const isSameDeal = this.sheets.forThisDeal(() => true);
    const key = `${this.simulator.current.id} ${zone} ${cardKey(card)}`;
    this.taps.tap(key, (count) => isSameDeal() && this.act(card, zone, count), options.tapCount);
  }

  onCardContextMenu(gesture: CardGesture): void {
    // A right click stands for a double tap. The given count replaces the counted one, so an
    // earlier click on the same card does not raise it to 3.
    if (this.platform.isDesktop()) this.onCardTapped(gesture, { tapCount: 2 });
    else this.onCardPressed(gesture);
  }

  /** Shows the card at full size, to a player who may look at it. */
  onCardPressed({ card, zone }: CardGesture): void {
    const { simulator, interaction } = this;
    const isLentToUs = card.controllerId === this.participants.getActingParticipantId();
    const isHidden = card.faceDown || !simulator.isCardVisible(card);
    // A card with a controller may be looked at by that controller alone, even face down. Any
    // other card must be face up and visible to the player. The lock on the board applies to both,
    // but not to cards that everyone sees.
    const mayLook = card.controllerId ? isLentToUs : !isHidden;
    const maySee = isSeenByAll(card, zone) || (this.isUnlocked() && mayLook);
    if (!maySee || simulator.isResolvingMulligans()) return;

    interaction.setDragEnabled(false);
    const resume = () => this.sheets.resumeDragging();
    const viewing = this.viewer.viewFullImage(card, {
      ...upFace(card),
      backdropDismiss: false,
      headerIdle: false,
      showDetails: true,
      onDidShow: (viewer) => Timer.fn(() => viewer.backdropDismiss.set(true), VIEWER_GRACE_MS),
      onDidDismiss: resume,
    });
    // Without a modal there will be no dismissal to call `resume`, so it is called here.
    viewing.then(
      (modal) => modal ?? resume(),
      (error: unknown) => {
        // Dragging comes back before the error is raised, or a failed viewer would leave the table
        // stuck.
        resume();
        Timer.raise(error);
      },
    );
  }

  onCountersTapped({ card, zone }: CardGesture): void {
    if (!this.mayCount(card)) return;
    // Loyalty is read from the face that is up. Such a card opens the loyalty sheet on the
    // battlefield, since its counters change through abilities; elsewhere, or on other cards, a
    // tap adds one counter.
    const hasLoyalty = getPlaneswalkerAbilities(card, upFace(card)).length > 0;
    if (zone === 'battlefield' && hasLoyalty && this.simulator.isCardVisible(card)) {
      void this.cardActions.showPlaneswalkerLoyaltyActions(null, card, zone, this.sheetOptions);
    } else {
      this.simulator.addCounters(card, 1);
    }
  }

  onCountersPressed({ card }: CardGesture): void {
    if (this.mayCount(card)) this.simulator.addCounters(card, -1);
  }

  /** A drop from another grid. With `end` the card goes to the top or the bottom of the zone. */
  onZoneIndexTransfer({ data, source, target, from, to, ...drop }: CardDrop, end?: ZoneTarget) {
    // A role given by the drop wins. Without one, a card dropped on the battlefield goes to the
    // row that suits it, and other zones get no role.
    const role = drop.role ?? (to === 'battlefield' ? rowOf(data) : undefined);
    const options = { role, target: end };
    // Checked first, because a card whose control is passing has yet to be taken over and can't be
    // moved like the player's own. The drop index plays no part in that case.
    if (this.participants.isCardControlPassing(data)) {
      this.sheets.run(this.participants.passCardControl(data, to, options));
    } else if (end || target < 0) {
      // A negative index means that the drop has no position, so the card is moved without one.
      this.simulator.move(data, source, from, to, options);
    } else {
      this.simulator.moveToPosition(data, source, from, to, target, options);
    }
  }

  /** The engine counts the position with the card still in its old place. */
  onZoneIndexChange({ data, source, target, from, to, role }: CardDrop): void {
    if (from !== to || source === target || this.participants.isCardControlPassing(data)) return;
    // In A B C D, dragging B from 1 to 2 gives position 3, the place before D, and the result is A
    // C B D. Dragging C from 2 to 1 needs no correction, as its old place lies behind the new one.
    const position = source < target ? target + 1 : target;
    this.simulator.moveToPosition(data, source, from, to, position, { role });
  }

  private act(card: PopulatedSimulatorCard, zone: SimulatorZone, tapCount: number): void {
    const { simulator, participants, cardActions } = this;
    const isPassing = participants.isCardControlPassing(card);
    // A card whose control is passing can't be acted on, yet may be seen. `cardsToPutBack` is
    // undefined outside a mulligan, which differs from 0, where the mulligan is still open but
    // enough cards are back.
    const outcome = tapOutcome({
      card,
      zone,
      tapCount,
      activeZone: simulator.view,
      mayAct: this.isUnlocked() && !isPassing && participants.isCardController(card),
      maySee: isPassing || isSeenByAll(card, zone) || !!participants.findLent(card),
      cardsToPutBack: simulator.isResolvingMulligans()
        ? simulator.getMulliganCardsRemain()
        : undefined,
      // Passed as functions, so the work is done just when the rules reach a question that needs
      // it.
      hasAbilityActions: () => cardActions.hasCardAbilityActions(card),
      allCards: () => simulator.getAllCards(),
    });
    // An object stands for a move. What remains after taking out `to`, a target or a role, goes
    // along as the placement.
    if (typeof outcome === 'object') {
      const { to, ...placement } = outcome;
      simulator.move(card, 0, zone, to, placement);
    } else if (outcome === 'rotate') {
      simulator.rotate(card);
    } else if (outcome === 'loyalty-sheet') {
      void cardActions.showPlaneswalkerLoyaltyActions(null, card, zone, this.sheetOptions);
    } else if (outcome !== 'nothing') {
      const options = outcome === 'sheet' ? this.sheetOptions : { readonly: true };
      void cardActions.showCardActions(null, card, zone, options);
    }
  }

  private mayCount({ controllerId }: PopulatedSimulatorCard): boolean {
    // A card without a controller counts as the player's own; a lent one counts for the
    // participant it was lent to.
    const isOurs = !controllerId || controllerId === this.participants.getActingParticipantId();
    return isOurs && this.isUnlocked();
  }

  private isUnlocked(): boolean {
    return this.interaction.isUnlocked(this.simulator);
  }
}
