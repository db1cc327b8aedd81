import { inject, Service } from '@angular/core';
import { type Binder, getBinderName } from '#collection/core';
import { getDeckName } from '#decks/core';
import { BinderSharer } from '../sharing';
import { BinderPrivacy } from '../sharing/binder-privacy';
import { BinderEntryActions } from './binder-entry-actions';
import { getEditDetailsRoute, getToolsRoute } from './binder-routes';
import { BinderSelectionActions } from './binder-selection-actions';
import { BinderShareMenus } from './binder-share-menus';
import { WholeBinderActions } from './whole-binder-actions';

/**
 * What the user can do with a binder, an entry or a selection. Every action reads the binder and
 * the entry as they are stored at that moment, so a page may hand in the copies that it shows.
 */
@Service()
export class BinderActionsService {
  private readonly binders = inject(WholeBinderActions);
  private readonly entries = inject(BinderEntryActions);
  private readonly selections = inject(BinderSelectionActions);
  private readonly privacy = inject(BinderPrivacy);
  private readonly shareMenus = inject(BinderShareMenus);

  readonly showActionsMenu = this.binders.showActionsMenu;
  readonly showBulkPurchaseMenu = this.binders.showBulkPurchaseMenu;
  readonly cloneBinder = this.binders.cloneBinder;
  readonly editDetails = this.binders.editDetails;
  readonly deleteBinder = this.binders.deleteBinder;
  readonly removeAllCards = this.binders.removeAllCards;
  readonly importCards = this.binders.importCards;
  readonly onPostDelete = this.binders.onPostDelete;

  readonly updateBinderCardQuantityDifference = this.entries.updateBinderCardQuantityDifference;
  readonly showCardMenu = this.entries.showCardMenu;
  readonly cloneCardEntry = this.entries.cloneCardEntry;
  readonly showCardVersionSelect = this.entries.showCardVersionSelect;

  readonly showBulkOperationsMenu = this.selections.showBulkOperationsMenu;
  readonly buySelected = this.selections.buySelected;
  readonly showShareMenu = this.shareMenus.showShareMenu;
  readonly showAggregateActionsMenu = this.shareMenus.showAggregateActionsMenu;

  readonly getBinderName = getBinderName;
  readonly getDeckName = getDeckName;
  readonly getEditDetailsRoute = getEditDetailsRoute;
  readonly getToolsRoute = getToolsRoute;

  /** Asks, saves the binder with its unsaved changes, and answers whether the save has arrived. */
  setPrivate(binder: Binder, isPrivate: boolean): Promise<boolean> {
    return this.privacy.setPrivate(binder, isPrivate);
  }
}

export const BinderActionsModule = [BinderActionsService, BinderSharer];
