/*
 * Offers a select for the collection mode, another for the deck mode while a deck is open, and a
 * button for adding a synergy to users who may do so. The selects keep no state of their own: they
 * read and set the mode signals of the shared synergies service, where a change leads to a new
 * query.
 */
import { Component, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { SynergyQueryService } from '#cards/components';
import { ChoiceComponent, NavFiltersButtonComponent, NavFiltersComponent } from '#ui';
import { CardSynergies } from './card-synergies';

@Component({
  selector: 'qv-synergy-filters',
  imports: [ChoiceComponent, NavFiltersButtonComponent, NavFiltersComponent],
  template: `
    <qv-nav-filters background="false" lines="false">
      @for (select of selects; track select.label) {
        @if (select.isOffered()) {
          <qv-choice
            subHeader="Choose how to filter displayed synergies."
            [class.is-on]="select.mode() !== 'all'"
            [label]="select.label"
            [placeholder]="select.placeholder"
            [options]="select.options"
            [textOf]="select.textOf"
            [value]="select.mode()"
            (chosen)="select.mode.set($event)"
          />
        }
      }
      @if (synergies.canAdd()) {
        <qv-nav-filters-button
          slot="end"
          label="Synergy"
          aria-label="Add synergy"
          icon="add"
          color="secondary"
          condensed="false"
          (click)="synergies.goToAddSynergy()"
        />
      }
    </qv-nav-filters>
  `,
  styleUrls: ['../filter-bar.css', '../widgets/choice.css'],
})
export class SynergyFiltersComponent {
  protected readonly synergies = inject(CardSynergies);

  /**
   * Has to follow the synergies field, which it reads during initialisation. Each mode is the
   * service's writable signal itself and not a copy of its value, so the template can set it
   * directly.
   */
  protected readonly selects = [
    {
      ...choicesOf(SynergyQueryService.COLLECTION_MODES),
      label: 'Collection Synergy Mode',
      placeholder: 'All',
      mode: this.synergies.collectionMode,
      // A function, because the template calls isOffered here just as it calls the signal in the
      // other entry.
      isOffered: () => true,
    },
    {
      ...choicesOf(SynergyQueryService.DECK_MODES),
      label: 'Deck Synergy Mode',
      placeholder: 'Any',
      mode: this.synergies.deckMode,
      isOffered: this.synergies.isDeckOpen,
    },
  ];

  constructor() {
    addIcons({ add });
  }
}

/**
 * Splits the modes into the bare values that the select works with and a lookup for the titles it
 * displays.
 */
function choicesOf(modes: readonly { value: string; title: string }[]) {
  return {
    options: modes.map(({ value }) => value),
    // A value that isn't among the modes is displayed as it is.
    textOf: (mode: string) => modes.find(({ value }) => value === mode)?.title ?? mode,
  };
}
