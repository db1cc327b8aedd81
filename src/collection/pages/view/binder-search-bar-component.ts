/*
 * Joins the binder view to its search bar and offers shortcuts to the view's lock and statistics.
 * The view is handed in as an input, and the bar found in the template is written back into the
 * view's search state, so that code holding only the view can reach it. The lock button goes
 * through the view's edit mode, and the statistics open in a named outlet.
 */
import { Component, effect, inject, input, viewChild } from '@angular/core';
import { addIcons } from 'ionicons';
import { lockClosed, lockOpen, pieChart } from 'ionicons/icons';
import { FiltersButtonComponent, sortModeText } from '#cards/components';
import { BINDER_CARD_SORT_MODES, CollectionService } from '#collection/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import {
  ChoiceComponent,
  mediaSignal,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  SearchBarComponent,
  TourStepDirective,
} from '#ui';
import { BINDER_ROUTES } from '../binder-routes';
import type { BinderView } from './binder-view';

/** The bar above a binder's rows: the lock, the term, the filters, the order and the statistics. */
@Component({
  selector: 'app-binder-search-bar',
  imports: [
    ChoiceComponent,
    FiltersButtonComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    SearchBarComponent,
    TourStepDirective,
  ],
  templateUrl: './binder-search-bar-component.html',
  styles: `
    :host {
      display: contents;
    }
    .end {
      display: flex;
      align-items: center;
      gap: var(--q-1);
    }
  `,
})
export class BinderSearchBarComponent {
  readonly view = input.required<BinderView>();
  readonly narrow = input(false);

  private readonly outlets = inject(NamedOutletService);
  private readonly bar = viewChild(SearchBarComponent);

  protected readonly collection = inject(CollectionService);
  protected readonly sortModes = BINDER_CARD_SORT_MODES;
  protected readonly sortText = sortModeText;
  protected readonly sortMode = signalOf(this.collection.query.selectSortByMode$);
  protected readonly hasRoom = mediaSignal('>=sm');

  constructor() {
    addIcons({ lockClosed, lockOpen, pieChart });
    // An effect runs after the required input is bound, so reading view() is allowed here though
    // not directly in the constructor. It runs again when the view or the bar changes, and stores
    // undefined while the template shows no bar.
    effect(() => this.view().search.searchbar.set(this.bar()));
  }

  protected toggleLock(): void {
    const { mode } = this.view();
    void this.bar()?.restoreFocus();
    // Leaving edit mode goes through save(), not setEditing(false), so locking from here takes the
    // same path as the save shortcut.
    if (mode.editing()) mode.save();
    else mode.setEditing(true);
  }

  protected viewStats(): void {
    const id = this.view().id();
    if (id) void this.outlets.navigate(BINDER_ROUTES.stats(id));
  }
}
