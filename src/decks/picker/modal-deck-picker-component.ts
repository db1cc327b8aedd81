/*
 * Opens the shared list picker for decks. The modal takes the caller's options by injection, turns
 * them into deck rules and hands both to a `ListPicker`, which `qv-list-picker` shows; what that
 * emits on closing becomes the result of the modal. The rules connect the picker to the deck
 * store, the quick search and the tags.
 */
import { Component, inject } from '@angular/core';
import { map } from 'rxjs';
import {
  type Deck,
  DECK_SORT_MODES,
  DeckQuickSearch,
  DeckSort,
  type DeckSortMode,
  DecksService,
  DeckTagsService,
  getDeckName,
  getKnownCounts,
  getZoneCountLabel,
  hasSideboard,
  isCommanderDeck,
} from '#decks/core';
import { ModalAwareDirective } from '#shell/services';
import type { DeckPickerOptions } from './deck-picker-options';
import { ListPicker } from './list-picker';
import { ListPickerComponent } from './list-picker-component';
import { LIST_PICKER_OPTIONS, type ListPickerRules } from './list-picker-options';

@Component({
  selector: 'qv-modal-deck-picker',
  imports: [ListPickerComponent],
  template: '<qv-list-picker [picker]="picker" (closed)="dismiss($event)" />',
})
export class ModalDeckPickerComponent extends ModalAwareDirective {
  /**
   * Has to stay above `picker`, whose initializer reads it.
   */
  private readonly options: DeckPickerOptions = inject(LIST_PICKER_OPTIONS);
  protected readonly picker = new ListPicker<Deck>(this.options, deckRules(this.options));
}

/**
 * Calls `inject`, so it may run only in an injection context, such as the field initializer above.
 */
function deckRules(options: DeckPickerOptions): ListPickerRules<Deck, DeckSortMode> {
  const decks = inject(DecksService);
  const tags = inject(DeckTagsService);
  const quickSearch = inject(DeckQuickSearch);
  const uis = decks.query.ui.signal('entities');
  const { showMerge, showWarning, showFinishSelect, showZoneSelect, showQuantitySelect } = options;

  return {
    noun: 'deck',
    population$: decks.query.selectActiveDecks$,
    selected: options.selectedDeck,
    // The quick search returns hits that wrap a deck, while the picker expects the bare decks in
    // the same order.
    search: (term, population) =>
      quickSearch
        .getQuickSearchResults(term, { decks: population })
        .pipe(map((hits) => hits.map(({ deck }) => deck))),
    sortModes: DECK_SORT_MODES,
    sortMode$: decks.query.selectDeckSortMode$,
    setSortMode: decks.updateDeckSortMode,
    sort: (lists, mode) => DeckSort.sort(lists, mode),
    kind: {
      label: 'Format',
      description: 'Only display decks matching the selected format, chosen below.',
      kindOf: ({ format }) => format,
      restrictTo: options.restrictToFormats,
      selectable: options.showFormatSelect,
      initial: options.showFormatSelectInitialValue,
      options$: options.formats,
      onSelected: options.onFormatSelected,
    },
    nameOf: getDeckName,
    // Reads the `uis` signal on each call, so a row's counts refresh when the UI state of its deck
    // changes.
    summaryOf: (deck) => [
      getZoneCountLabel(deck, { counts: getKnownCounts(deck, uis()[deck.id]) }),
      deck.format,
    ],
    tagsOf: (deck) => deck.tags?.map((name) => tags.getTag(name)) ?? [],
    emptyText: (format) => `No decks found. Showing ${format}.`,
    receivesCards: !!(showFinishSelect || showZoneSelect || showMerge || showQuantitySelect),
    // Quantity alone is no reason for a footer on a commander deck. With just `showQuantitySelect`
    // set, a commander deck gives false and another deck true, though `receivesCards` is true for
    // both.
    hasCardOptions: (deck) =>
      !!(showFinishSelect || showZoneSelect || showMerge) ||
      (!!showQuantitySelect && !isCommanderDeck(deck)),
    showZoneSelect,
    zonesOf: (deck) => (hasSideboard(deck) ? ['main', 'sb', 'maybe'] : ['main', 'maybe']),
    // `showMerge` may be a fixed value or a function that decides for each placement.
    offersMerge: ({ list, zone, card, finish }) =>
      typeof showMerge === 'function' ? showMerge(list, zone, card, finish) : showMerge,
    warningOf: ({ list, zone, card, finish }) => showWarning?.(list, zone, card, finish),
  };
}
