/*
 * Carries out the actions that concern a whole deck: simulating, cloning, editing details,
 * archiving and deleting. The public flows mostly record the action, check or ask what is needed,
 * and then either navigate or change the deck store. Routes for the side pages are all built by
 * `sidePage`, and yes-or-no questions all go through `confirm`. Checks and deletion use the stored
 * deck that `DeckMenus` looks up, because the caller's copy may be out of date. Deleting and
 * archiving both end in a toast with an undo.
 */
import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { ACCESS_ACTIONS, AccessService } from '#core';
import {
  ARCHIVED,
  type Deck,
  type DeckLike,
  DecksService,
  DeckTagsService,
  getDeckURL,
  isDeckValidForSimulation,
} from '#decks/core';
import { NamedOutletService } from '#navigation';
import { transaction } from '#platform';
import { SignupWizardService } from '#shell/services';
import { ignoreCancel, type PromptOptions, PromptsService, UndoToastService } from '#ui';
import type { Nil } from '#util';
import { DeckMenus } from './menus/deck-menus';

type Segments = string | readonly (string | Nil)[] | Nil;
type Identified = DeckLike & { id: string };

export interface SimulateOptions {
  /** Where the game table's back button leads. Defaults to the deck's page. */
  backURL?: string;
}

/** What can be done with a deck as a whole. */
@Service()
export class DeckFlows {
  private readonly access = inject(AccessService);
  private readonly decks = inject(DecksService);
  private readonly menus = inject(DeckMenus);
  private readonly navigation = inject(NavController);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly signup = inject(SignupWizardService);
  private readonly tags = inject(DeckTagsService);
  private readonly toasts = inject(UndoToastService);

  /**
   * Uses `||` and not `??`, so that an empty name gets the fallback as well as a missing one.
   */
  readonly getDeckName = (deck: DeckLike | Nil): string => deck?.name || 'Unnamed deck';

  readonly getEditDetailsRoute = (id: string, segments?: Segments): string[] =>
    sidePage('edit-details', id, segments);

  readonly getToolsRoute = (id: string, segments?: Segments): string[] =>
    sidePage('decklist-tools', id, segments);

  readonly simulateDeck = async (deck: Identified, options?: SimulateOptions): Promise<void> => {
    // Tracked before the checks, so attempts that are refused count too.
    this.menus.track('simulate-begin', deck.format);
    const message = this.simulationRefusal(deck);
    if (message) {
      await this.prompts.notifyMessage({ message });
      return;
    }
    // Gives the URL exactly one added or kept leading slash: `decks/7` becomes `/decks/7`, and
    // `/decks/7` stays as it is. An empty `backURL` counts as absent and leads to the deck's page.
    const backURL = options?.backURL ? options.backURL.replace(/^\/?/, '/') : getDeckURL(deck);
    // The null closes the `detail` outlet; without it, a side page that is open would stay in the
    // URL beside the game table.
    const outlets = { primary: ['simulate', 'deck', deck.id], detail: null };
    await this.navigation.navigateForward(['/', { outlets }], { queryParams: { backURL } });
  };

  readonly simulateDeckId = async (id: string, options?: SimulateOptions): Promise<void> => {
    // Takes the first value only. The default makes a stream that completes without a value give
    // null instead of rejecting, and then nothing happens. An error of the stream still rejects.
    const deck = await firstValueFrom(this.decks.loadDeck(id), { defaultValue: null });
    if (deck) await this.simulateDeck(deck, options);
  };

  /** A visitor signs up first, and comes back to the deck with the clone page open. */
  readonly saveToDecks = async (deck: Identified): Promise<void> => {
    this.menus.track('save-to-decks', deck.format);
    const route = sidePage('decklist-clone', deck.id);
    if (this.access.can(ACCESS_ACTIONS.decks.SAVE_TO_DECKS)) await this.outlets.navigate(route);
    else {
      // Writes the side page in the router's syntax for a secondary outlet. For deck `7` the
      // deck's URL is followed by `(detail:decks/decklist-clone/7)`.
      await this.signup.goToSignup({ returnURL: `${getDeckURL(deck)}(detail:${route.join('/')})` });
    }
  };

  readonly cloneDeck = async (deck: Identified): Promise<void> => {
    this.menus.track('clone', deck.format);
    await this.outlets.navigate(sidePage('decklist-clone', deck.id));
  };

  readonly editDetails = async (deck: Identified, segments?: Segments): Promise<void> => {
    this.menus.track('edit-details', deck.format);
    await this.outlets.navigate(this.getEditDetailsRoute(deck.id, segments));
  };

  async openDisplaySettings({ id }: Identified): Promise<void> {
    await this.outlets.navigate(this.getToolsRoute(id, 'display'));
  }

  /** Asks first. Gives whether the deck was deleted. */
  async deleteDeck(deck: Deck): Promise<boolean> {
    this.menus.track('delete', deck.format);
    const confirmed = await this.confirm({
      header: 'Delete deck?',
      subHeader: this.getDeckName(deck),
      message: 'This action is permanent and cannot be un-done.',
      cancelVisible: true,
      buttons: [{ text: 'Delete', role: 'destructive' }],
      translucent: true,
    });
    if (!confirmed) return false;
    // Looked up before the deletion and held by the `undo` closure, so that what is restored is
    // the very deck that was deleted.
    const stored = this.menus.stored(deck);
    const undo = () => this.decks.restore(stored);
    this.decks.deleteDeck(stored, this.toasts.offerUndo('Deck deleted', undo));
    return true;
  }

  isArchived(deck: DeckLike): boolean {
    return this.tags.isTagged(this.menus.stored(deck), ARCHIVED);
  }

  /** Archiving saves the deck, so it asks first where there are unsaved changes. */
  async toggleArchive(deck: Identified): Promise<void> {
    // Only archiving a deck with unsaved changes needs consent; restoring one from the archive
    // goes ahead without a question.
    const needsConsent = !this.isArchived(deck) && this.decks.isDirty(deck.id);
    const question = {
      header: 'Save changes?',
      message: 'Your deck has un-saved changes. Save and archive anyway?',
    };
    if (!needsConsent || (await this.confirm(question))) this.flipArchive(deck.id);
  }

  private flipArchive(id: string): void {
    // Read again by id, because time may have passed since the caller's copy was made: a prompt
    // may have been open, or this may be the undo of an earlier toast. A deck that is gone by then
    // is left alone.
    const deck = this.decks.query.getEntity(id);
    if (!deck) return;
    // Worked out before the toggle, from the state that is about to change. An archived deck is
    // therefore reported as restored.
    const outcome = this.isArchived(deck) ? 'restored from archive' : 'archived';
    transaction(() => {
      void this.tags.toggleTag(deck, ARCHIVED);
      void this.decks.commitChanges(id);
      void this.decks.syncDecks();
    });
    const message = `'${this.getDeckName(deck)}' ${outcome}`;
    // Undo is the same flip again. It saves and syncs like the first one, and shows its own toast,
    // from which the flip can be reversed once more.
    void this.toasts.displayUndo(message, () => this.flipArchive(id));
  }

  private simulationRefusal(deck: DeckLike): string | undefined {
    // Deck size comes before access rights, so a deck that is too small gets that message even
    // where the user may not simulate at all.
    if (!isDeckValidForSimulation(this.menus.stored(deck))) {
      return 'Not enough cards to begin simulation. (Must have at least seven cards in main deck.)';
    }
    const rule = ACCESS_ACTIONS.decks.SIMULATE.BEGIN;
    return this.access.can(rule) ? undefined : this.access.getDeniedMessage(rule);
  }

  private async confirm(question: PromptOptions): Promise<boolean> {
    // Any fulfilled prompt counts as consent, whatever its value. A rejection goes to
    // `ignoreCancel`, and `!!` turns an empty result from it into false.
    return !!(await this.prompts.verifyProceed(question).then(() => true, ignoreCancel));
  }
}

function sidePage(page: string, id: string, segments?: Segments): string[] {
  // Wrapping and flattening lets one string, a list or nothing be treated alike, and `flatMap`
  // then drops nil and empty segments. Page `decklist-tools` with id `7` and `display` gives
  // `['decks', 'decklist-tools', '7', 'display']`; the segments `['a', null, 'b']` add just `a`
  // and `b`.
  return ['decks', page, id, ...[segments].flat().flatMap((segment) => segment || [])];
}
