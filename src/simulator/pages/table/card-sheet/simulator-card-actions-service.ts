/*
 * Builds and shows the action sheets of a single card on the table. The main sheet gathers entries
 * that suit the card and its zone, and handlers among them open the loyalty, control and move
 * sheets. The loyalty and control sheets carry the same options back to the main sheet, so a
 * read-only view stays read-only on the way. All four end in one private method that drops a sheet
 * with nothing to offer.
 */
import { inject, Injectable } from '@angular/core';
import { CardViewerService } from '#cards/components';
import {
  type PopulatedSimulatorCard,
  SimulationParticipantsService,
  SimulatorService,
  type SimulatorZone,
} from '#simulator/core';
import { DomEvents, type Nil } from '#util';
import { type SheetEntry, type TableSheet, TableSheets } from '../../actions/table-sheets';
import { ZoneSheets } from '../../actions/zone-sheets';
import { canActivateLoyalty } from '../card-facts';
import { AbilityEntries } from './ability-entries';
import { CardEntries } from './card-entries';
import type { CardSheetOptions } from './card-sheet-options';
import { ZoneSearches } from './zone-searches';

/**
 * The event may be nil: the handlers below pass null when one sheet opens the next.
 */
type ShowSheet<Options = CardSheetOptions> = (
  event: Event | Nil,
  card: PopulatedSimulatorCard,
  zone: SimulatorZone,
  options?: Options,
) => Promise<void>;

/** The sheets for one card: its actions, its loyalty abilities, its control and its moves. */
@Injectable()
export class SimulatorCardActionsService {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly viewer = inject(CardViewerService);
  private readonly sheets = inject(TableSheets);
  private readonly zones = inject(ZoneSheets);
  private readonly entries = inject(CardEntries);
  private readonly abilities = inject(AbilityEntries);
  private readonly searches = inject(ZoneSearches);

  readonly getCardAbilityActions = this.abilities.getCardAbilityActions;
  readonly getControlActionButtons = this.entries.getControlActionButtons;
  /**
   * The functions of ZoneSearches are arrow fields bound to their own instance, so they still work
   * when called through this class. Initialisers run from top to bottom, so these must stay below
   * the injected services.
   */
  readonly activateFetchLand = this.searches.activateFetchLand;
  readonly fetchZoneToZone = this.searches.fetchZoneToZone;
  readonly searchZone = this.searches.searchZone;

  hasCardAbilityActions(card: PopulatedSimulatorCard): boolean {
    return this.getCardAbilityActions(card).length > 0;
  }

  readonly showCardActions: ShowSheet = async (event, card, zone, options = {}) => {
    DomEvents.stopPropagation(event);
    // Control that is passing opens the card's details even when the card is not visible here, and
    // offers the control entries in a read-only view too.
    const isPassing = this.participants.isCardControlPassing(card);
    // A lent card can be taken back although its borrower has left a table of two, or is gone and
    // still holds it.
    const offersControl =
      isPassing ||
      !!this.participants.findLent(card) ||
      (this.participants.isMultiParticipant() && !options.readonly);
    const entries: SheetEntry[] = [
      {
        when: isPassing || this.simulator.isCardVisible(card),
        text: 'View card details',
        icon: 'information-outline',
        event: 'card-view-details',
        handler: () => this.viewer.viewFullImage(card, { showDetails: true }),
      },
      ...(offersControl ? this.controlEntry(card, zone, options) : []),
      ...(options.readonly ? [] : this.playEntries(card, zone, options)),
    ];
    await this.show(event, card, {
      header: 'Actions',
      entries,
      showEvent: 'card-action-menu-show',
      cancelEvent: 'card-action-menu-cancel',
    });
  };

  readonly showPlaneswalkerLoyaltyActions: ShowSheet = (event, card, zone, options = {}) =>
    this.show(event, card, {
      header: 'Add / remove counters',
      entries: [
        this.abilities.resetLoyalty(card),
        this.wayBack('View card actions', card, zone, options),
        ...this.abilities.loyaltyActions(card, options),
      ],
    });

  readonly showControlActions: ShowSheet = (event, card, zone, options = {}) =>
    this.show(event, card, {
      header: 'Give control to...',
      showEvent: 'card-give-control-menu-show',
      entries: [
        this.wayBack('View card actions...', card, zone, options),
        ...this.getControlActionButtons(card),
      ],
    });

  readonly showCardMoveActions: ShowSheet<{ faceDown?: boolean }> = (event, card, zone, options) =>
    this.show(event, card, {
      header: 'Move card to:',
      entries: this.entries.moves(card, zone, options?.faceDown),
    });

  /**
   * Left out for a read-only view. On the battlefield, a card whose loyalty can be activated gets
   * one entry to the loyalty sheet in place of its ability actions; otherwise the ability actions
   * are listed directly.
   */
  private playEntries(
    card: PopulatedSimulatorCard,
    zone: SimulatorZone,
    options: CardSheetOptions,
  ) {
    const { entries, abilities, simulator } = this;
    const loyalty: SheetEntry = {
      text: 'Loyalty: Activate ability.',
      cssClass: 'tertiary',
      handler: () => this.showPlaneswalkerLoyaltyActions(null, card, zone, options),
    };
    return [
      { ...this.zones.entryFor(zone), cssClass: 'medium' },
      entries.copy(card, zone),
      ...entries.counters(card, zone),
      ...entries.writings(card, zone),
      {
        when: simulator.isCardInZone(card, 'library', 0),
        text: 'Manifest',
        icon: 'sparkles-outline',
        // The call takes a number and no card, so the condition has to limit the entry to the card
        // at index 0 of the library.
        handler: () => simulator.manifest(1),
      },
      {
        text: 'Move to...',
        icon: 'move-outline',
        handler: () => this.showCardMoveActions(null, card, zone),
      },
      {
        when: zone === 'library',
        text: 'Move face down to...',
        icon: 'repeat-outline',
        handler: () => this.showCardMoveActions(null, card, zone, { faceDown: true }),
      },
      ...entries.faces(card, zone),
      ...abilities.keywordActions(card, zone, options),
      ...(zone === 'battlefield' && canActivateLoyalty(card)
        ? [loyalty]
        : this.getCardAbilityActions(card, options)),
    ];
  }

  private controlEntry(
    card: PopulatedSimulatorCard,
    zone: SimulatorZone,
    options: CardSheetOptions,
  ) {
    const entries = this.getControlActionButtons(card);
    const toControlSheet: SheetEntry = {
      text: 'Give control to...',
      icon: 'push-outline',
      event: 'card-give-control',
      handler: () => this.showControlActions(null, card, zone, options),
    };
    // One button goes straight into the main sheet, while several are folded behind one entry.
    // With three buttons the player sees `Give control to...`, with one that button itself, and
    // with none nothing.
    return entries.length > 1 ? [toControlSheet] : entries;
  }

  private wayBack(
    text: string,
    card: PopulatedSimulatorCard,
    zone: SimulatorZone,
    options: CardSheetOptions,
  ) {
    const handler = () => this.showCardActions(null, card, zone, options);
    return { text, cssClass: 'light', handler };
  }

  /** A sheet that would hold nothing but "Cancel" is not shown. */
  private async show(
    trigger: Event | Nil,
    card: PopulatedSimulatorCard,
    sheet: TableSheet,
  ): Promise<void> {
    // An entry without a `when` key counts as offered, but a key that holds undefined counts as
    // hidden. An empty list passes `every` as well. A read-only, invisible card without control
    // entries has just the details entry with a false condition, and ends here.
    if (sheet.entries.every((entry) => 'when' in entry && !entry.when)) return;
    // The sheet is spread last so that its own events replace the defaults. The control sheet, for
    // instance, brings its show event but keeps the default cancel event.
    await this.sheets.show({
      trigger,
      label: card.name,
      subHeader: this.simulator.isCardVisible(card) ? card.name : undefined,
      showEvent: 'card-move-menu-show',
      cancelEvent: 'card-move-menu-cancel',
      ...sheet,
    });
  }
}
