import { computed, Directive, input, output } from '@angular/core';
import { SyncState } from '#core';

/** What the status block and the button are both told about an item. */
@Directive()
export abstract class SyncResolutionControl {
  /** The item matches its saved copy, or in a conflict the incoming one. */
  readonly equivalent = input<boolean | null | undefined>(false);
  readonly itemType = input('item');
  readonly state = input<SyncState | null | undefined>(SyncState.Disabled);

  readonly useOurs = output();
  readonly useTheirs = output();

  protected readonly isConflict = computed(() => this.state() === SyncState.Obsolete);
}
