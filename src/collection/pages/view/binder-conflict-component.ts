/*
 * Feeds four streams of the active binder into `conflictContext` and shows the outcome in the
 * generic list-conflict element. `describeConflict` supplies the totals and the card statistics.
 * The user's choice goes to the collection service together with `context.current`, the binder
 * that the shown figures describe. While `context()` is empty, nothing is rendered.
 */
import { Component, inject, input } from '@angular/core';
import { ActiveBinderService, CollectionService } from '#collection/core';
import { conflictContext, ListConflictComponent } from '#decks/components';
import { describeConflict } from './binder-conflict';
import type { BinderView } from './binder-view';

/** Lets the user choose between this device's binder and the newer one on the server. */
@Component({
  selector: 'app-binder-conflict',
  imports: [ListConflictComponent],
  template: `
    @if (context(); as context) {
      @let totals = context.details.totals;
      <qv-list-conflict
        subject="This option"
        [context]="context"
        [rows]="[
          {
            label: 'Total',
            current: totals.current,
            head: totals.head,
            stats: context.details.stats.cards,
          },
        ]"
        [totals]="totals"
        (viewChanges)="view().mode.openEditPane('changes')"
        (useOurs)="collection.resolveConflictOurs(context.current)"
        (useTheirs)="collection.resolveConflictTheirs(context.current)"
      />
    }
  `,
  styles: ':host { display: block }',
})
export class BinderConflictComponent {
  readonly view = input.required<BinderView>();

  private readonly active = inject(ActiveBinderService);

  protected readonly collection = inject(CollectionService);
  /**
   * This initializer reads `active` at once, and class fields are initialized from top to bottom,
   * so `active` has to stay above it.
   */
  protected readonly context = conflictContext(
    'binder',
    {
      current: this.active.binder$,
      head: this.active.head$,
      dirty: this.active.dirty$,
      modified: this.active.modified$,
    },
    describeConflict,
  );
}
