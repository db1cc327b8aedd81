/*
 * Offers a card's menus and its sharing to the screens without making them load the code behind
 * these. A call first stops the event it was given, then imports the menu's module, gets its class
 * from the injector and hands the card and options over. A module that has been imported once is
 * not fetched again, so `load` shortens the wait of later calls.
 */
import { inject, Injector, Service } from '@angular/core';
import type { CardLike } from '#cards/core';
import { DomEvents, type Nil } from '#util';
import type { BulkPurchaseOptions, PurchaseMenuOptions } from '../purchase/purchase-options';
import { hasPurchaseLinks } from '../purchase/purchase-vendors';
import type { CardImageOptions, CardMenuOptions, CardTextOptions } from './card-actions-options';
import { cardToDetailURL, cardToText, cardToTitle } from './card-text';

/**
 * Kept as functions, since `import()` starts to load as soon as it is evaluated.
 */
const loadCardMenu = () => import('./card-menu');
const loadPurchaseMenu = () => import('../purchase/purchase-menu');
const loadBulkPurchaseMenu = () => import('../purchase/bulk-purchase-menu');

/** The menus of a card and of a list of cards. Cheap to inject: they stay out of the first load. */
@Service()
export class CardActionsService {
  private readonly injector = inject(Injector);

  /**
   * The same plain functions as in their modules, for callers that already hold the service.
   */
  readonly hasPurchaseLinks = hasPurchaseLinks;
  readonly cardToText = cardToText;
  readonly cardToTitle = cardToTitle;
  readonly cardToDetailURL = cardToDetailURL;

  /** Loads the menus ahead: Safari shares nothing in a tap that first had to wait for a script. */
  load(): Promise<unknown> {
    return Promise.all([loadCardMenu(), loadPurchaseMenu(), loadBulkPurchaseMenu()]);
  }

  async showCardMenu(
    card: CardLike,
    event?: Event | Nil,
    options?: CardMenuOptions,
  ): Promise<void> {
    // Has to come before the first `await`: by the time the import is done, the event has already
    // reached the elements around the card.
    DomEvents.stopPropagation(event);
    await (await this.cardMenu()).show(card, options);
  }

  async share(card: CardLike, event?: Event | Nil, options?: CardTextOptions): Promise<void> {
    DomEvents.stopPropagation(event);
    await (await this.cardMenu()).share(card, options);
  }

  async shareImage(card: CardLike, event?: Event | Nil, options?: CardImageOptions): Promise<void> {
    DomEvents.stopPropagation(event);
    await (await this.cardMenu()).shareImage(card, options);
  }

  async showPurchaseMenu(
    card: CardLike,
    event?: Event | Nil,
    options?: PurchaseMenuOptions,
  ): Promise<void> {
    DomEvents.stopPropagation(event);
    const { PurchaseMenu } = await loadPurchaseMenu();
    await this.injector.get(PurchaseMenu).show(card, options);
  }

  async showBulkPurchaseMenu(
    cards: readonly CardLike[] | Nil,
    options?: BulkPurchaseOptions,
  ): Promise<void> {
    const { BulkPurchaseMenu } = await loadBulkPurchaseMenu();
    // Without a list the menu gets an empty one, never null.
    await this.injector.get(BulkPurchaseMenu).show(cards ?? [], options);
  }

  private async cardMenu() {
    // The class exists only once its module has loaded, so it cannot be injected as a field. The
    // injector creates it on demand.
    const { CardMenu } = await loadCardMenu();
    return this.injector.get(CardMenu);
  }
}

export const CardActionsModule = [CardActionsService];
