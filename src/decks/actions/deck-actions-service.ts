/*
 * Gathers the menus and flows of a deck into one injectable object, mostly by handing out function
 * references taken from the specialised services it injects. A call through such a reference runs
 * in the service that owns it. Deletion alone gets logic here: whether it is asked for directly or
 * from the actions menu, it goes through `deleteDeck`, which announces a confirmed one on a
 * Subject that `onPostDelete` exposes. The injected fields must stand before the references that
 * read them, because class fields are initialised from top to bottom.
 */
import { inject, Service } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import type { Deck } from '#decks/core';
import { CardChoices } from './card-choices';
import { DeckFlows } from './deck-flows';
import type { DeckMenuOptions } from './deck-menu-options';
import { CardMover } from './edits/card-mover';
import { CommandZoneEdits } from './edits/command-zone-edits';
import { EntryEdits } from './edits/entry-edits';
import { DeckImport } from './import/deck-import';
import { CardMenus } from './menus/card-menus';
import { DeckActionsMenu } from './menus/deck-actions-menu';
import { GroupMenus } from './menus/group-menus';
import { ShareMenus } from './menus/share-menus';
import { TagMenus } from './menus/tag-menus';

/**
 * Every menu of a deck and of its cards, and the flows behind them. Callers may pass a populated or
 * an older copy of a deck: edits are always made on the stored one.
 */
@Service()
export class DeckActionsService {
  private readonly actionsMenu = inject(DeckActionsMenu);
  private readonly cardMenus = inject(CardMenus);
  private readonly choices = inject(CardChoices);
  private readonly commandZone = inject(CommandZoneEdits);
  private readonly entries = inject(EntryEdits);
  private readonly flows = inject(DeckFlows);
  private readonly groupMenus = inject(GroupMenus);
  private readonly mover = inject(CardMover);
  private readonly shareMenus = inject(ShareMenus);
  private readonly tagMenus = inject(TagMenus);
  /**
   * Belongs to this instance, so a page that provides the service itself gets a separate stream. A
   * plain Subject keeps nothing: whoever subscribes after a deletion does not hear of it.
   */
  private readonly postDeckDeleted$ = new Subject<Deck>();

  /**
   * The function is copied as a value, so it must not depend on the object it is called on. That
   * holds because `DeckFlows` declares it as an arrow function; as an ordinary method it would run
   * with `this` set to the present service.
   */
  readonly simulateDeck = this.flows.simulateDeck;
  readonly simulateDeckId = this.flows.simulateDeckId;
  readonly saveToDecks = this.flows.saveToDecks;
  readonly cloneDeck = this.flows.cloneDeck;
  readonly editDetails = this.flows.editDetails;
  readonly getDeckName = this.flows.getDeckName;
  readonly getEditDetailsRoute = this.flows.getEditDetailsRoute;
  readonly getToolsRoute = this.flows.getToolsRoute;

  readonly showCardMenu = this.cardMenus.showCardMenu;
  readonly showCommanderMenu = this.cardMenus.showCommanderMenu;
  readonly showCompanionMenu = this.cardMenus.showCompanionMenu;
  readonly showCardVersionSelect = this.choices.showCardVersionSelect;
  readonly showAddSynergy = this.choices.showAddSynergy;
  readonly useAsFeaturedCard = this.entries.useAsFeaturedCard;
  readonly changePrinting = this.entries.changePrinting;
  readonly addCommander = this.commandZone.addCommander;
  readonly addCompanion = this.commandZone.addCompanion;

  readonly canMoveCard = this.mover.canMoveCard;
  readonly moveCard = this.mover.moveCard;
  readonly findCard = this.mover.findCard;
  readonly importDecklist = inject(DeckImport).importDecklist;

  readonly showShareMenu = this.shareMenus.showShareMenu;
  readonly showShareIdeasMenu = this.shareMenus.showShareIdeasMenu;
  readonly showShareCardsMenu = this.shareMenus.showShareCardsMenu;
  readonly showDownloadMenu = this.shareMenus.showDownloadMenu;
  readonly showPrintDecksheet = this.shareMenus.showPrintDecksheet;
  readonly showBulkPurchaseMenu = this.shareMenus.showBulkPurchaseMenu;
  readonly showAggregateActionsMenu = this.shareMenus.showAggregateActionsMenu;

  readonly showGroupActionsMenu = this.groupMenus.showGroupActionsMenu;
  readonly showIdeasActionsMenu = this.groupMenus.showIdeasActionsMenu;
  readonly showGroupTagsMenu = this.tagMenus.showGroupTagsMenu;
  readonly showCardTagsMenu = this.tagMenus.showCardTagsMenu;
  readonly promptTagName = this.tagMenus.promptTagName;

  showActionsMenu(deck: Deck, options: DeckMenuOptions = {}): Promise<void> {
    // The menu gets this class's `deleteDeck` as its callback, since a deletion made directly
    // through `DeckFlows` would not reach the subscribers of `onPostDelete`.
    return this.actionsMenu.show(deck, options, () => this.deleteDeck(deck));
  }

  /** Asks first, and offers an undo. */
  async deleteDeck(deck: Deck): Promise<void> {
    // A cancelled question gives false and emits nothing. Subscribers get the object that the
    // caller passed in, which may be an older copy than the deleted deck. An undo sends no further
    // event.
    if (await this.flows.deleteDeck(deck)) this.postDeckDeleted$.next(deck);
  }

  /** The decks that are deleted through this instance. */
  onPostDelete(): Observable<Deck> {
    return this.postDeckDeleted$.asObservable();
  }
}

/** For the providers of a page that wants to hear of its own deletions only. */
export const DeckActionsModule = [DeckActionsService];
