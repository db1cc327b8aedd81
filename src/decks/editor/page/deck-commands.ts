/*
 * Runs the commands of a deck page on the deck that DeckView holds at the moment of the call, and
 * does nothing while there is none. Adding a commander or companion first gathers the allowed
 * values and search options, then lets the user pick a card, and writes only if one was chosen.
 * The class holds no deck state of its own, so each call reads the current deck and rights afresh.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardLike, CardSearchClient, CardsService, type SearchOptions } from '#cards/core';
import { AuthService, PreferencesService } from '#core';
import { DeckActionsService, ignoreFailedImport } from '#decks/actions';
import {
  ActiveDeckService,
  type Deck,
  DecksService,
  getCommanderPlurality,
  getCommanderResultFilter,
  getCommanderSearchOpts,
  getCommanderTitle,
  getCompanionResultFilter,
  getCompanionSearchOpts,
  isCommanderDeck,
  isCurrentCompanion,
} from '#decks/core';
import { NamedOutletService } from '#navigation';
import { CardPickerService } from '#search/picker';
import { ignoreCancel } from '#ui';
import { Numbers } from '#util';
import { addIcons } from 'ionicons';
import { addOutline } from 'ionicons/icons';
import { DecklistViewController } from '../controller/decklist-view-controller';
import { resolveEntry } from '../controller/resolve-entry';
import type { ZoneCard } from '../controller/zone-card';
import { DeckView } from './deck-view';

/** What the buttons of a deck page do to the deck as a whole. */
@Injectable()
export class DeckCommands {
  private readonly actions = inject(DeckActionsService);
  private readonly active = inject(ActiveDeckService);
  private readonly auth = inject(AuthService);
  private readonly catalogue = inject(CardsService);
  private readonly client = inject(CardSearchClient);
  private readonly controller = inject(DecklistViewController);
  private readonly decks = inject(DecksService);
  private readonly outlets = inject(NamedOutletService);
  private readonly picker = inject(CardPickerService);
  private readonly preferences = inject(PreferencesService);
  private readonly view = inject(DeckView);

  constructor() {
    addIcons({ addOutline });
  }

  unlock(): void {
    this.withDeck(({ id }) => this.controller.editDeck(id, true));
  }

  save(): void {
    this.withDeck(({ id }) => this.controller.editDeck(id, false));
  }

  cancel(): void {
    this.withDeck(({ id }) => this.controller.editDeckCancel(id, false).catch(ignoreCancel));
  }

  /** Locking this way saves nothing: the changes stay pending. */
  toggleEditing(): void {
    if (!this.view.editing()) return this.unlock();
    this.withDeck(({ id }) => this.decks.updateDeckUI(id, { editing: false }));
  }

  openEditPane(segment?: string): void {
    // The weaker canEdit is enough, since opening the pane writes nothing. It is also true in a
    // guided tour, where mayEdit may be false.
    if (!this.view.canEdit()) return;
    this.withDeck(({ id }) =>
      this.outlets.navigate(this.actions.getEditDetailsRoute(id, segment ? [segment] : [])),
    );
  }

  updateDeckRating(rating: number): void {
    if (!this.view.mayEdit()) return;
    // The other details are copied along, because the object passed on would otherwise hold the
    // rating alone.
    this.withDeck(({ id, details }) =>
      this.decks.updateDeck({ id, details: { ...details, rating: Numbers.ensureInteger(rating) } }),
    );
  }

  async addCommander(): Promise<void> {
    // The deck is read once, before the first wait. The chosen card therefore goes to the deck for
    // which the picker was opened, even if the page shows another by then. Until the deck's cards
    // are loaded, this is undefined and the command ends.
    const deck = this.view.populatedDeck();
    if (!deck || !this.view.mayEdit()) return;
    const title = `Choose ${getCommanderTitle(deck)}${getCommanderPlurality(deck)}`;
    const opts = getCommanderSearchOpts(deck, { allowed: await this.allowedValues() });
    const card = await this.pick(title, getCommanderResultFilter(deck), opts);
    if (card) await this.actions.addCommander(deck.id, card);
  }

  async addCompanion(): Promise<void> {
    const deck = this.view.populatedDeck();
    if (!deck || !this.view.mayEdit()) return;
    const opts = getCompanionSearchOpts(deck, { allowed: await this.allowedValues() });
    const card = await this.pick('Choose Companion', getCompanionResultFilter(deck), opts);
    if (card) await this.actions.addCompanion(deck.id, card);
  }

  showActionsMenu(): void {
    // In a guided tour this can be true without the right to edit. The handlers check mayEdit
    // themselves, so choosing an entry then opens no picker.
    const when = this.view.canEdit();
    const icon = 'add-outline';
    this.withDeck((deck) => {
      const buttons = [
        { text: 'Add companion', icon, when, handler: () => this.addCompanion() },
        {
          text: 'Add commander',
          icon,
          when: when && isCommanderDeck(deck),
          handler: () => this.addCommander(),
        },
      ];
      return this.actions.showActionsMenu(deck, { ...this.menuOptions(), buttons });
    });
  }

  showIdeasActionsMenu(): void {
    if (!this.view.mayEdit()) return;
    this.withDeck((deck) => this.actions.showIdeasActionsMenu(deck, this.menuOptions()));
  }

  showShareMenu(): void {
    this.withDeck((deck) => this.actions.showShareMenu(deck, this.menuOptions()));
  }

  showCommanderMenu(commander: ZoneCard): void {
    if (!this.view.mayEdit()) return;
    this.withDeck((deck) => {
      // Tags belong on the copy that the details form and the tag groups show.
      const copy = resolveEntry(deck, 'command', commander, this.view.population());
      // For a card of the command zone, the lookup tries the refId and then the oracle_id in main
      // or the sideboard. Quantity 0 means that neither matched, and the commander's own entry is
      // used.
      const card = copy.quantity ? copy : commander;
      const onChangedFn = (changed: CardLike) => this.controller.updateActive(deck.id, changed);
      const addCommanderFn = () => this.addCommander();
      return isCurrentCompanion(deck, card)
        ? this.actions.showCompanionMenu(deck, card, { onChangedFn })
        : this.actions.showCommanderMenu(deck, card, { onChangedFn, addCommanderFn });
    });
  }

  importList(): void {
    if (!this.view.mayEdit()) return;
    this.withDeck((deck) =>
      this.actions.importDecklist(deck, { mode: 'prompt' }).catch(ignoreFailedImport),
    );
  }

  private menuOptions() {
    return { population$: this.active.populatedDeckCards$, user: this.auth.getUser() };
  }

  /**
   * Nothing waits for a promise that the callback returns, which is why cancelling and importing
   * attach their own catch.
   */
  private withDeck(act: (deck: Deck) => unknown): void {
    const deck = this.view.deck();
    if (deck) void act(deck);
  }

  /** Offline they are unknown, and the picker then says that its search failed. */
  private allowedValues() {
    // firstValueFrom rejects both when the stream fails and when it ends without a value. Either
    // way the result is undefined, and the picker still opens.
    return firstValueFrom(this.catalogue.filtersAllowed$).catch(() => undefined);
  }

  private async pick(
    title: string,
    filterResults: (card: CardLike) => boolean,
    own: SearchOptions,
  ) {
    const preferred = this.client.parsePreferences(
      await firstValueFrom(this.preferences.getPreferences()),
    );
    // Later spreads win: a preference replaces an option of the same name from the caller, and
    // unique is true whatever the two contain.
    const opts = { ...own, ...preferred, unique: true };
    const result = await this.picker.chooseCard({
      title,
      filterResults,
      opts,
      showFinishSelect: false,
    });
    return result?.selected;
  }
}
