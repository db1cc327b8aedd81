/*
 * Opens the menus for sharing, downloading and buying, for a whole deck, a loose list of cards or
 * several decks. Choices that need card data populate the deck first, while link choices use it as
 * it is. A loose list is wrapped as a small deck without an id, so that it can go through the same
 * download menu as a real one. The exports themselves are left to the deck sharer, and the menus
 * are shown through `DeckMenus`, which also tracks their events.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type BulkPurchaseOptions, CardActionsService, ShareEntries } from '#cards/components';
import type { CardLike } from '#cards/core';
import { AppConstants } from '#core';
import {
  type Deck,
  type DeckCard,
  type DeckLike,
  DeckPopulater,
  getDeckName,
  getDeckNameURL,
  PLAYED_ZONES,
  type Populated,
  zoneOf,
} from '#decks/core';
import { DeckSharer } from '#decks/sharing';
import { type ActionMenuEntry, PromptsService } from '#ui';
import type { Nil } from '#util';
import { DeckFlows } from '../deck-flows';
import type { DeckMenuOptions } from '../deck-menu-options';
import { DeckMenus } from './deck-menus';

/** The menus that take a deck, or some of its cards, out of the application. */
@Service()
export class ShareMenus {
  private readonly cardActions = inject(CardActionsService);
  private readonly common = inject(ShareEntries);
  private readonly flows = inject(DeckFlows);
  private readonly menus = inject(DeckMenus);
  private readonly populater = inject(DeckPopulater);
  private readonly prompts = inject(PromptsService);
  private readonly sharer = inject(DeckSharer);

  readonly showShareMenu = async (deck: Deck | Nil, options: DeckMenuOptions = {}) => {
    // Without a deck no menu opens and nothing is tracked.
    if (!deck) return;
    const { menus, sharer } = this;
    const { icon } = this.common;
    const entries = [
      ...(options.buttons ?? []),
      ...this.common.website(sharer.getURL(deck), (event) => menus.track(event, deck.format)),
      this.downloadEntry(deck, options),
      {
        text: 'Share to Arena',
        icon,
        event: 'share-mtga',
        // Populated on tap, so opening the menu does not wait for cards that the user may not
        // need.
        handler: async () => sharer.shareArena(await menus.populate(deck, options)),
      },
      {
        text: 'Share QR Code',
        icon: 'qr-code-outline',
        event: 'share-link',
        handler: () => sharer.shareLinkQR(deck),
      },
      {
        text: 'Share Link',
        icon: 'link-outline',
        event: 'share-link',
        handler: () => sharer.shareLink(deck),
      },
      {
        text: 'Share Ideas',
        icon,
        when: this.mayShareIdeas(deck, options),
        handler: () => this.showShareIdeasMenu(deck, options),
      },
      {
        text: 'Share Deck',
        icon,
        event: 'share-social',
        handler: async () =>
          sharer.share(await menus.populate(deck, options), { includeTokens: true }),
      },
    ];
    const events = { showEvent: 'share-menu-show', cancel: { event: 'share-menu-cancel' } };
    await menus.show(deck.format, { header: getDeckName(deck), ...events, entries }, options);
  };

  /**
   * Passes the ideas as they stand on the deck; if there are none, `showShareCardsMenu` shows its
   * alert. An empty header falls back to the default just as a missing one does.
   */
  readonly showShareIdeasMenu = (deck: Deck, options: DeckMenuOptions = {}): Promise<void> =>
    this.showShareCardsMenu(deck.maybe, {
      ...options,
      header: options.header || 'Share Ideas',
      subHeader: options.subHeader || getDeckName(deck),
    });

  /** `header` also names the list. */
  readonly showShareCardsMenu = async (
    cards: readonly CardLike[] | Nil,
    options: DeckMenuOptions = {},
  ): Promise<void> => {
    // Null, undefined and an empty list all end here, before anything is loaded.
    if (!cards?.length) return this.prompts.notifyMessageAlert({ header: 'Nothing to share' });
    const { header, population$ } = options;
    const name = header || 'other';
    // Takes only the first value of the stream. A stream that completes without a value makes
    // `firstValueFrom` reject, and then no menu opens.
    const population = population$ && (await firstValueFrom(population$));
    // All cards go into the main deck, whichever zone they came from. The list gets no id, which
    // `showDownloadMenu` allows for.
    const list = { name, main: cards as DeckCard[], sb: [], command: [] };
    const deck = await firstValueFrom(
      this.populater.populateDeck(list, { population, loadMissing: true }),
    );
    const { icon } = this.common;
    const entries = [
      ...(options.buttons ?? []),
      {
        text: 'Download',
        icon: 'code-download',
        event: 'download-cards',
        // Replaces the caller's `zones`, because the wrapped list holds its cards in the main deck
        // only.
        handler: () => this.showDownloadMenu(deck, { ...options, zones: 'main' }),
      },
      {
        text: 'Share',
        icon,
        event: 'share-cards-social',
        // Gets the header as the caller gave it, not the fallback "other".
        handler: () => this.sharer.shareCards(deck.main, { header }),
      },
      {
        text: 'Share to Arena',
        icon,
        event: 'share-cards-mtga',
        handler: () => this.sharer.shareArena(deck),
      },
    ];
    const menu = {
      header: 'Share Cards',
      showEvent: 'share-cards-menu-show',
      cancel: { event: 'share-cards-menu-cancel' },
      entries,
    };
    // A header in the options wins over "Share Cards". With the header "Share Ramp", the menu is
    // titled "Share Ramp", and its events carry that label too.
    await this.menus.show(name, menu, options);
  };

  /**
   * Expects a deck that is already populated: `downloadEntry` and `showShareCardsMenu` both load
   * the cards before they call this. The caller's buttons are not added here.
   */
  readonly showDownloadMenu = (
    deck: Populated<DeckLike>,
    options: DeckMenuOptions = {},
  ): Promise<void> => {
    const { sharer } = this;
    const { id } = deck;
    const save = (format: string, icon: string, handler: () => unknown) => ({
      text: `Save as ${format}`,
      icon,
      handler,
    });
    // Only the text download follows `options.zones`.
    const textOptions = { omitBackSides: true, zones: options.zones };
    return this.menus.show(deck.format, {
      header: deck.name,
      cssClass: 'action-sheet-download-menu',
      translucent: false,
      // Browsers start a download only within the tap.
      immediate: true,
      entries: [
        save('Arena', 'document', () => sharer.downloadArena(deck)),
        // A list of cards has no page that a code could lead to.
        { ...save('QR Code Link', 'qr-code-outline', () => sharer.downloadLinkQR(deck)), when: id },
        save('Text', 'document', () => sharer.downloadText(deck, textOptions)),
        save('PDF Decksheet', 'newspaper', () => this.showPrintDecksheet(deck, options)),
        save('Magic Workstation', 'desktop', () => sharer.downloadMagicWorkstation(deck)),
        save('CSV', 'list-outline', () => sharer.downloadCSV(deck)),
        save('Cockatrice', 'egg', () => sharer.downloadCockatrice(deck)),
        {
          text: 'Save to My Decks',
          icon: 'cloud-download-outline',
          when: !this.menus.mayEdit(deck),
          // A list without an id has nothing to clone, so the tap then does nothing. The spread
          // sets the checked `id` again to satisfy the parameter type.
          handler: () => id && this.flows.cloneDeck({ ...deck, id }),
        },
      ],
    });
  };

  /**
   * Populates the deck itself, so it can also be called with one whose cards are not loaded. The
   * event is tracked first and is sent even if loading fails.
   */
  readonly showPrintDecksheet = async (deck: DeckLike, options: DeckMenuOptions = {}) => {
    this.menus.track('print-decksheet', deck.format);
    await this.sharer.downloadDeckSheet(await this.menus.populate(deck, options), options.user);
  };

  /** Buys the given entries, or else the main deck and the sideboard. */
  readonly showBulkPurchaseMenu = async (
    deck: DeckLike,
    cards?: readonly CardLike[] | Nil,
    options?: BulkPurchaseOptions,
  ): Promise<void> => {
    // Only null or undefined brings in the played zones. An empty array is kept, and the purchase
    // menu then gets no entries.
    const entries = cards ?? (await this.menus.entriesOf(deck, PLAYED_ZONES));
    await this.cardActions.showBulkPurchaseMenu(entries, {
      ...options,
      // From here on the values come after the spread, so they win over the caller's options, the
      // reverse of `DeckMenus.show`. Zones are read from the deck passed in, not from the entries
      // populated above.
      getZoneFn: (zone) => zoneOf(deck, zone),
      showSellOptions: true,
      strictVersions: deck.inventoryEnabled,
      subHeader: getDeckName(deck),
      trackingCategory: 'deck-actions',
      trackingId: deck.id,
      trackingLabel: deck.format || 'unknown',
      trackingVersion: deck.version,
      trackingReference: getDeckNameURL(deck),
    });
  };

  /**
   * Null counts as no decks: the menu still opens, says "0 decks (as links)", and shares an empty
   * list. One deck gives "1 deck (as links)".
   */
  readonly showAggregateActionsMenu = (
    decks: readonly Deck[] | Nil,
    options: DeckMenuOptions = {},
  ): Promise<void> => {
    const count = decks?.length ?? 0;
    const track = (event: string) => this.menus.track(event, 'aggregate');
    const menu = {
      header: 'Bulk share',
      subHeader: `${count} deck${count === 1 ? '' : 's'} (as links)`,
      showEvent: 'aggregate-menu-show',
      cancel: { event: 'aggregate-menu-cancel' },
      entries: [
        ...(options.buttons ?? []),
        ...this.common.website(`${AppConstants.APP_URL}/collection`, track),
        {
          text: 'Share all',
          icon: 'link-outline',
          event: 'share-link',
          handler: () => this.sharer.shareLinks(decks ?? []),
        },
      ],
    };
    return this.menus.show('aggregate', menu, options);
  };

  /**
   * Also used by the deck actions menu. The cards are loaded between the two menus, so that they
   * are ready before a format is tapped.
   */
  downloadEntry(deck: Deck, options: DeckMenuOptions): ActionMenuEntry {
    return {
      text: 'Download',
      icon: 'code-download',
      event: 'download-deck',
      handler: async () => this.showDownloadMenu(await this.menus.populate(deck, options), options),
    };
  }

  /** Ideas are private notes: only the owner passes them on. */
  mayShareIdeas(deck: Deck, { user }: DeckMenuOptions): boolean {
    // A deck with a `sourceId` passes only if the caller supplies `user`. The ideas are counted on
    // the deck given, so a copy that lacks them hides the entry.
    return deck.sourceId === user?.id && zoneOf(deck, 'maybe').length > 0;
  }
}
