/*
 * Builds the entries for a zone's action sheet from the state of the game, then opens it through
 * `TableSheets`. `showZoneActionsMenu` sends the hand and the library to their own sheets, which
 * add entries to the common ones from `getZoneActions`. The sheets meet in the private `show`,
 * which checks the lock and names the analytics events. Entries that need a number or a
 * destination go on to `XCardActions` or `TablePrompts`.
 */
import { inject, Service } from '@angular/core';
import { SimulatorInteractionService, SimulatorService, type SimulatorZone } from '#simulator/core';
import { DomEvents, type Nil, Strings } from '#util';
import { TablePrompts } from './table-prompts';
import { type SheetEntry, TableSheets } from './table-sheets';
import { XCardActions } from './x-card-actions';

/** The action sheets of the hand, the library and every other zone. None opens on a locked board. */
@Service()
export class ZoneSheets {
  private readonly simulator = inject(SimulatorService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly sheets = inject(TableSheets);
  private readonly ask = inject(TablePrompts);
  private readonly x = inject(XCardActions);

  readonly showZoneActionsMenu = (event: Event | Nil, zone: SimulatorZone): Promise<void> => {
    if (zone === 'library') return this.showLibraryActionsMenu(event);
    if (zone === 'hand') return this.showHandActionsMenu(event);
    const header = `${Strings.capitalizeFirst(zone)} actions`;
    return this.show(event, zone, header, this.getZoneActions(zone));
  };

  readonly showHandActionsMenu = (event?: Event | Nil): Promise<void> => {
    const { simulator, interaction } = this;
    // Labels and conditions are worked out once, when the sheet is opened, and don't follow later
    // changes.
    return this.show(event, 'hand', 'Hand actions', [
      {
        when: !simulator.isView('hand'),
        text: `${interaction.isHandbarActive(simulator) ? 'Hide' : 'Show'} hand`,
        event: 'toggle-handbar',
        handler: () => interaction.toggleHandbar(simulator),
      },
      ...this.getZoneActions('hand'),
      {
        when: simulator.hasCards('hand'),
        text: 'Discard random card',
        handler: () => simulator.discardRandom(),
      },
      { text: 'Draw a card', handler: () => simulator.draw() },
    ]);
  };

  readonly showLibraryActionsMenu = (event?: Event | Nil): Promise<void> => {
    const { simulator, x } = this;
    // Shared by the entries that need cards in the library. Shuffling the graveyard in checks the
    // graveyard instead, so it can still be offered when the library is empty.
    const when = simulator.hasCards('library');
    return this.show(event, 'library', 'Deck / Library actions', [
      ...this.getZoneActions('library'),
      ...(['top', 'bottom'] as const).map((source) => ({
        when,
        text: `Move ${source} X cards to...`,
        icon: 'move-outline',
        handler: () => x.moveXCards('library', { source }),
      })),
      { when, text: 'Cascade for X...', icon: 'albums-outline', handler: x.cascadeCards },
      { when, text: 'Manifest X cards...', icon: 'sparkles-outline', handler: x.manifestX },
      { when, text: 'Scry X cards', icon: 'eye-outline', handler: () => x.setScryAmount() },
      {
        when: simulator.hasCards('graveyard'),
        text: 'Shuffle graveyard into library',
        icon: 'shuffle-outline',
        handler: () => simulator.shuffleGraveyardIntoLibrary(),
      },
      {
        when,
        text: 'Shuffle library',
        icon: 'shuffle-outline',
        handler: () => simulator.shuffle('library'),
      },
    ]);
  };

  /** The entries that every zone's sheet has. */
  readonly getZoneActions = (zone: SimulatorZone): SheetEntry[] => {
    const { simulator } = this;
    // An empty zone has nothing to reveal or move, so the other sheets can spread this result
    // without a check.
    if (!simulator.hasCards(zone)) return [];
    const name = this.nameOf(zone);
    return [
      {
        when: simulator.isZoneRevealed(zone),
        text: `Stop revealing ${name}`,
        icon: 'eye-off-outline',
        handler: () => simulator.revealZone(zone, false),
      },
      {
        when: simulator.isZoneHidden(zone),
        text: `Reveal ${name}`,
        icon: 'eye-outline',
        handler: () => simulator.revealZone(zone, true),
      },
      { text: `Move ${name} to...`, icon: 'move-outline', handler: () => this.moveAll(zone) },
    ];
  };

  /** The entry of another sheet that leads to the zone's own. */
  entryFor(zone: SimulatorZone): SheetEntry {
    return {
      text: `${this.nameOf(zone)} actions`,
      icon: 'ellipsis-horizontal-outline',
      // There is no DOM event to stop, hence null. The entry isn't `immediate`, so `TableSheets`
      // delays it by 250 ms, which gives the first sheet time to close before the next one opens.
      handler: () => this.showZoneActionsMenu(null, zone),
    };
  }

  /**
   * The fallback keeps the wording readable for a zone without a config.
   */
  private nameOf(zone: SimulatorZone, fallback = 'current zone'): string {
    return this.simulator.getZoneConfig(zone)?.name ?? fallback;
  }

  /**
   * Cards from the library can't go back to it: without `libraryTargets`, `exclude` removes it
   * from the list. From any other zone, both ends of the library are offered. Closing the sheet
   * rejects the prompt, so the move below isn't reached.
   */
  private async moveAll(from: SimulatorZone): Promise<void> {
    const { zone, target } = await this.ask.promptZone({
      header: `Move ${this.nameOf(from)} to...`,
      subHeader: 'All cards will be moved.',
      exclude: from,
      libraryTargets: from === 'library' ? undefined : 'both',
    });
    this.simulator.moveAll(from, zone, { target });
  }

  private async show(
    trigger: Event | Nil,
    zone: SimulatorZone,
    header: string,
    entries: SheetEntry[],
  ): Promise<void> {
    // Comes before the lock check, so that a tap on a locked board doesn't reach the elements
    // around it either.
    DomEvents.stopPropagation(trigger);
    if (!this.interaction.isUnlocked(this.simulator)) return;
    // The hand and the library have event names of their own, and other zones share one: the
    // graveyard sends `zone-action-menu-show`.
    const kind = zone === 'hand' || zone === 'library' ? zone : 'zone';
    // An empty zone still opens its sheet, with a line that says so, since some entries don't
    // depend on its cards.
    const isEmpty = !this.simulator.hasCards(zone);
    await this.sheets.show({
      header,
      subHeader: isEmpty ? `No cards in ${this.nameOf(zone, 'zone')}.` : undefined,
      entries,
      showEvent: `${kind}-action-menu-show`,
      cancelEvent: `${kind}-action-menu-cancel`,
    });
  }
}
