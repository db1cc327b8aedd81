/*
 * Builds the menus of a set and of a card group, and hands each tapped entry to the service that
 * carries it out. Texts and sharing go to `SetSharer`, binder changes to `SetToBinder` and
 * purchases to `CardActionsService`. The entry builders return plain menu entries whose handlers
 * run only on a tap, so opening a menu loads no cards. An entry without cards of its own stands
 * for the whole set, which is then loaded when its handler runs. All menus go through `show`,
 * which gives them the same header, style and tracking.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { book, cartOutline, checkboxOutline, pieChart } from 'ionicons/icons';
import { NamedOutletService } from '#navigation';
import type { Card, CardSet } from '#cards/core';
import { TrackingService } from '#core';
import { type ActionMenu, type ActionMenuEntry, ActionMenuService, ignoreCancel } from '#ui';
import { Urls } from '#util';
import { CardActionsService } from '../card-actions/card-actions-service';
import { ShareEntries } from '../card-actions/share-entries';
import { COLLECTED_BY_SET } from './collection-access';
import type {
  AddToBinderButtonOptions,
  SetBulkPurchaseOptions,
  SetCardGroup,
  SetMenuOptions,
  SetShareOptions,
} from './set-actions-options';
import { SetCards } from './set-cards';
import { SetSharer } from './set-sharer';
import { setToText, setToURL } from './set-text';
import { SetToBinder } from './set-to-binder';

/**
 * Shared by the events tracked here and by those of the purchase menu.
 */
const CATEGORY = 'set-actions';

/** The menus of a set and of a group of its cards. */
@Service()
export class SetActionsService {
  private readonly tracking = inject(TrackingService);
  private readonly outlets = inject(NamedOutletService);
  private readonly menus = inject(ActionMenuService);
  private readonly cardActions = inject(CardActionsService);
  private readonly shareEntries = inject(ShareEntries);
  private readonly setCards = inject(SetCards);
  private readonly sharer = inject(SetSharer);
  private readonly toBinder = inject(SetToBinder);
  /**
   * Handed on as a stream and not read here. It is subscribed to only when a checklist is written.
   */
  private readonly collectedBySet$ = inject(COLLECTED_BY_SET);

  readonly setToText = setToText;
  readonly setToURL = setToURL;

  constructor() {
    // The entries name these icons in kebab case: `cartOutline` is used as `cart-outline`,
    // `pieChart` as `pie-chart`.
    addIcons({ book, cartOutline, checkboxOutline, pieChart });
  }

  /**
   * Resolves to an empty list when the loading fails, without telling the user. The actions in the
   * menus go through `SetCards.require` instead, which shows a message.
   */
  getAllCards(set: CardSet): Promise<Card[]> {
    return this.setCards.load(set);
  }

  share(set: CardSet, options?: SetShareOptions): Promise<void> {
    return this.sharer.share(set, options);
  }

  /**
   * With `cardsOnly`, the plain "Share" entry is dropped and the last one is called "Share cards".
   * The plain entry passes no options on, so its text never contains a checklist, even when
   * `options.cards` is filled.
   */
  getShareButtons(set: CardSet, options: SetShareOptions = {}): ActionMenuEntry[] {
    const { icon } = this.shareEntries;
    return [
      ...this.shareEntries.website(setToURL(set), (event) => this.track(event, set.code)),
      ...(options.cardsOnly ? [] : [{ text: 'Share', icon, handler: () => this.share(set) }]),
      {
        text: options.cardsOnly ? 'Share cards' : 'Share with Cards',
        icon,
        // Uses the given cards, or loads the whole set if there are none.
        handler: () => this.shareCards(set, options),
      },
    ];
  }

  showShareMenu(set: CardSet, options: SetShareOptions = {}): Promise<void> {
    const entries = this.getShareButtons(set, options);
    return this.show(set, 'share-menu', { trigger: options.event, entries });
  }

  /**
   * The entry for the whole set comes before those of the groups. With a group named Red, the last
   * two read "Add all to Binder" and `Add "Red" to Binder`.
   */
  showActionsMenu(set: CardSet, { event, share, groups }: SetMenuOptions = {}): Promise<void> {
    return this.show(set, 'actions-menu', {
      trigger: event,
      entries: [
        ...(share === false ? [] : this.getShareButtons(set)),
        this.checklistEntry(set),
        { text: 'View Set Stats', icon: 'pie-chart', handler: () => this.goToSetStats(set) },
        this.buyEntry(set),
        this.getAddToBinderMenuButton(set, { descriptor: 'all' }),
        ...(groups ?? []).map((group) => this.addGroupEntry(set, group)),
      ],
    });
  }

  /**
   * Works on `group.cards` throughout and ignores `groups` in the options. It has no stats entry,
   * since the stats page belongs to the whole set.
   */
  showGroupActionsMenu(
    set: CardSet,
    group: SetCardGroup,
    { event, share }: SetMenuOptions = {},
  ): Promise<void> {
    const { name, cards } = group;
    return this.show(set, 'actions-menu', {
      trigger: event,
      subHeader: name,
      entries: [
        ...(share === false ? [] : this.getShareButtons(set, { cards, cardsOnly: true })),
        this.checklistEntry(set, cards),
        this.buyEntry(set, cards),
        this.addGroupEntry(set, group),
      ],
    });
  }

  /** The entry shows only where the application has a binder picker. */
  getAddToBinderMenuButton(set: CardSet, options: AddToBinderButtonOptions = {}): ActionMenuEntry {
    // `||` makes an empty descriptor fall back as well. The words only label the entry and the
    // final message; which cards are added depends on `population` alone.
    const descriptor = options.descriptor || 'selected cards';
    return {
      text: `Add ${descriptor} to Binder`,
      icon: 'book',
      // `SetToBinder.add` requires both fields, so a missing population becomes an empty list,
      // which it takes as the whole set.
      handler: () => {
        this.track('add-to-binder', set.name);
        return this.toBinder.add(set, { descriptor, population: options.population ?? [] });
      },
    };
  }

  goToSetStats(set: CardSet): Promise<boolean> {
    return this.outlets.navigate(['cards', 'sets-stats', set.code]);
  }

  /**
   * Also called directly by pages, so a cancelled loading ends here quietly instead of rejecting.
   * By then the user has been told that the cards didn't come.
   */
  async showBulkPurchaseMenu(
    set: CardSet,
    { population, quantity = 1 }: SetBulkPurchaseOptions = {},
  ): Promise<void> {
    const name = set.name || 'unknown';
    // `store: false` keeps cards loaded for a purchase out of the `CardPopulater`. It has no
    // effect on a given population, which isn't loaded.
    const cards = await this.setCards
      .require(set, population, { store: false })
      .catch(ignoreCancel);
    if (!cards) return;
    // Copies each card, so the quantity doesn't end up on card objects that others hold.
    const entries = cards.map((card) => ({ ...card, quantity }));
    await this.cardActions.showBulkPurchaseMenu(entries, {
      strictVersions: true,
      subHeader: name,
      trackingCategory: CATEGORY,
      trackingId: set.code,
      trackingLabel: set.type,
      trackingReference: Urls.urlify(name),
    });
  }

  /**
   * An empty list counts as no cards. Loading takes time, so that path goes through `shareWhole`,
   * which asks for a new tap if one is needed.
   */
  private shareCards(set: CardSet, options: SetShareOptions): Promise<void> {
    return options.cards?.length ? this.share(set, options) : this.sharer.shareWhole(set, options);
  }

  /**
   * The same path as sharing with cards. Passing `collectedBySet$` is what puts the owned boxes in
   * front of the lines.
   */
  private checklistEntry(set: CardSet, cards?: readonly Card[]): ActionMenuEntry {
    const handler = () => this.shareCards(set, { cards, collectedBySet$: this.collectedBySet$ });
    return { text: 'Download checklist', icon: 'checkbox-outline', handler };
  }

  private buyEntry(set: CardSet, population?: readonly Card[]): ActionMenuEntry {
    const handler = () => this.showBulkPurchaseMenu(set, { population });
    return { text: 'Buy All', icon: 'cart-outline', handler };
  }

  private addGroupEntry(set: CardSet, { name, cards }: SetCardGroup): ActionMenuEntry {
    return this.getAddToBinderMenuButton(set, { descriptor: `"${name}"`, population: cards });
  }

  /**
   * `kind` prefixes the tracked events, as in `share-menu-show` and `share-menu-cancel`. `menu` is
   * spread last, so a field set there overrides the shared one.
   */
  private async show(
    set: CardSet,
    kind: 'actions-menu' | 'share-menu',
    menu: ActionMenu,
  ): Promise<void> {
    await this.menus.show({
      header: set.name,
      cssClass: 'action-sheet-card-menu',
      track: (event) => this.track(event, set.code),
      showEvent: `${kind}-show`,
      cancel: { event: `${kind}-cancel` },
      ...menu,
    });
  }

  /**
   * Not awaited, so tracking never delays the action that it reports.
   */
  private track(event: string, label: string): void {
    void this.tracking.track(event, { category: CATEGORY, label });
  }
}

export const SetActionsModule = [SetActionsService];
