/*
 * Builds the action menus for one entry of a deck and connects each item to the service that does
 * the work. `showCardMenu` is the general way in: it takes the stored deck, checks whether it may
 * be changed, and passes a current companion or commander on to the menu for that role. Small
 * builders make the items that menus share or that depend on zone and format, with `when` deciding
 * whether an item applies. All three menus end in `show`, which adds header and event names and
 * leaves the display to `DeckMenus`.
 */
import { inject, Service } from '@angular/core';
import { type CardListCard, isCompanion } from '#cards/core';
import { CardAddToMenuService } from '#collection/actions';
import {
  canAddCommander,
  type Deck,
  type DeckZone,
  getCommanderCardTitle,
  getCommanderTitle,
  hasSideboard,
  isCurrentCommander,
  isCurrentCompanion,
} from '#decks/core';
import type { ActionMenuEntry } from '#ui';
import { CardChoices } from '../card-choices';
import type {
  CardMenuOptions,
  CommandMenuOptions,
  PrintingChangeOptions,
  ZoneEntry,
} from '../deck-menu-options';
import { CardMover } from '../edits/card-mover';
import { CommandZoneEdits } from '../edits/command-zone-edits';
import { EntryEdits } from '../edits/entry-edits';
import { nameOf } from '../edits/name-of';
import { DeckMenus } from './deck-menus';
import { TagMenus } from './tag-menus';

/**
 * Spread first into an entry, so that what follows can override it, as the companion menu does
 * with the text.
 */
const REMOVE = { text: 'Remove', icon: 'trash', role: 'destructive' };

/** The menus of one entry: of an ordinary card, of a commander and of a companion. */
@Service()
export class CardMenus {
  private readonly addTo = inject(CardAddToMenuService);
  private readonly choices = inject(CardChoices);
  private readonly commandZone = inject(CommandZoneEdits);
  private readonly edits = inject(EntryEdits);
  private readonly menus = inject(DeckMenus);
  private readonly mover = inject(CardMover);
  private readonly tagMenus = inject(TagMenus);

  /** For a commander or a companion of a deck that may be changed, shows their menu instead. */
  readonly showCardMenu = (
    shown: Deck,
    card: ZoneEntry,
    options: CardMenuOptions = {},
  ): Promise<void> => {
    // The deck on screen may lack entries whose cards were not found, so the checks and edits go
    // by the stored one.
    const deck = this.menus.stored(shown);
    const { event, onChangedFn, buttons = [] } = options;
    // Without this right the menu shrinks to the caller's buttons and "Add synergy".
    const mayChange = !options.readonly && this.menus.mayEdit(deck);
    // An idea may be a copy of the commander, and is no commander itself.
    const mayLead = mayChange && card.zone !== 'maybe';
    // Asked before the commander, so a card that passes both tests gets the companion menu. Only
    // `event` and `onChangedFn` are handed on, with a label that says what the step down means
    // from here.
    if (mayLead && isCurrentCompanion(deck, card)) {
      const moveToMainLabel = 'Remove as companion';
      return this.showCompanionMenu(deck, card, { event, onChangedFn, moveToMainLabel });
    }
    if (mayLead && isCurrentCommander(deck, card)) {
      const moveToMainLabel = 'Remove as commander';
      return this.showCommanderMenu(deck, card, { event, onChangedFn, moveToMainLabel });
    }

    const synergy = {
      text: 'Add synergy',
      icon: 'shapes-outline',
      handler: () => this.choices.showAddSynergy(deck, { card }),
    };
    const remove = this.tracked('card-remove', card, () => this.edits.remove(deck.id, card));
    // The order here is the order in the menu. The caller's buttons come directly after "Remove".
    const entries = mayChange
      ? [
          { ...REMOVE, handler: remove },
          ...buttons,
          this.tagsEntry(deck, card),
          synergy,
          ...this.passOnEntries(deck, card, options),
          ...this.moveEntries(deck, card),
          ...this.promotionEntries(deck, card),
          this.featureEntry(deck, card, card.name),
          this.printingEntry(deck, card, options),
        ]
      : [...buttons, synergy];
    return this.show('Card Actions', 'card-actions', deck, card, entries, options);
  };

  /** For decks that the user may edit. */
  readonly showCommanderMenu = (
    shown: Deck,
    card: ZoneEntry,
    options: CommandMenuOptions = {},
  ): Promise<void> => {
    const deck = this.menus.stored(shown);
    // A commander is in the command zone and in main. `remove(true)` takes it out of both, and
    // `remove(false)` leaves the card in main.
    const remove = (fromMain: boolean) => () =>
      this.commandZone.removeCommander(deck.id, card, { fromMain });
    // These items name an `event` instead of using `tracked`, so they are reported with the deck's
    // format and not with the card's name.
    const entries = [
      { ...REMOVE, event: 'commander-remove', handler: remove(true) },
      ...(options.buttons ?? []),
      this.featureEntry(deck, card, deck.format),
      this.tagsEntry(deck, card),
      {
        text: options.moveToMainLabel || 'Move to Main',
        icon: 'arrow-down',
        event: 'commander-move-to-main',
        handler: remove(false),
      },
      {
        text: `Add ${getCommanderTitle(deck)}`,
        icon: 'add',
        when: options.addCommanderFn && canAddCommander(deck),
        event: 'commander-add',
        // Gets the deck as the caller passed it in, not the stored one that the menu works with.
        handler: () => options.addCommanderFn?.(shown),
      },
      this.printingEntry(deck, card, options),
    ];
    return this.show('Commander Actions', 'commander', deck, card, entries, options);
  };

  /** For decks that the user may edit. */
  readonly showCompanionMenu = (
    deck: Deck,
    card: ZoneEntry,
    options: CommandMenuOptions = {},
  ): Promise<void> => {
    // Makes a handler for each place where the card may remain once it is no longer the companion.
    // "nowhere" removes it from the deck altogether.
    const leaveIn = (to: 'nowhere' | 'main' | 'sb') => () =>
      this.commandZone.removeCompanion(deck.id, card, to);
    // Without a sideboard, a former companion has no place there to stay in.
    const demote = !hasSideboard(deck)
      ? {
          text: options.moveToMainLabel || 'Move to Main',
          event: 'companion-move-to-main',
          handler: leaveIn('main'),
        }
      : { text: 'Remove as Companion', event: 'companion-remove', handler: leaveIn('sb') };
    // `demote` gets its icon here, as both of its forms share it. In a format with a sideboard it
    // ignores `moveToMainLabel`, since the card stays in the sideboard.
    const entries = [
      {
        ...REMOVE,
        text: 'Remove from Deck',
        event: 'companion-delete',
        handler: leaveIn('nowhere'),
      },
      { ...demote, icon: 'arrow-down' },
      ...(options.buttons ?? []),
      this.tagsEntry(deck, card),
      this.printingEntry(deck, card, options),
    ];
    return this.show('Companion Actions', 'companion', deck, card, entries, options);
  };

  /**
   * Derives the event names from the prefix: "commander" gives "commander-menu-show" and
   * "commander-menu-cancel".
   */
  private show(
    header: string,
    eventPrefix: string,
    deck: Deck,
    card: ZoneEntry,
    entries: ActionMenuEntry[],
    options: CardMenuOptions,
  ): Promise<void> {
    const menu = {
      header,
      subHeader: nameOf(card),
      showEvent: `${eventPrefix}-menu-show`,
      cancel: { event: `${eventPrefix}-menu-cancel` },
      entries,
    };
    return this.menus.show(deck.format, menu, options);
  }

  /**
   * Moving needs a `refId`, which tells the target menu's service which entry to take out. Adding
   * leaves the entry where it is and gets by without one.
   */
  private passOnEntries({ id }: Deck, card: ZoneEntry, { event }: CardMenuOptions) {
    const entry = card as CardListCard;
    // Both items share one event and differ from the other tracked ones by their category.
    const tracked = (run: () => unknown) =>
      this.tracked('card-add-move-to', card, run, 'binder-actions');
    return [
      {
        text: 'Move to deck or binder...',
        icon: 'caret-forward-outline',
        when: card.refId,
        handler: tracked(() =>
          this.addTo.showMoveToMenu(entry, { id, type: 'deck', zone: card.zone }, { event }),
        ),
      },
      {
        text: 'Add to deck or binder...',
        icon: 'add-outline',
        handler: tracked(() => this.addTo.showAddToMenu(entry, { event, origin: { id } })),
      },
    ];
  }

  /**
   * Offers the zones that the card is not in. From the sideboard of a modern deck these are Ideas
   * and Main; from main in a format without a sideboard, Ideas alone. A card in the command zone
   * gets none, because its own menu handles the ways out.
   */
  private moveEntries(deck: Deck, card: ZoneEntry): ActionMenuEntry[] {
    const from = card.zone;
    // A move takes all copies of the entry. The event is named after the label and not the zone,
    // so moving to "sb" is tracked as "card-move-side".
    const move = (to: DeckZone, name: string, icon: string, when = true) => ({
      text: `Move to ${name}`,
      icon,
      when: when && from !== to && from !== 'command',
      handler: this.tracked(`card-move-${name.toLowerCase()}`, card, () =>
        this.mover.moveCard(null, deck, from, to, card, card.quantity, from),
      ),
    });
    return [
      move('maybe', 'Ideas', 'arrow-forward'),
      move('sb', 'Side', from === 'main' ? 'arrow-forward' : 'arrow-back', hasSideboard(deck)),
      move('main', 'Main', 'arrow-back'),
    ];
  }

  /**
   * The first item depends on the card and the second on whether the deck has room for a
   * commander, so both can appear at once.
   */
  private promotionEntries(deck: Deck, card: ZoneEntry): ActionMenuEntry[] {
    return [
      {
        text: 'Use as Companion',
        icon: 'arrow-up',
        when: isCompanion(card),
        handler: this.tracked('card-set-as-companion', card, () =>
          this.commandZone.useAsCompanion(deck.id, card),
        ),
      },
      {
        text: `Use as ${getCommanderCardTitle(deck, card)}`,
        icon: 'arrow-up',
        when: canAddCommander(deck),
        handler: this.tracked('card-set-as-commander', card, () =>
          this.commandZone.useAsCommander(deck.id, card),
        ),
      },
    ];
  }

  /**
   * `label` goes with the tracked event: the ordinary menu passes the card's name, the commander
   * menu the deck's format. The item is hidden if the featured card has the same `id`, whichever
   * zone this entry is in.
   */
  private featureEntry(deck: Deck, card: ZoneEntry, label: string | undefined): ActionMenuEntry {
    return {
      text: 'Use as featured card',
      icon: 'star',
      when: deck.featuredCard?.id !== card.id,
      handler: () => {
        this.menus.track('card-set-as-featured', label);
        this.edits.useAsFeaturedCard(deck, card);
      },
    };
  }

  /**
   * Tags depend on a right of their own, which is asked for separately from `mayEdit`.
   */
  private tagsEntry(deck: Deck, card: ZoneEntry): ActionMenuEntry {
    return {
      text: 'Edit / add tags',
      icon: 'pricetag-outline',
      when: this.menus.mayEditDetails(),
      handler: () => this.tagMenus.showCardTagsMenu(deck, card),
    };
  }

  /**
   * Passes the menu's options on whole, so the version picker works with the same ones as the
   * menu.
   */
  private printingEntry(deck: Deck, card: ZoneEntry, options: PrintingChangeOptions) {
    return {
      text: 'Change version/printing',
      icon: 'images',
      handler: () => this.choices.showCardVersionSelect(deck, card, options),
    };
  }

  /** A handler whose event carries the card's name, where other events carry the deck's format. */
  private tracked(event: string, card: ZoneEntry, run: () => unknown, category?: string) {
    // Tracks when the item is chosen, not when the menu is built, and before the action runs, so
    // that an action that fails is counted too. The result is returned, which lets the menu wait
    // for a promise.
    return () => {
      this.menus.track(event, card.name, category);
      return run();
    };
  }
}
