/*
 * Finds the deck or binder that cards are added or moved to. It proposes a recent list, opens the
 * picker with options that depend on the request, and turns the answer into a target for the
 * transfer. The chosen id goes into a store, where the next proposal finds its default. Closing
 * the picker without a choice gives undefined and leaves that store as it was.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import type { Card } from '#cards/core';
import { type Binder, CollectionService, getBinderName, getRefList } from '#collection/core';
import { DynamicStore } from '#core';
import { type Deck, DecksService, type DeckZone, getDeckName, zoneOf } from '#decks/core';
import { DeckPickerService } from '#decks/picker';
import type { Nil } from '#util';
import { BinderPickerService } from '../picker';
import type {
  CardAddToMenuOptions,
  CardListType,
  CardMoveSource,
} from './card-add-to-menu-options';
import type { TransferTarget } from './card-add-to-operations';
import { describeInBinder, describeInDeck, inventoryWarning, isTracked } from './target-notes';
import type { OfferedCard, TransferChoice } from './transfer';

/** One opening of the add-to menu. With `from` the cards are moved. */
export interface AddToRequest extends CardAddToMenuOptions {
  /**
   * With `single` set, the first item is taken to be that card's entry, and its quantity limits a
   * move.
   */
  offered: readonly OfferedCard[];
  /** The card, if there is only one. */
  single?: Card;
  from?: CardMoveSource;
}

export interface ChosenTarget extends TransferTarget {
  name: string;
  choice: TransferChoice;
}

/** Asks for the deck or binder that cards go to, and remembers the answer until the app closes. */
@Service()
export class TargetChooser {
  private readonly binders = inject(CollectionService).query;
  private readonly decks = inject(DecksService).query;
  private readonly binderPicker = inject(BinderPickerService);
  private readonly deckPicker = inject(DeckPickerService);
  private readonly remembered = DynamicStore.createStore<{ deckId?: string; binderId?: string }>({
    name: 'card-add-to-menu',
    reentrant: true,
  });

  /**
   * With a type, the default is the binder that would be proposed without one, and `include` then
   * admits only that type. The inner call has no type, so it goes no deeper.
   */
  recentBinder(request: AddToRequest, type?: string): Binder | undefined {
    return this.binders.getRecent({
      default: type ? this.recentBinder(request)?.id : this.remembered.getValue().binderId,
      include: (binder) => isElsewhere(binder, request) && (!type || binder.type === type),
    });
  }

  recentDeck(request: AddToRequest): Deck | undefined {
    return this.decks.getRecent({
      default: this.remembered.getValue().deckId,
      include: (deck) => isElsewhere(deck, request),
    });
  }

  /** With a quick target, only the details are left to choose. */
  async chooseBinder(request: AddToRequest, quick?: Binder): Promise<ChosenTarget | undefined> {
    const { offered, single } = request;
    const result = await this.binderPicker.chooseBinder({
      ...this.pickerOptions('binder', request, this.binders.selectActiveBinders$, quick),
      selectedBinder: quick ?? this.recentBinder(request),
      showLabels: single && ((binder) => describeInBinder(binder, single)),
      // Merging is offered if the binder has entries for the chosen version or, without one, for
      // at least one of the offered cards.
      showMerge: (binder, version) =>
        version
          ? getRefList(binder, version).length > 0
          : offered.some(({ entry }) => getRefList(binder, entry).length),
    });
    if (!result?.selected) return undefined;
    const { selected, merge } = result;
    this.remembered.update({ binderId: selected.id });
    const name = getBinderName(selected);
    return { id: selected.id, type: 'binder', merge, name, choice: result };
  }

  async chooseDeck(request: AddToRequest, quick?: Deck): Promise<ChosenTarget | undefined> {
    const { offered, single } = request;
    // Without a chosen version, one shared printing in the zone is enough to offer merging.
    const printings = new Set(offered.map(({ entry }) => entry.id));
    const result = await this.deckPicker.chooseDeck({
      ...this.pickerOptions('deck', request, this.decks.selectActiveDecks$, quick),
      selectedDeck: quick ?? this.recentDeck(request),
      showZoneSelect: true,
      showLabels: single && ((deck) => describeInDeck(deck, single)),
      showMerge: (deck, zone, version) =>
        zoneOf(deck, zone as DeckZone).some(({ id }) =>
          version ? id === version.id : printings.has(id),
        ),
    });
    if (!result?.selected) return undefined;
    const { selected, merge } = result;
    this.remembered.update({ deckId: selected.id });
    // The zone may be missing from the answer and is then passed on as it is.
    const [name, zone] = [getDeckName(selected), result.zone as DeckZone | Nil];
    return { id: selected.id, type: 'deck', zone, merge, name, choice: result };
  }

  private pickerOptions<List extends Binder | Deck>(
    type: CardListType,
    { single, from, offered, initialQuantity }: AddToRequest,
    editable$: Observable<List[]>,
    quick: List | undefined,
  ) {
    // Has three states: true, false, and undefined if nothing is moved or the source is not found.
    // Undefined must stay apart from false, since only it turns the warning off.
    const isSourceTracked = from && this.isSourceTracked(from);
    // A quick target is the whole population, without a filter. Otherwise the list that the cards
    // leave is taken out. The quantity has a maximum only when a single card is moved: with 4
    // copies held it is 4, and else 0 is passed.
    return {
      population$: quick
        ? of([quick])
        : editable$.pipe(map((lists) => lists.filter(({ id }) => id !== from?.id))),
      ...(quick && { title: 'Choose finish / details', showSortModeSelect: false }),
      showFinishSelect: !from,
      showVersionSelect: single,
      showVersionSelectDisabled: !!from,
      showQuantitySelect: !!single,
      showQuantitySelectMax: (from && single && offered[0]?.entry.quantity) || 0,
      initialQuantity,
      showWarning: (target: List) =>
        isSourceTracked === undefined ? undefined : inventoryWarning(isSourceTracked, type, target),
    };
  }

  /**
   * A source without a type is looked up among the decks.
   */
  private isSourceTracked({ id, type = 'deck' }: CardMoveSource): boolean | undefined {
    const source = (type === 'binder' ? this.binders : this.decks).getEntity(id);
    return source && isTracked(type, source);
  }
}

/**
 * Used for proposals only. The picker leaves out `from` but not `origin`, so the user can still
 * choose the origin by hand.
 */
function isElsewhere({ id }: Binder | Deck, { from, origin }: AddToRequest): boolean {
  return id !== from?.id && id !== origin?.id;
}
