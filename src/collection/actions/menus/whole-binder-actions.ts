/*
 * Builds the menu for a whole binder and carries out its actions, from cloning and importing to
 * deletion. Some actions only navigate to a page or hand over to another service, while the
 * destructive ones ask first and do nothing without a yes. Bulk purchase also serves callers with
 * a list of their own, and loads the cards before passing them on. Confirmed deletions are
 * announced on a shared subject, so that pages can react wherever the deletion began.
 */
import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { CardActionsService } from '#cards/components';
import {
  type Binder,
  BinderPopulater,
  CollectionService,
  getBinderName,
  getCardCount,
  type Listed,
  sumQuantities,
} from '#collection/core';
import { confirmUnloaded } from '#decks/sharing';
import { NamedOutletService } from '#navigation';
import { ignoreCancel, type PromptOptions, PromptsService, UndoToastService } from '#ui';
import { DomEvents, type Nil, Urls } from '#util';
import { BinderImportService } from '../import';
import type { BinderMenuOptions } from './binder-actions-options';
import { BINDER_ACTIONS_CATEGORY, BinderMenuContext } from './binder-menu-context';
import { getEditDetailsRoute } from './binder-routes';

const SYNC_DELAY_MS = 5000;
const BUILTIN_TIP =
  'TIP: This is one of your built-in binders. It can be renamed, but not deleted or changed to a different type.';

/** The part of `BinderActionsService` that acts on a binder as a whole. */
@Service()
export class WholeBinderActions {
  private readonly cardActions = inject(CardActionsService);
  private readonly collection = inject(CollectionService);
  private readonly context = inject(BinderMenuContext);
  private readonly importer = inject(BinderImportService);
  private readonly outlets = inject(NamedOutletService);
  private readonly populater = inject(BinderPopulater);
  private readonly prompts = inject(PromptsService);
  private readonly toasts = inject(UndoToastService);
  /**
   * A plain subject keeps no past values: whoever subscribes after a deletion is not told of it.
   */
  private readonly deleted = new Subject<Binder>();

  /** The binders whose deletion the user confirms, on any page. */
  readonly onPostDelete = () => this.deleted.asObservable();

  readonly showActionsMenu = (given: Binder, options: BinderMenuOptions = {}): Promise<void> => {
    const { event, buttons = [], ...sheet } = options;
    const binder = this.context.current(given);
    const isOwner = this.context.isOwner(binder);
    // A binder that was never saved has no source yet.
    const isUsers = isOwner && (binder.source ?? 'user') === 'user';
    // Each action receives the binder as it was when the menu opened, and nothing else. For the
    // purchase entry this means that no list is given, so it covers the whole binder.
    const entry = (text: string, icon: string, when: boolean, act: (one: Binder) => unknown) => ({
      text,
      icon,
      when,
      handler: () => act(binder),
    });
    const role = 'destructive';
    // The caller's remaining options are spread last and so take precedence over the values set
    // here.
    return this.context.show('actions-menu', binder, {
      trigger: event,
      header: getBinderName(binder),
      subHeader: binder.builtin ? BUILTIN_TIP : undefined,
      entries: [
        { role, ...entry('Delete', 'trash', isUsers && !binder.builtin, this.deleteBinder) },
        {
          role,
          ...entry('Remove all cards', 'remove-circle-outline', isUsers, this.removeAllCards),
        },
        entry('Settings & display', 'settings-outline', true, () =>
          this.context.openTools(binder, 'display'),
        ),
        ...buttons,
        entry('Clone', 'copy', isOwner, this.cloneBinder),
        entry('Import cards', 'cloud-upload', isOwner, this.importCards),
        entry('Edit details, icon & tags', 'create', isOwner, this.editDetails),
        entry('Copy to my cards', 'cloud-download-outline', !isOwner, this.cloneBinder),
        entry('Buy or sell all cards', 'cart-outline', true, this.showBulkPurchaseMenu),
      ],
      ...sheet,
    });
  };

  /** Hands the given entries, or else all of the binder's, to the vendors. */
  readonly showBulkPurchaseMenu = async (
    binder: Binder,
    entries?: readonly Listed[] | Nil,
    { event }: Pick<BinderMenuOptions, 'event'> = {},
  ): Promise<void> => {
    DomEvents.stopPropagation(event);
    const current = this.context.current(binder);
    const { id, cards, type, version, name: stored } = current;
    // `||` rather than `??`, so that an empty name is replaced too.
    const name = stored || 'unknown';
    // An empty list counts as given. Only null or undefined selects all of the binder's cards.
    const populated$ = entries
      ? this.populater.populateList$(entries)
      : this.populater.populateBinderCards$(cards);
    const list = await this.context.load(current, populated$);
    // Counts copies on the same basis as the loading above. Given entries of 3 and 2 copies make 5
    // wanted; if 4 are loaded, 1 is reported as unloaded.
    const wanted = entries ? sumQuantities(entries) : getCardCount(cards);
    const unloaded = wanted - sumQuantities(list);
    if (!(await confirmUnloaded(this.prompts, unloaded))) return;
    await this.cardActions.showBulkPurchaseMenu(list, {
      showSellOptions: true,
      strictVersions: true,
      subHeader: name,
      trackingCategory: BINDER_ACTIONS_CATEGORY,
      trackingId: id,
      trackingLabel: type,
      trackingReference: Urls.urlify(name),
      trackingVersion: version,
    });
  };

  /**
   * Copies nothing itself but opens the clone page. Without a binder it answers false and tracks
   * nothing.
   */
  readonly cloneBinder = async (binder: Binder | Nil): Promise<boolean> => {
    if (!binder) return false;
    this.context.track('clone', binder, binder.version);
    return this.outlets.navigate(['collection', 'binder-clone', binder.id]);
  };

  readonly editDetails = (binder: Binder, segments?: string | readonly string[]) => {
    this.context.track('edit-details', binder, binder.version);
    return this.outlets.navigate(getEditDetailsRoute(binder.id, segments));
  };

  readonly deleteBinder = async (given: Binder): Promise<void> => {
    const question = {
      header: 'Delete binder?',
      subHeader: getBinderName(given),
      message: 'This action is permanent and cannot be un-done.',
    };
    if (!(await this.confirm('Delete', question))) return;
    // Read after the question, because the binder may have changed while the dialog was open. This
    // object is the one that undo restores.
    const binder = this.context.current(given);
    this.context.track('delete', binder);
    const undo = () => this.collection.restore(binder);
    // The toast is offered first and its result is passed into the deletion, so the user can undo
    // from the start.
    await this.collection.deleteBinder(binder, this.toasts.offerUndo('Binder deleted', undo));
    // Reached only when the deletion has gone through. If it rejects, subscribers hear nothing.
    this.deleted.next(binder);
  };

  readonly removeAllCards = async (binder: Binder): Promise<void> => {
    const question = {
      header: undefined,
      subHeader: 'This action cannot be un-done.',
      message: `Remove all cards from '${getBinderName(binder)}'?`,
    };
    if (!(await this.confirm('Remove', question))) return;
    this.context.track('remove-all-cards', binder);
    await this.collection.removeAllCards(binder);
    // The selection refers to entries that are now gone, so it is emptied after them.
    this.collection.clearSelectedCards(binder.id);
    // Not awaited: the method finishes before the sync starts, 5 seconds later.
    setTimeout(() => void this.collection.syncBinders(), SYNC_DELAY_MS);
  };

  readonly importCards = (binder: Binder): Promise<void> => {
    this.context.track('import', binder);
    return this.importer.importInto(binder.id);
  };

  /**
   * Any choice made counts as a yes, since the dialog has one button besides cancel. Cancelling
   * gives a falsy value instead of an error, so callers must stop on anything falsy.
   */
  private confirm(text: string, question: PromptOptions): Promise<boolean | undefined> {
    const buttons = [{ text, role: 'destructive' }];
    return this.prompts
      .promptChoice({ ...question, cancelVisible: true, buttons })
      .then(() => true, ignoreCancel);
  }
}
