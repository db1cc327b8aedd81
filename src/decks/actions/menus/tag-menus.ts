/*
 * Offers the tags of a deck for adding, removing and renaming, on one entry or on a whole group.
 * Known tags are read from the tag edits each time a menu is built, and changes go back there by
 * deck id. Both menus share the list of add entries, whose last item asks for a new name and then
 * runs the same callback as a known tag.
 */
import { inject, Service } from '@angular/core';
import { type CardLike, RESERVED_TAG, verifyTag } from '#cards/core';
import { type Deck, formatTagName } from '#decks/core';
import { type ActionMenuEntry, ignoreCancel, type PromptOptions, PromptsService } from '#ui';
import { Strings } from '#util';
import type { DeckMenuOptions, GroupMenuOptions, ZoneEntry } from '../deck-menu-options';
import { TagEdits } from '../edits/tag-edits';
import { DeckMenus } from './deck-menus';
import { describeCopies } from './describe-copies';

/** The menus that tag one entry, or all cards of a group. */
@Service()
export class TagMenus {
  private readonly menus = inject(DeckMenus);
  private readonly prompts = inject(PromptsService);
  private readonly tags = inject(TagEdits);

  /** Opens again after each change, so that several tags can be set in a row. */
  readonly showCardTagsMenu = (
    deck: Deck,
    card: ZoneEntry,
    options: DeckMenuOptions = {},
  ): Promise<void> => {
    // Read afresh at each opening. With the known tags "ramp" and "draw" and only "ramp" on the
    // card, the menu has one remove entry for "ramp" and one add entry for "draw". `change` does
    // not wait for the edit, so the reopened menu shows whatever the tag edits report at that
    // moment.
    const [known, own] = [this.tags.knownTags(deck.id), this.tags.tagsOf(deck.id, card)];
    const change = (edit: 'addToEntry' | 'removeFromEntry', tag: string) => {
      this.tags[edit](deck.id, card, tag);
      return this.showCardTagsMenu(deck, card, options);
    };
    const entries = [
      ...(options.buttons ?? []),
      ...known
        .filter((tag) => own.includes(tag))
        .map((tag) => ({
          text: `Remove from '${Strings.capitalize(tag)}'`,
          icon: 'bag-remove-outline',
          role: 'destructive',
          handler: () => change('removeFromEntry', tag),
        })),
      ...this.addEntries(
        'Add to',
        known.filter((tag) => !own.includes(tag)),
        (tag) => change('addToEntry', tag),
      ),
    ];
    const menu = {
      header: 'Add/Remove Card Tags',
      subHeader: card.name,
      showEvent: 'card-actions-quick-edit-tags',
      cancel: { event: 'card-actions-quick-edit-tags-cancel' },
      entries,
    };
    return this.menus.show(deck.format, menu, options);
  };

  readonly showGroupTagsMenu = (
    deck: Deck,
    cards: readonly CardLike[],
    options: GroupMenuOptions = {},
  ): Promise<void> => {
    // The label stays as given for the edits, while `tag` is its formatted form for comparing and
    // display.
    const label = options.tag || RESERVED_TAG;
    const tag = formatTagName(label);
    this.menus.track('group-actions-quick-edit-tags', tag, 'deck-group-actions');

    const mayEdit = this.menus.mayEdit(deck);
    // The reserved tag, and names containing "un-tagged", stand for groups without a tag of their
    // own, so there is nothing to remove or rename.
    const isTagged = mayEdit && tag !== RESERVED_TAG && !tag.includes('un-tagged');
    const others = this.tags.knownTags(deck.id).filter((known) => known !== tag);
    const addAll = (added: string) => this.tags.addToCards(deck.id, cards, added);
    // Renaming and removing receive only the deck and the label, not the cards of the group,
    // unlike `addAll`.
    const rename = (next: string) => this.tags.rename(deck.id, label, next);
    const entries = [
      {
        text: `Remove tag '${Strings.capitalizeFirst(tag)}'`,
        icon: 'trash',
        role: 'destructive',
        when: isTagged,
        handler: () => this.tags.remove(deck.id, label),
      },
      ...(options.buttons ?? []),
      ...(mayEdit ? this.addEntries('Add all to', others, addAll) : []),
      {
        text: `Rename tag '${Strings.capitalizeFirst(tag)}'`,
        icon: 'create',
        cssClass: 'tertiary',
        when: isTagged,
        // The header replaces the default of the prompt; its other texts stay.
        handler: () => this.promptTagName(rename, { header: `Rename '${tag}'` }),
      },
    ];
    const menu = {
      header: `${options.tag || 'Group'} Actions`,
      subHeader: describeCopies(cards),
      cancel: { event: 'group-actions-quick-edit-tags-cancel' },
      entries,
    };
    return this.menus.show(deck.format, menu, options);
  };

  /** Asks until the label is a valid tag, or the user cancels. */
  readonly promptTagName = async (
    use: (label: string) => unknown,
    options?: PromptOptions,
  ): Promise<void> => {
    const label = await this.prompts
      .promptValue({
        header: 'Create new group / tag',
        subHeader: 'Enter a label for the new group / tag.',
        message: 'Maximum length is 30 characters.',
        allowBlank: true,
        ...options,
      })
      .catch(ignoreCancel);
    // Only undefined ends the loop quietly. A blank label is let through by `allowBlank` and is
    // judged by `verifyTag` like any other.
    if (label === undefined) return;
    // Awaited, so that a failure in `use` reaches the caller.
    if (verifyTag(label)) return void (await use(label));
    await this.prompts.notifyMessage({ message: 'Invalid group / tag.' });
    // Asks again with the same options, once the message call has settled.
    await this.promptTagName(use, options);
  };

  private addEntries(verb: string, tags: string[], add: (tag: string) => unknown) {
    // The return type is stated so that the entry appended below may have a `cssClass`.
    const known = tags.map((tag): ActionMenuEntry => ({
      text: `${verb} '${Strings.capitalize(tag)}'`,
      icon: 'bag-add-outline',
      handler: () => add(tag),
    }));
    // Added even when there are no tags, so the result is never empty.
    return known.concat({
      text: `${verb} New group / tag`,
      icon: 'add-outline',
      cssClass: 'tertiary',
      handler: () => this.promptTagName(add),
    });
  }
}
