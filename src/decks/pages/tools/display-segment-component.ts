/*
 * Offers the settings for how decks and their prices are displayed. The current values come as
 * signals from the query of DecksService, and the computed members derive from them which choices
 * to offer and how to describe the price range. The deck itself matters only for whether it is a
 * commander deck.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { CardSizeRowComponent } from '#decks/components';
import {
  type Deck,
  DECK_DISPLAY_MODES,
  type DeckSearchDisplayMode,
  DECK_SEARCH_DISPLAY_MODES,
  DecksService,
  isCommanderDeck,
  PRICE_SUMMARY_RANGES,
  type PriceSummaryRange,
} from '#decks/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import { CARDS_PREFERENCES } from '#shell/services';
import { ChoiceRowComponent, ToggleRowComponent } from '#ui';
import { Strings } from '#util';
import { ToolRowComponent } from './tool-row-component';

/**
 * These are the values of the modes, and groupText makes the labels from them. Renaming 'tags'
 * would break the access check in groupModes.
 */
const GROUP_MODES = ['mana value', 'color', 'name', 'tags', 'type: mv', 'type: a-z', 'rarity'];

/**
 * Each phrase is set between "Show the" and a full stop in rangeDescription, so it starts in lower
 * case and has no end mark.
 */
const RANGE_PHRASES: Record<PriceSummaryRange, string> = {
  average: 'average price across all common versions',
  budget: 'lowest market price across all versions -- NO damaged cards',
  exact: 'price for the card version and finish selected',
  highest: 'highest price across all versions',
  lowest: 'lowest price across all versions -- includes damaged cards',
};

/** How decks and their prices are shown. The settings hold for all decks. */
@Component({
  selector: 'app-display-segment',
  imports: [CardSizeRowComponent, ChoiceRowComponent, ToggleRowComponent, ToolRowComponent],
  templateUrl: './display-segment-component.html',
  styleUrl: '../side-page.css',
})
export class DisplaySegmentComponent {
  /**
   * May be absent: the settings can be shown without a deck.
   */
  readonly deck = input<Deck>();

  private readonly access = inject(AccessService);
  protected readonly decks = inject(DecksService);
  protected readonly outlets = inject(NamedOutletService);
  private readonly query = this.decks.query;

  protected readonly displayMode = signalOf(this.query.selectDisplayMode$);
  protected readonly stacksMode = signalOf(this.query.selectDisplayModeStacks$);
  protected readonly searchMode = signalOf(this.query.selectSearchDisplayMode$);
  protected readonly groupByMode = signalOf(this.query.selectGroupByMode$);
  protected readonly showsCommanders = signalOf(this.query.selectShowCommanders$);
  protected readonly range = signalOf(this.query.selectPriceSummaryRange$);
  protected readonly showsPrices = signalOf(this.query.selectDisplayCardPrices$);
  protected readonly showsMissing = signalOf(this.query.selectDisplayMissingCards$);
  protected readonly showsFinish = signalOf(this.query.selectDisplayCardFinish$);

  protected readonly displayModes = DECK_DISPLAY_MODES;
  /**
   * The set keeps 'default' in first place and drops a second one, should the list contain it as
   * well.
   */
  protected readonly searchModes: DeckSearchDisplayMode[] = [
    ...new Set(['default' as const, ...DECK_SEARCH_DISPLAY_MODES]),
  ];
  protected readonly ranges = PRICE_SUMMARY_RANGES;
  protected readonly preferences = CARDS_PREFERENCES;
  /**
   * Only an ending 'mv' or 'a-z' is put in capitals: 'type: mv' becomes 'Type: MV', 'type: a-z'
   * becomes 'Type: A-Z', and 'mana value' just 'Mana value'.
   */
  protected readonly groupText = (mode: string) =>
    Strings.capitalizeFirst(mode.replace(/mv$|a-z$/, (letters) => letters.toUpperCase()));

  protected readonly groupModes = computed(() =>
    GROUP_MODES.filter(
      (mode) => mode !== 'tags' || this.access.can(ACCESS_ACTIONS.decks.GROUP_CARDS_BY_TAGS),
    ),
  );
  /**
   * Card size matters in two of the display modes only, and even there the user needs the access
   * right.
   */
  protected readonly canAdjustSize = computed(
    () =>
      ['stacks', 'visual'].includes(this.displayMode()) &&
      this.access.can(ACCESS_ACTIONS.cards.GENERAL.ADJUST_SIZE),
  );
  protected readonly isCommander = computed(() => isCommanderDeck(this.deck()));
  protected readonly rangeDescription = computed(() => {
    // A range without a phrase falls back to the general hint. For 'highest' the text reads:
    // "HIGHEST" - Show the highest price across all versions.
    const phrase = RANGE_PHRASES[this.range()];
    return phrase
      ? `"${this.range().toUpperCase()}" - Show the ${phrase}.`
      : 'Choose what prices are displayed when estimating deck value.';
  });
}
