/*
 * Leads the user to a new or joined table by picking a deck, taking a random one, hosting, or
 * entering an invite code. The public methods obtain a deck or a code, then hand it to the
 * navigation or the deck actions, which open the table or the join page. Missing permissions and
 * failed loads end in a message, whereas a dismissed picker or code prompt ends quietly. The deck
 * pickers share one size filter.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, AuthService, TrackingService } from '#core';
import { DeckActionsService } from '#decks/actions';
import { countZone, type Deck, DecksService } from '#decks/core';
import { type DeckPickerOptions, DeckPickerService } from '#decks/picker';
import { MetagameService } from '#metagame/core';
import { NamedOutletService } from '#navigation';
import { SignupWizardService } from '#shell/services';
import { SharedSimulationService, SimulationService } from '#simulator/core';
import { ignoreCancel, PromptsService } from '#ui';
import { Arrays } from '#util';
import { OVERVIEW_URL, SimulationNavigation } from '../simulation-navigation';

const RULES = ACCESS_ACTIONS.decks.SIMULATE;
/** The pickers offer decks with more main cards than this. */
const TOO_FEW_CARDS = 40;

/** The ways to a new table: testing a deck, hosting and joining. */
@Service()
export class SimulationStarter {
  private readonly access = inject(AccessService);
  private readonly auth = inject(AuthService);
  private readonly deckActions = inject(DeckActionsService);
  private readonly decks = inject(DecksService);
  private readonly metagame = inject(MetagameService);
  private readonly navigation = inject(SimulationNavigation);
  private readonly outlets = inject(NamedOutletService);
  private readonly picker = inject(DeckPickerService);
  private readonly prompts = inject(PromptsService);
  private readonly shared = inject(SharedSimulationService);
  private readonly signup = inject(SignupWizardService);
  private readonly simulations = inject(SimulationService);
  private readonly tracking = inject(TrackingService);

  /** Picks one of the user's own decks, or else one of the metagame. */
  async showTestDialog(own: boolean): Promise<void> {
    // Comes before the permission check, so that a guest is led to the signup and does not get a
    // refusal.
    if (!this.auth.isAuthenticated())
      return void (await this.signup.goToSignup({ returnURL: 'simulate' }));
    if (!this.access.can(RULES.BEGIN))
      return this.refuse('Your account does not have access to test decks.');
    const population$ = own ? this.decks.query.selectActiveDecks$ : this.metagame.loadFormatDecks();
    // Looks at the unfiltered decks. A user whose decks all have 40 main cards or fewer is
    // therefore not offered a new deck, but gets a picker whose filter rejects them all.
    if (own && !(await firstValueFrom(population$)).length) return this.offerNewDeck();
    const deck = await this.chooseDeck({
      population$,
      showFormatSelect: own,
      showSortModeSelect: own,
    });
    if (deck) await this.navigation.openDeck(deck.id);
  }

  async playtestRandomDeck(): Promise<void> {
    // A failed load becomes an empty list, so that it ends in the same message as a load without
    // usable decks.
    const archetypes = await firstValueFrom(this.metagame.loadTopArchetypes()).catch(() => []);
    // Archetypes without an example add nothing to the list: of three archetypes, one lacking its
    // example, two remain to be shuffled. `deck` is undefined when none remain.
    const [deck] = Arrays.shuffle(archetypes.flatMap(({ example }) => example ?? []));
    if (!deck) return this.toast('Could not load a deck. Please check your network connection.');
    void this.tracking.track('simulate-random', {
      category: 'deck-actions',
      label: 'simulation-overview',
    });
    await this.deckActions.simulateDeck(deck, { backURL: OVERVIEW_URL });
  }

  async showHostDialog(): Promise<void> {
    if (!this.access.can(RULES.STREAM)) {
      return this.refuse('Your account does not have access to host simulations.');
    }
    const chosen = await this.chooseDeck({ showFormatSelect: true });
    if (!chosen) return;
    // Covers filling in the deck, creating the table and opening it. The error is thrown again
    // after the message, so the caller still learns of the failure.
    try {
      const deck = await firstValueFrom(this.decks.populateDeck$(chosen));
      await this.navigation.openSimulation(await this.shared.createSharedSimulation(deck));
    } catch (error) {
      await this.toast('Failed to host simulation.');
      throw error;
    }
  }

  /**
   * Ends in one of three ways: a message when the code loads nothing, the table itself for someone
   * who already takes part, or the join page for a newcomer.
   */
  async showJoinDialog(): Promise<void> {
    const code = await this.navigation.askForCode();
    if (!code) return;
    // A rejected load and an empty result are treated alike from here on.
    const simulation = await firstValueFrom(this.simulations.loadSimulationByCode(code)).catch(
      () => undefined,
    );
    if (!simulation) {
      return this.toast(
        'Could not load simulation. Please verify invite code and network connection.',
      );
    }
    const isSeated = simulation.participants.some(({ id }) => id === this.auth.getUserId());
    if (isSeated) return this.navigation.openSimulation(simulation);
    // Stored before the join page opens, as that page is handed only the code and not the
    // simulation.
    this.simulations.saveSimulationLocal(simulation);
    await this.navigation.openJoinPage(code);
  }

  /**
   * The filter follows the spread, so callers cannot replace it. The comparison is strict: 40 main
   * cards are too few, 41 are enough. A dismissed picker gives undefined.
   */
  private async chooseDeck(options: DeckPickerOptions): Promise<Deck | undefined> {
    const filterResults = ({ main }: Deck) => countZone(main) > TOO_FEW_CARDS;
    return (await this.picker.chooseDeck({ ...options, filterResults }))?.selected;
  }

  private async offerNewDeck(): Promise<void> {
    // `ignoreCancel` is the second argument of `then`, not a `catch` after it, so it sees only a
    // rejected prompt. A navigation that fails still rejects.
    await this.prompts
      .verifyProceed({
        header: "You don't have any decks.",
        message: 'Would you like to create one?',
      })
      .then(() => this.outlets.navigate(['decks', 'decklist-add']), ignoreCancel);
  }

  private refuse(message: string): Promise<void> {
    return this.prompts.notifyMessageAlert({ header: '', message });
  }

  private async toast(message: string): Promise<void> {
    await this.prompts.notifyMessage({ message });
  }
}
