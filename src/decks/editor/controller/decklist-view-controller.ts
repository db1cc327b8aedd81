/*
 * Turns presses, menu choices and form input on a deck page into changes of the active deck.
 * Simple writes go straight to the decks service, while menus, moves and changes of printing are
 * handed to the deck actions. Where such an action can alter the selected entry, it reports back
 * through `updateActive`, so that the stored selection keeps up. The deck is looked up anew for
 * each request, and most methods quietly do nothing when `editableDeck` finds none.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { createOutline, eyeOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { oncePerPress, spokenName } from '#cards/components';
import { type CardLike, type CardListCard, getName } from '#cards/core';
import { CardVersionChangeService } from '#collection/core';
import { ACCESS_ACTIONS, AccessService, AuthService, PlatformService } from '#core';
import { DeckActionsService, UndoableEdits } from '#decks/actions';
import {
  canGainCopy,
  canLoseCopy,
  type Deck,
  type DeckCardDetailsChange,
  type DeckCardGroup,
  type DeckQuantityChange,
  type DeckZone,
  getZoneName,
  zoneOf,
} from '#decks/core';
import { Announcer, PromptsService } from '#ui';
import { DomEvents } from '#util';
import { DeckListCursor } from './deck-list-cursor';
import { moveTag } from './move-tag';
import type { RowCard, ZoneCard } from './zone-card';

/**
 * What the rows, keys and forms of a deck page do to the active deck. Every write in it needs the
 * right to edit, and keeps the limits on copies, whichever control asks for it.
 */
@Service()
export class DecklistViewController extends DeckListCursor {
  private readonly access = inject(AccessService);
  private readonly actions = inject(DeckActionsService);
  private readonly announcer = inject(Announcer);
  private readonly auth = inject(AuthService);
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly undoable = inject(UndoableEdits);

  /**
   * One wrapper serves the whole controller, since it must see both reports of a touch to let just
   * one of them through.
   */
  private readonly onceForPress = oncePerPress((open: () => void) => open());

  constructor() {
    super();
    addIcons({ createOutline, eyeOutline });
    inject(CardVersionChangeService)
      .versionChanged$.pipe(takeUntilDestroyed())
      .subscribe(({ current, next }) => this.followPrinting(current, next));
  }

  /** Leaving the editing mode this way saves the deck. */
  editDeck(deckId: string, editing: boolean): true {
    // The result is true here as well, so it doesn't tell a caller whether the mode has changed.
    if (!this.editableDeck(deckId)) return true;
    if (!editing) {
      this.page()?.scrollToTop();
      // Neither call is awaited: the page leaves the editing mode at once, and a save that fails
      // later doesn't bring it back.
      void this.decks.commitChanges(deckId);
      void this.decks.syncDecks();
    }
    this.decks.updateDeckUI(deckId, { editing });
    return true;
  }

  /** Fails with an `ActionCancelledError` if the user keeps the changes. */
  async editDeckCancel(deckId: string, editing: boolean): Promise<void> {
    // An unchanged deck skips the question. If the user refuses, the rejection leaves this method
    // before the discard and before the flag is set, so the deck stays as it was.
    if (this.decks.isDirty(deckId)) {
      await this.prompts.verifyProceed({
        header: 'Discard changes?',
        subHeader: 'Your deck will be reverted to its latest saved state.',
      });
      this.decks.discardChanges(deckId);
    }
    this.decks.updateDeckUI(deckId, { editing });
  }

  /** A long touch is reported both as a press and as a context menu, and opens one menu. */
  handlePress(event: Event | null, open: () => void): void {
    DomEvents.stopPropagation(event);
    this.onceForPress(open);
  }

  showCardMenu(card: RowCard, zone: DeckZone, { searching = false } = {}): void {
    const deck = this.deck();
    if (!deck) return;
    // A row among search results gets the read-only menu even in a deck that the user may edit.
    const readonly = searching || !this.editableDeck();
    const buttons = [
      {
        text: 'View card',
        icon: 'eye-outline',
        when: readonly || this.platform.isMobile(),
        handler: () => this.openCardDetails(card, zone),
      },
      {
        text: 'Edit details',
        icon: 'create-outline',
        when: !readonly && this.access.can(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS),
        handler: () => this.openCardDetails(card, zone, undefined, { segment: 'details' }),
      },
    ];
    void this.actions.showCardMenu(
      deck,
      { ...card, zone },
      {
        readonly,
        buttons,
        user: this.auth.getUser(),
        // `updateActive` compares the `refId`, so changing an entry that isn't selected leaves the
        // selection alone.
        onChangedFn: (changed) => this.updateActive(deck.id, changed),
      },
    );
  }

  showGroupMenu({ name, cards }: DeckCardGroup, groupByMode: string): void {
    const deck = this.deck();
    if (deck)
      void this.actions.showGroupActionsMenu(deck, cards as ZoneCard[], {
        group: name,
        groupByMode,
      });
  }

  showCardVersionSelect(card: RowCard, zone: DeckZone): void {
    const deck = this.editableDeck();
    if (!deck) return;
    void this.actions.showCardVersionSelect(
      deck,
      { ...card, zone },
      {
        onChangedFn: (changed) => this.updateActive(deck.id, changed),
      },
    );
  }

  moveCard(event: Event, from: DeckZone, to: DeckZone, card: RowCard, quantity: number): void {
    const deck = this.editableDeck();
    if (!deck) return;
    // The zone that is active at this moment, which need not be the one that the card leaves.
    const origin = this.active.activeZoneKey$.value as DeckZone;
    void this.actions.moveCard(event, deck, from, to, { ...card, zone: from }, quantity, origin);
  }

  /** Moves a tag group one place up (-1) or down (1) among the groups on screen. */
  async setGroupTagOrder(group: { name: string }, direction: -1 | 1): Promise<void> {
    const order = await firstValueFrom(this.active.cardTagsOrdered$);
    // Looked up after the wait, so that the update below spreads the details as they are then and
    // not an older copy.
    const deck = this.editableDeck();
    // Groups without a name or without cards yield an empty list and drop out, so a tag isn't
    // moved past something that has no rows. With no page attached, the whole order counts as
    // shown.
    const shown = this.zoneGroups()?.flatMap(({ name, cards }) =>
      name && cards.length ? name : [],
    );
    const tags = moveTag(order, group.name, direction, shown ?? order);
    if (deck && tags) this.decks.updateDeck({ id: deck.id, details: { ...deck.details, tags } });
  }

  /** Writes only the given details. Null removes one. */
  updateDeckCardDetails(card: ZoneCard, details: DeckCardDetailsChange): void {
    // The zone is taken from the card itself, so it must be the one in which the entry is stored.
    const deck = this.editableDeck();
    if (deck)
      this.decks.updateDeckCardDetails(deck.id, card.zone, card, details, { deleteNils: true });
  }

  /** With `showUndo`, a change that removes the entry offers to bring it back. */
  updateDeckCardQuantityDifference(
    zone: DeckZone,
    card: RowCard,
    difference: number,
    { showUndo = false } = {},
  ): DeckQuantityChange {
    // Returned for each refusal, so a caller can tell from a `delta` of 0 that nothing was
    // written.
    const unchanged = { delta: 0, refId: card.refId };
    const deck = this.editableDeck();
    if (!deck) return unchanged;
    // Two taps may come between two drawings, so the row's own quantity can be behind.
    const stored = zoneOf(deck, zone).find(({ refId }) => refId === card.refId);
    // The order of the spreads matters: the stored entry wins over the row, and a card that isn't
    // in the zone counts as 0 whatever its row says. With 2 on the row and 3 in the deck, the
    // entry has 3.
    const entry = { ...card, quantity: 0, ...stored };
    if (!(difference > 0 ? canGainCopy(deck, entry) : canLoseCopy(deck, zone, entry))) {
      return unchanged;
    }

    // Announces the total from the `delta` that was really applied, not from the difference asked
    // for: 3 stored and a `delta` of -1 is spoken as 2.
    const change = () => {
      const done = this.decks.updateDeckCardQuantityDifference(deck.id, zone, entry, difference);
      this.announcer.say(`${spokenName(card)}: ${entry.quantity + done.delta}`);
      return done;
    };
    // Going from 2 to 1 is a plain change; going from 1 to 0 removes the entry and takes the path
    // with undo.
    if (!showUndo || entry.quantity + difference > 0) return change();
    return this.undoable.run(
      deck.id,
      change,
      `Removed ${getName(card)} from ${getZoneName(zone)}.`,
    );
  }

  /** While editing, picking another printing on the card detail page changes the open entry. */
  private followPrinting(current: CardLike, next: CardListCard): void {
    // `activeCard` outlives the closing of its details, hence the many checks. The entry must have
    // copies and be the same card by `oracle_id`, and picking the printing it already has changes
    // nothing.
    const deck = this.editableDeck();
    const card = this.activeCard();
    if (!deck || !this.page() || !this.decks.query.ui.getEntity(deck.id)?.editing) return;
    if (!card?.quantity || card.oracle_id !== current.oracle_id || card.id === next.id) return;
    void this.actions.changePrinting(deck.id, card, next, {
      onChangedFn: (changed) => this.updateActive(deck.id, changed),
    });
  }

  /**
   * Without an argument it takes the deck that is active at the time of the call. A deck that
   * isn't there and one the user may not edit both give undefined.
   */
  private editableDeck(id = this.decks.query.getActiveId()): Deck | undefined {
    const deck = id ? this.decks.query.getEntity(id) : undefined;
    return deck && this.decks.query.mayEdit(deck) ? deck : undefined;
  }
}
