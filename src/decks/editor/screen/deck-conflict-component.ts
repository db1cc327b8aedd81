/*
 * Joins the active deck's streams into one conflict context, shows it as a row per changed zone,
 * and sends the user's choice to `DecksService`. Viewing the changes goes through `DeckCommands`
 * and resolves nothing.
 */
import { Component, computed, inject } from '@angular/core';
import { conflictContext, ListConflictComponent } from '#decks/components';
import { ActiveDeckService, countZone, DecksService, getZoneName } from '#decks/core';
import { DeckCommands } from '../page/deck-commands';
import { describeConflict } from '../page/describe-conflict';

/** The conflict panel of the active deck, with what differs in each zone. */
@Component({
  selector: 'qv-deck-conflict',
  imports: [ListConflictComponent],
  template: `
    @if (context(); as context) {
      <qv-list-conflict
        [context]="context"
        [rows]="rows()"
        [totals]="context.details.totals"
        (viewChanges)="commands.openEditPane('changes')"
        (useOurs)="decks.resolveConflictOurs(context.current)"
        (useTheirs)="decks.resolveConflictTheirs(context.current)"
      />
    }
  `,
})
export class DeckConflictComponent {
  private readonly active = inject(ActiveDeckService);

  protected readonly commands = inject(DeckCommands);
  protected readonly decks = inject(DecksService);
  /**
   * `describeConflict` supplies the `details` that the template and `rows` read. The panel is
   * absent while the context is empty.
   */
  protected readonly context = conflictContext(
    'deck',
    {
      current: this.active.deck$,
      head: this.active.head$,
      dirty: this.active.dirty$,
      modified: this.active.modified$,
    },
    describeConflict,
  );
  /**
   * The rows keep the order of `ALL_ZONES` and leave out zones without a difference, so decks that
   * differ just in name give no rows. The incoming copy may be missing, hence the `?.`.
   */
  protected readonly rows = computed(() => {
    const context = this.context();
    if (!context) return [];
    return context.details.zones.map((zone) => ({
      label: getZoneName(zone),
      current: countZone(context.current[zone]),
      head: countZone(context.head?.[zone]),
      stats: context.details.stats[zone],
    }));
  });
}
