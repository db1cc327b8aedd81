/*
 * Binds the deck's search field to the DeckSearch it is given, and locks or unlocks the deck. The
 * search bar is published into the search object, through which other components can reach it
 * without knowing this row. Wording, delay and lock action all follow from whether the deck is
 * being edited, which is read from DeckView, while the changes themselves go through DeckCommands.
 */
import { Component, computed, effect, inject, input, viewChild } from '@angular/core';
import { addIcons } from 'ionicons';
import { lockClosed, lockOpen, pieChart } from 'ionicons/icons';
import { FiltersButtonComponent, sortModeText } from '#cards/components';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { DecksService } from '#decks/core';
import { NamedRouterLink, NamedRouterLinkActive } from '#navigation';
import {
  ChoiceComponent,
  mediaSignal,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  SearchBarComponent,
  TourStepDirective,
} from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';
import type { DeckSearch } from '../search/deck-search';

const GROUP_BY_MODES = [
  'mana value',
  'color',
  'name',
  'price: high to low',
  'price: low to high',
  'tags',
  'type: mv',
  'type: a-z',
  'rarity',
];

/** The lock, the search field, the filters and, where there is room, the grouping and the charts. */
@Component({
  selector: 'qv-deck-search-row',
  imports: [
    ChoiceComponent,
    FiltersButtonComponent,
    NamedRouterLink,
    NamedRouterLinkActive,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    SearchBarComponent,
    TourStepDirective,
  ],
  templateUrl: './deck-search-row-component.html',
  styles: `
    :host {
      display: block;
    }
    qv-search-bar {
      flex: 1;
      min-width: 0;
    }
    .end {
      display: contents;
    }
  `,
})
export class DeckSearchRowComponent {
  readonly search = input.required<DeckSearch>();
  readonly narrow = input(false);

  /**
   * Must stay above `groupByModes`, whose initialiser already calls it.
   */
  private readonly access = inject(AccessService);
  private readonly commands = inject(DeckCommands);
  private readonly bar = viewChild(SearchBarComponent);

  protected readonly decks = inject(DecksService);
  protected readonly view = inject(DeckView);
  protected readonly largerDevice = mediaSignal('>=sm');
  /**
   * Worked out once, when the component is created. A right to group by tags that is gained or
   * lost later shows only in a new instance.
   */
  protected readonly groupByModes = GROUP_BY_MODES.filter(
    (mode) => mode !== 'tags' || this.access.can(ACCESS_ACTIONS.decks.GROUP_CARDS_BY_TAGS),
  );
  /**
   * The pattern is tied to the end, so a text that ends in "mv" gets "MV", and the same letters
   * elsewhere stay as they are.
   */
  protected readonly modeText = (mode: string) => sortModeText(mode).replace(/mv$/, 'MV');
  /**
   * Two independent choices make four texts: editing in the maybe zone gives "Add / filter ideas",
   * a locked deck in another zone "Search / filter cards".
   */
  protected readonly placeholder = computed(() => {
    const verb = this.view.editing() ? 'Add' : 'Search';
    return `${verb} / filter ${this.view.zone() === 'maybe' ? 'ideas' : 'cards'}`;
  });
  /** What is answered on the device needn't wait for a pause. */
  protected readonly debounce = computed(() =>
    !this.view.editing() && this.search().searchDefault() ? 50 : 500,
  );

  constructor() {
    addIcons({ lockClosed, lockOpen, pieChart });
    // Runs again when the bar appears or goes and when another search is passed in. Without a bar
    // it sets undefined, which readers of `searchbar` must expect.
    effect(() => this.search().searchbar.set(this.bar()));
  }

  protected toggleLock(): void {
    this.search().restoreFocus();
    if (this.view.editing()) this.commands.save();
    else this.commands.unlock();
  }
}
