/*
 * Runs the searches that a card's ability makes through a zone of the table. A search offers the
 * matching cards in a picker, settles where the picked ones go, and then moves the searching card
 * and the found cards in one step. Fetch lands and general search abilities differ in the options
 * they hand to that path and in how they treat a shuffle. The picker must have answered, and a
 * destination been settled, before the board changes.
 */
import { inject, Injectable } from '@angular/core';
import { type Card, isFetchableBy } from '#cards/core';
import { CardPickerService } from '#search/picker';
import {
  type PopulatedSimulatorCard,
  type SimulatorRole,
  SimulatorService,
  type SimulatorZone,
  type ZoneTarget,
} from '#simulator/core';
import { PromptsService } from '#ui';
import { Arrays, Strings } from '#util';
import { TablePrompts } from '../../actions/table-prompts';
import { TableSheets } from '../../actions/table-sheets';
import { powerAndToughness } from '../card-facts';

export interface SearchZoneOptions {
  filterFn?: (card: PopulatedSimulatorCard) => boolean;
  multiple?: boolean;
}

export interface FetchOptions extends SearchZoneOptions {
  /** Where the searching card goes if something is found. */
  moveSourceTo?: SimulatorZone;
  moveSourceToTarget?: ZoneTarget;
  /**
   * Without a value the found cards stay where they are, though the searching card can still move.
   */
  moveFoundTo?: SimulatorZone | 'prompt';
  moveFoundToTarget?: ZoneTarget;
  moveFoundToRole?: SimulatorRole;
  /** Shuffles the searched zone before the found cards leave it. */
  shuffleSourceZone?: boolean;
}

interface Destination {
  zone: SimulatorZone;
  target?: ZoneTarget;
}

/**
 * Compared with the size of the whole zone, not with the cards that pass the filter: a library of
 * 50 shows the search field even if two cards fit.
 */
const MAX_CARDS_WITHOUT_SEARCH = 10;

/** Lets a card search the library or the sideboard. */
@Injectable()
export class ZoneSearches {
  private readonly simulator = inject(SimulatorService);
  private readonly cardPicker = inject(CardPickerService);
  private readonly sheets = inject(TableSheets);
  private readonly ask = inject(TablePrompts);
  private readonly prompts = inject(PromptsService);

  readonly activateFetchLand = async (card: PopulatedSimulatorCard): Promise<void> => {
    this.sheets.track('activate-fetchland');
    const { cards } = await this.fetchZoneToZone(card, 'library', {
      filterFn: (land) => isFetchableBy(card, land),
      moveSourceTo: 'graveyard',
      moveSourceToTarget: 'top',
      moveFoundTo: 'battlefield',
      moveFoundToRole: 'mana',
    });
    // The shuffle comes after the found land has left the library and joins the step that moved
    // it. With no card, the search returned before any move, so the fetch land is still in its
    // place.
    if (cards.length) this.simulator.inLastStep(() => this.simulator.shuffle('library'));
    else await this.offerShuffle('No fetchable Land cards found in Library.');
  };

  /** The search of an ability that leaves it to the player where the found cards go. */
  async searchFor(card: PopulatedSimulatorCard, zone: 'library' | 'sideboard', multiple?: boolean) {
    const isLibrary = zone === 'library';
    const { cards } = await this.fetchZoneToZone(card, zone, {
      moveFoundTo: 'prompt',
      moveFoundToTarget: 'top',
      multiple,
      shuffleSourceZone: isLibrary,
    });
    if (isLibrary && !cards.length) await this.offerShuffle('No cards found in Library.');
  }

  readonly fetchZoneToZone = async (
    card: PopulatedSimulatorCard,
    zone: SimulatorZone,
    options: FetchOptions = {},
  ): Promise<{ cards: PopulatedSimulatorCard[]; moved?: Destination }> => {
    const { simulator } = this;
    const cards = (await this.searchZone(zone, options)) ?? [];
    if (!cards.length) return { cards };

    // A prompt may have to be awaited here, which the synchronous callback below cannot do. A
    // destination that stays undefined leaves the found cards in place, yet they are still
    // returned.
    const moved = await this.destinationOf(cards, zone, options);
    simulator.asOneStep(() => {
      this.moveSource(card, options);
      if (moved) this.moveFound(cards, zone, moved, options);
    });
    return { cards, moved };
  };

  /** Offers one card of each printing. Gives nothing if none fits, or none is picked. */
  readonly searchZone = async (
    zone: SimulatorZone,
    { filterFn = () => true, multiple }: SearchZoneOptions = {},
  ): Promise<PopulatedSimulatorCard[] | undefined> => {
    this.sheets.track(`activate-zone-search-${zone}`);
    const cards = this.simulator.zone(zone);
    // Four copies with the same `id` become one offer.
    const offered = Arrays.uniqueValuesByKey(cards.filter(filterFn), 'id');
    if (!offered.length) return undefined;

    // The picker hands back plain cards, so they are matched by `id` to the instances on the
    // table. The offer holds one card per `id`, which makes the match unambiguous.
    const instanceOf = ({ id }: Card) => offered.find((card) => card.id === id);
    const picking = this.cardPicker.chooseCard({
      population: offered.sort((a, b) => a.name.localeCompare(b.name)),
      populationDefault: true,
      populationOnly: true,
      populationSearchFn: (term) => {
        const pattern = Strings.generateFuzzyRegex(term.trim());
        return (card) => pattern.test(instanceOf(card)?.searchText ?? '');
      },
      debounceTime: 100,
      showSearch: cards.length > MAX_CARDS_WITHOUT_SEARCH,
      showFinishSelect: false,
      showSortModes: false,
      showDetailLabels: powerAndToughness,
      multiple,
    });
    const picked = await this.sheets.answerOf(picking);
    // No answer gives undefined, and a selection without a match is dropped.
    return picked?.selections?.flatMap((card) => instanceOf(card) ?? []);
  };

  private moveSource(card: PopulatedSimulatorCard, options: FetchOptions): void {
    // The zone is looked up at the moment of the move, since answers were awaited in between; a
    // card that is in no zone any more stays untouched.
    const zone = this.simulator.getCardZone(card);
    if (!options.moveSourceTo || !zone) return;
    const placement = { target: options.moveSourceToTarget, known: true };
    this.simulator.move(card, 0, zone, options.moveSourceTo, placement);
  }

  private moveFound(
    cards: readonly PopulatedSimulatorCard[],
    from: SimulatorZone,
    { zone, target }: Destination,
    { moveFoundToRole, shuffleSourceZone }: FetchOptions,
  ): void {
    const { simulator } = this;
    // Shuffling after the moves would scatter cards that were just put on top of the same library.
    if (shuffleSourceZone) simulator.shuffle(from);
    for (const card of cards) {
      const role = moveFoundToRole ?? simulator.defaultRole(card);
      simulator.move(card, 0, from, zone, { target, role, known: true });
    }
    // Two cards put on top of the shuffled library set its visible count to 2. Cards sent to the
    // bottom don't change it.
    if (shuffleSourceZone && zone === 'library' && target !== 'bottom') {
      simulator.setLibraryVisibleCount(cards.length);
    }
  }

  private async destinationOf(
    cards: PopulatedSimulatorCard[],
    searched: SimulatorZone,
    { moveFoundTo, moveFoundToTarget }: FetchOptions,
  ): Promise<Destination | undefined> {
    if (moveFoundTo !== 'prompt') {
      return moveFoundTo && { zone: moveFoundTo, target: moveFoundToTarget };
    }
    const subject = cards.length > 1 ? `${cards.length} cards` : cards[0]?.name;
    return this.ask.promptZone({
      subHeader: `${subject} will be put into the new zone.`,
      exclude: searched,
      libraryTargets: 'both',
    });
  }

  private async offerShuffle(message: string): Promise<void> {
    const question = { header: 'Shuffle?', message, defaultProceedLabel: 'Shuffle' };
    await this.sheets.answerOf(this.prompts.promptChoice(question));
    this.simulator.shuffle('library');
  }
}
