/*
 * Supplies the notices below the rows with their state: the heading for cards that could not be
 * loaded, whether the binder is locked, and the actions offered when a search has ended. These are
 * computed signals, so the template follows the view's mode and search without subscriptions of
 * its own.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, bookOutline, cloudUpload, lockClosed } from 'ionicons/icons';
import {
  type EndedSearch,
  EndOfResultsComponent,
  SearchEndButtonsComponent,
} from '#cards/components';
import { ActiveBinderService } from '#collection/core';
import {
  DebouncedClickDirective,
  EmptyStateComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
} from '#ui';
import type { BinderView } from './binder-view';

/** What stands below a binder's last row: that it is empty or locked, or that the search has ended. */
@Component({
  selector: 'app-binder-notices',
  imports: [
    DebouncedClickDirective,
    EmptyStateComponent,
    EndOfResultsComponent,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    RequestFailedComponent,
    SearchEndButtonsComponent,
  ],
  templateUrl: './binder-notices-component.html',
  styleUrl: './binder-notices-component.css',
})
export class BinderNoticesComponent {
  readonly view = input.required<BinderView>();
  readonly hasRows = input(false);

  private readonly unloaded = toSignal(inject(ActiveBinderService).unloaded$);

  protected readonly unloadedHeading = computed(() => {
    const count = this.unloaded();
    return `${count} ${count === 1 ? 'card' : 'cards'} of this binder could not be loaded.`;
  });
  /**
   * A binder that the user can't edit doesn't count as locked, because there would be nothing to
   * unlock.
   */
  protected readonly isLocked = computed(
    () => this.view().canEdit() && !this.view().mode.editing(),
  );
  protected readonly ended = computed((): EndedSearch => {
    const { search } = this.view();
    return {
      // The arrow functions keep `search` as the receiver of the calls. `filtersActive` asks again
      // each time it is called, and filters that are set but switched off count as inactive.
      retry: () => search.retry(),
      resetSearch: (focus) => search.resetSearch(focus),
      filtersActive: () => search.filtersEnabled() && search.filtersActive(),
    };
  });

  constructor() {
    addIcons({ add, bookOutline, cloudUpload, lockClosed });
  }
}
