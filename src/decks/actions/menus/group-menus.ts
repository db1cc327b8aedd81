/*
 * Builds the menus that act on many entries of a deck together, either a group that the caller
 * passes in or the ideas read from the deck. Both put removal first, then the caller's buttons,
 * and end with the same add, share and buy entries. Edits go through the entry edits by deck id,
 * while sharing and buying open further menus.
 */
import { inject, Service } from '@angular/core';
import { ShareEntries } from '#cards/components';
import type { CardListCard } from '#cards/core';
import { CardAddToMenuService } from '#collection/actions';
import { type Deck, getDeckName } from '#decks/core';
import type { ActionMenuEntry } from '#ui';
import { DomEvents } from '#util';
import type { DeckMenuOptions, GroupMenuOptions, ZoneEntry } from '../deck-menu-options';
import { EntryEdits } from '../edits/entry-edits';
import { DeckMenus } from './deck-menus';
import { describeCopies } from './describe-copies';
import { ShareMenus } from './share-menus';
import { TagMenus } from './tag-menus';

const REMOVE_ALL = { text: 'Remove all', icon: 'trash', role: 'destructive' };

/** The menus of several entries at once: a group of the deck view, and the ideas. */
@Service()
export class GroupMenus {
  private readonly addTo = inject(CardAddToMenuService);
  private readonly edits = inject(EntryEdits);
  private readonly menus = inject(DeckMenus);
  private readonly shareIcon = inject(ShareEntries).icon;
  private readonly sharing = inject(ShareMenus);
  private readonly tagMenus = inject(TagMenus);

  /**
   * Works on the cards as given and populates nothing itself. The opening is tracked by hand
   * because it belongs to the category "deck-group-actions", whereas events tracked through
   * `DeckMenus.show` use the default category.
   */
  readonly showGroupActionsMenu = (
    deck: Deck,
    cards: readonly ZoneEntry[],
    options: GroupMenuOptions = {},
  ): Promise<void> => {
    // An empty or missing group gives the label "other" for tracking and edits, but the word
    // "Group" in the headings.
    const { group, groupByMode, buttons = [] } = options;
    const label = group || 'other';
    this.menus.track('group-menu-show', label, 'deck-group-actions');
    const mayEdit = this.menus.mayEdit(deck);
    const share = () =>
      this.sharing.showShareCardsMenu(cards, { ...options, header: `Share ${group || 'Group'}` });
    const entries = [
      {
        ...REMOVE_ALL,
        when: mayEdit,
        handler: () => this.edits.removeGroup(deck.id, cards, label),
      },
      ...buttons,
      {
        text: 'Edit / add tags',
        icon: 'pricetag-outline',
        when: mayEdit && groupByMode === 'tags',
        // Offered only when grouping by tags, since only then is the label a tag. It replaces any
        // `tag` in the caller's options.
        handler: () => this.tagMenus.showGroupTagsMenu(deck, cards, { ...options, tag: label }),
      },
      ...this.passOnEntries(deck, cards, options, { handler: share }),
    ];
    const menu = {
      header: `${group || 'Group'} Actions`,
      subHeader: describeCopies(cards),
      cancel: { event: 'group-menu-cancel' },
      entries,
    };
    return this.menus.show(deck.format, menu, options);
  };

  /** For decks that the user may edit. */
  readonly showIdeasActionsMenu = async (deck: Deck, options: DeckMenuOptions = {}) => {
    // Must come before the first `await`: afterwards the event would already have reached the
    // outer elements.
    DomEvents.stopPropagation(options.event);
    const ideas = (await this.menus.entriesOf(deck, 'maybe', options)) as ZoneEntry[];
    const entries = [
      { ...REMOVE_ALL, handler: () => this.edits.removeIdeas(deck.id) },
      ...(options.buttons ?? []),
      ...this.passOnEntries(deck, ideas, options, {
        when: this.sharing.mayShareIdeas(deck, options),
        // Needs `options.user`, because `mayShareIdeas` compares that user with the deck's owner.
        handler: () => this.sharing.showShareIdeasMenu(deck, options),
      }),
    ];
    const menu = {
      header: 'Ideas Actions',
      subHeader: getDeckName(deck),
      showEvent: 'ideas-menu-show',
      cancel: { event: 'ideas-menu-cancel' },
      entries,
    };
    await this.menus.show(deck.format, menu, options);
  };

  /**
   * `share` is spread last into its entry, so it supplies the handler and may add a condition. The
   * group menu passes only a handler, the ideas menu also `when`.
   */
  private passOnEntries(
    deck: Deck,
    cards: readonly ZoneEntry[],
    { event }: DeckMenuOptions,
    share: ActionMenuEntry,
  ): ActionMenuEntry[] {
    return [
      {
        text: 'Add all to deck or binder',
        icon: 'add-outline',
        // The cast only satisfies the type; the entries are passed on unconverted.
        handler: () =>
          this.addTo.showAddToMenu(cards as CardListCard[], { event, origin: { id: deck.id } }),
      },
      { text: 'Share all', icon: this.shareIcon, ...share },
      {
        text: 'Buy all',
        icon: 'cart-outline',
        handler: () => this.sharing.showBulkPurchaseMenu(deck, cards),
      },
    ];
  }
}
