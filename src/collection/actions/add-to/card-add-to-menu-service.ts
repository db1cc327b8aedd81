/*
 * Shows an action menu for one or more cards and carries out the chosen add or move. The cards are
 * first matched with their full records, then the menu lists the targets, the chooser settles the
 * details, and CardAddToOperations changes the lists. A move differs from an add in that it goes
 * through MoveSaver, takes the copies from a source and offers an undo. Because time passes
 * between opening the menu, choosing and undoing, the lists concerned are looked up again before
 * each change.
 */
import { inject, Injector, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { book, bookOutline, logoBuffer } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { type Card, type CardLike, CardPopulater, type CardRef, getName } from '#cards/core';
import { type Binder, CollectionService, getBinderName } from '#collection/core';
import { TrackingService } from '#core';
import { type Deck, DecksService, getDeckName } from '#decks/core';
import { transaction } from '#platform';
import { type ActionMenuEntry, ActionMenuService, PromptsService, UndoToastService } from '#ui';
import { DomEvents, type Nil, Strings, Urls } from '#util';
import type { CardAddToMenuOptions, CardMoveSource } from './card-add-to-menu-options';
import { CardAddToOperations } from './card-add-to-operations';
import { MoveSaver } from './move-saver';
import { type AddToRequest, type ChosenTarget, TargetChooser } from './target-chooser';
import type { OfferedCard } from './transfer';

type Cards = CardLike | Nil | readonly (CardLike | Nil)[];

/**
 * The order here is the order of the quick entries in the menu. The icons must be among those
 * registered in the constructor.
 */
const QUICK_BINDERS = [
  { type: 'haves', icon: 'book' },
  { type: 'wants', icon: 'book-outline' },
  { type: 'trades', icon: 'book' },
];

/** The menu that adds cards to a deck or binder, or moves entries from one to another. */
@Service()
export class CardAddToMenuService {
  private readonly binders = inject(CollectionService).query;
  private readonly decks = inject(DecksService).query;
  private readonly cards = inject(CardPopulater);
  private readonly chooser = inject(TargetChooser);
  private readonly operations = inject(CardAddToOperations);
  /**
   * NavController is fetched from it only when a list is to be viewed, not when this service is
   * created.
   */
  private readonly injector = inject(Injector);
  private readonly menus = inject(ActionMenuService);
  private readonly prompts = inject(PromptsService);
  private readonly saver = inject(MoveSaver);
  private readonly tracking = inject(TrackingService);
  private readonly undoToasts = inject(UndoToastService);

  constructor() {
    addIcons({ book, bookOutline, logoBuffer });
  }

  /** Several cards are added with their own quantities. */
  showAddToMenu(cards: Cards, options: CardAddToMenuOptions = {}): Promise<void> {
    return this.showActionToMenu([cards].flat(), options);
  }

  /** Each card names an entry of the source by its `refId`, and the most copies to move. */
  async showMoveToMenu(
    cards: Cards,
    from: CardMoveSource,
    options: CardAddToMenuOptions = {},
  ): Promise<void> {
    const list = [cards].flat();
    // Mistakes of the caller reject the promise before a menu appears.
    this.checkMove(list, from);
    // A source without a type becomes undefined here, which turns the whole action into an add. It
    // still counts as the origin, so it is not offered as a quick target.
    await this.showActionToMenu(list, { ...options, origin: from, from: from.type && from });
  }

  async showActionToMenu(
    cards: readonly (CardLike | Nil)[],
    options: CardAddToMenuOptions & { from?: CardMoveSource },
  ): Promise<void> {
    DomEvents.stopPropagation(options.event);
    const offered = await this.withRecords(cards);
    const [first] = offered;
    if (!first) return this.complain('The cards could not be loaded.');
    // The record is spread last and wins for fields that both have, while fields that only the
    // entry has, such as its refId, survive.
    const single = offered.length === 1 ? ({ ...first.entry, ...first.card } as Card) : undefined;
    const request = { ...options, offered, single };
    const mode = options.from ? 'move' : 'add';
    // Started as the menu opens, and awaited by carryOut() once a target has been chosen.
    if (options.from) this.saver.renew();
    const label = single?.name ?? 'bulk';
    await this.menus.show({
      header: single ? getName(single) : 'Multiple Cards',
      entries: [...(options.buttons ?? []), ...this.targetEntries(request, mode)],
      track: (event) => this.tracking.track(event, { category: 'card-actions', label }),
      showEvent: `${mode}-to-menu-show`,
      cancel: { event: `${mode}-to-menu-cancel` },
    });
  }

  /**
   * The general binder and deck entries come first, then the recent binder of each type, then the
   * recent deck. A quick entry passes its list on to the chooser, the others leave the list open.
   */
  private targetEntries(request: AddToRequest, mode: string): ActionMenuEntry[] {
    const verb = Strings.capitalizeFirst(mode);
    const toBinder = (text: string, icon: string, quick?: Binder) => ({
      text: `${verb} to ${text}`,
      icon,
      event: `${mode}-to-binder${quick ? '-recent' : ''}`,
      handler: async () => this.carryOut(request, await this.chooser.chooseBinder(request, quick)),
    });
    // The text includes the "to", unlike that of toBinder, because the quick entry puts a colon
    // straight after it, as in "Add to: Burn".
    const toDeck = (text: string, quick?: Deck) => ({
      text: `${verb} ${text}`,
      icon: 'logo-buffer',
      event: `${mode}-to-deck${quick ? '-recent' : ''}`,
      handler: async () => this.carryOut(request, await this.chooser.chooseDeck(request, quick)),
    });
    const deck = this.chooser.recentDeck(request);
    return [
      toBinder('Binder', 'book'),
      toDeck('to Deck'),
      ...QUICK_BINDERS.flatMap(({ type, icon }) => {
        const binder = this.chooser.recentBinder(request, type);
        // For a wants binder named "wishes" this gives "Wants: Wishes". The name is asked for
        // before the check below, so also when there is no such binder.
        const names = [type, getBinderName(binder)].map((name) => Strings.capitalizeFirst(name));
        return binder ? toBinder(names.join(': '), icon, binder) : [];
      }),
      ...(deck ? [toDeck(`to: ${Strings.capitalizeFirst(getDeckName(deck))}`, deck)] : []),
    ];
  }

  /**
   * No target means that the user chose none, and nothing happens. The rest is ordered so that
   * each check sees the lists as they are after the last wait.
   */
  private async carryOut(request: AddToRequest, target: ChosenTarget | undefined): Promise<void> {
    if (!target) return;
    const { offered, single, from, onAdd, onUndo } = request;
    if (from) await this.saver.renewed();
    if (!this.canReceive(target)) {
      return this.complain(`${target.name} no longer exists. Nothing was changed.`);
    }
    // The caller's callbacks run in the same transaction as the change they belong to, both here
    // and in the undo. onAdd is skipped when no copy arrived.
    const transfer = () =>
      transaction(() => {
        const { copies, undo } = this.operations.transfer(offered, target.choice, target, from);
        if (copies) onAdd?.();
        const takeBack = () => {
          undo();
          onUndo?.();
        };
        return { copies, undo: () => transaction(takeBack) };
      });
    const { copies, undo } = from ? this.saver.saveMove(from, target, transfer) : transfer();

    const what = single ? getName(target.choice.version ?? single) : 'cards';
    const message = `${from ? 'Moved' : 'Added'} (${copies}) ${what} to ${target.name}.`;
    // An add ends here, with a button to view the target and no undo.
    if (!from) {
      const view = { text: `View ${target.type}`, handler: () => void this.view(target) };
      return void (await this.prompts.notifyMessage({ message, buttons: [view] }));
    }
    // The source no longer held any of the entries, so there is nothing to undo.
    if (!copies) return this.complain(`Card to move could not be found in source ${from.type}.`);
    await this.undoToasts.displayUndo(message, async () => {
      // The toast may be answered much later, so the renewal is repeated and the source is checked
      // before the cards go back to it.
      this.saver.renew();
      await this.saver.renewed();
      if (!this.canReceive(from)) {
        return this.complain(`The source ${from.type} no longer exists. Nothing was changed.`);
      }
      return undo();
    });
  }

  /** Cards moved into a list that is gone, or that is being deleted, would be lost with it. */
  private canReceive({ id, type }: CardMoveSource): boolean {
    const query = type === 'binder' ? this.binders : this.decks;
    return !!query.getRecent({ include: (list) => list.id === id });
  }

  /** A card whose record can't be found is left out. */
  private async withRecords(cards: readonly (CardLike | Nil)[]): Promise<OfferedCard[]> {
    const given = cards.filter((card): card is CardLike & { id: string } => !!card?.id);
    // Only cards that are not populated yet are looked up, and if there are none the lookup is
    // skipped.
    const lacking = given.filter((card) => !this.cards.isPopulated(card)).map(({ id }) => id);
    const found = lacking.length ? await firstValueFrom(this.cards.populate(lacking)) : [];
    const records = new Map(found.map((card) => [card.id, card]));
    // The order of the given cards is kept. An entry without an oracle_id gets that of its record,
    // as the later steps expect a full reference.
    return given.flatMap((entry) => {
      const card = this.cards.isPopulated(entry) ? (entry as Card) : records.get(entry.id);
      if (!card) return [];
      const { oracle_id } = card;
      return { card, entry: entry.oracle_id ? (entry as CardRef) : { ...entry, oracle_id } };
    });
  }

  /**
   * These errors are for the calling code, unlike the messages of complain(), which are for the
   * user. Without a type the list is not looked up, because nothing will be taken from it.
   */
  private checkMove(cards: readonly (CardLike | Nil)[], { id, type }: CardMoveSource): void {
    if (cards.some((card) => !card)) throw new Error("Must provide 'card' to move.");
    if (cards.some((card) => !card?.refId)) {
      throw new Error("Must provide 'card.refId' collection reference ID");
    }
    if (!id) throw new Error("Must provide 'from.id' entity ID");
    if (type && !['deck', 'binder'].includes(type)) {
      throw new Error(
        `Invalid 'from.type' was provided, was [${type}] must be one of 'deck' or 'binder'`,
      );
    }
    if (type === 'binder' && !this.binders.hasEntity(id)) {
      throw new Error("Selected 'from' binder ID that did not exist");
    }
    if (type === 'deck' && !this.decks.hasEntity(id)) {
      throw new Error("Selected 'from' deck ID that did not exist.");
    }
  }

  private view({ id, type, name }: ChosenTarget): Promise<boolean> {
    // The address of a deck carries its name before the id, that of a binder only the id.
    const primary = type === 'binder' ? ['collection', id] : ['decks', Urls.urlify(name), id];
    return this.injector.get(NavController).navigateForward([{ outlets: { primary } }]);
  }

  private async complain(message: string): Promise<void> {
    await this.prompts.notifyMessage({ message, color: 'danger' });
  }
}

export const CardAddToMenuModule = [CardAddToMenuService];
