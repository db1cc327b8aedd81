/*
 * Shows the general list picker in a modal, set up for binders. The component joins the caller's
 * options with a set of rules that tell the picker where binders come from and how to search, sort
 * and describe them. The picker does the rest, and its closing event dismisses the modal.
 */
import { Component, inject } from '@angular/core';
import { map } from 'rxjs';
import {
  type Binder,
  BINDER_SORT_MODES,
  BinderQuickSearch,
  BinderSort,
  type BinderSortMode,
  CollectionService,
  getBinderName,
} from '#collection/core';
import {
  LIST_PICKER_OPTIONS,
  ListPicker,
  ListPickerComponent,
  type ListPickerRules,
} from '#decks/picker';
import { ModalAwareDirective } from '#shell/services';
import type { BinderPickerOptions } from './binder-picker-options';

@Component({
  selector: 'qv-modal-binder-picker',
  imports: [ListPickerComponent],
  template: '<qv-list-picker [picker]="picker" (closed)="dismiss($event)" />',
})
export class ModalBinderPickerComponent extends ModalAwareDirective {
  private readonly options: BinderPickerOptions = inject(LIST_PICKER_OPTIONS);
  /**
   * Must stay below `options`, which it reads. The rules call `inject`, which works here because
   * field initializers run in an injection context.
   */
  protected readonly picker = new ListPicker<Binder>(this.options, binderRules(this.options));
}

function binderRules(options: BinderPickerOptions): ListPickerRules<Binder, BinderSortMode> {
  const collection = inject(CollectionService);
  const quickSearch = inject(BinderQuickSearch);
  const { showMerge, showWarning, showFinishSelect, showQuantitySelect } = options;
  // The rows show no prices.
  const sortModes = BINDER_SORT_MODES.filter((mode) => !mode.includes('price'));

  // A stored price mode is not among `sortModes`, so the picker falls back to sorting by name.
  return {
    noun: 'binder',
    population$: collection.query.selectActiveBinders$,
    selected: options.selectedBinder,
    // Filters the given binders instead of returning the hits, so their order is kept: hits C, A
    // on binders A, B, C give A, C.
    search: (term, binders) =>
      quickSearch
        .getQuickSearchResults(term, { binders })
        .pipe(map((hits) => binders.filter(({ id }) => hits.some((hit) => hit.id === id)))),
    sortModes,
    sortMode$: collection.query.selectBinderSortMode$.pipe(
      map((stored) => sortModes.find((mode) => mode === stored) ?? 'name: a-z'),
    ),
    setSortMode: (mode) => collection.updateBinderSortMode(mode),
    sort: (binders, mode) => BinderSort.sort(binders, mode),
    kind: {
      label: 'Type',
      description: 'Only display binders of the selected type, chosen below.',
      kindOf: ({ type }) => type,
      restrictTo: options.restrictToTypes,
      selectable: options.showTypeSelect,
    },
    nameOf: getBinderName,
    // A total that is zero or missing reads as 'Empty'.
    summaryOf: ({ totalCards, type }) => [totalCards ? String(totalCards) : 'Empty', type],
    emptyText: () => 'No binders found.',
    receivesCards: true,
    hasCardOptions: () => !!(showFinishSelect || showMerge || showQuantitySelect),
    offersMerge: ({ list, card, finish }) =>
      typeof showMerge === 'function' ? showMerge(list, card, finish) : showMerge,
    warningOf: ({ list, card, finish }) => showWarning?.(list, card, finish),
  };
}
