/*
 * Lets the user choose a deck and seats it at the table, either in a new seat or in place of the
 * acting player's deck, and removes seats again. Adding and swapping share `addDeckToSimulation`,
 * which asks for the source, opens the picker and loads the chosen deck. It writes to the
 * simulation only after that, so a cancelled choice or a failed load leaves the table as it was.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, firstValueFrom, switchMap } from 'rxjs';
import { AuthService } from '#core';
import { countZone, type Deck, DecksService } from '#decks/core';
import { DeckPickerService } from '#decks/picker';
import { MetagameService } from '#metagame/core';
import {
  type ReducedDeck,
  restartTurns,
  SimulationAnalyzer,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
} from '#simulator/core';
import { HintsService, ignoreCancel, PromptsService } from '#ui';
import { Uuids } from '#util';
import { TableSheets } from '../../actions/table-sheets';
import { TableStatus } from '../table-status';

/**
 * Counted in the main deck alone: 40 cards pass the filter, 39 don't.
 */
const MIN_MAIN_CARDS = 40;
const MORE_DECKS_HINT = 'simulator_add_more_decks_2';

/** Adds decks to the table, swaps them and removes them. */
@Injectable()
export class TableDecks {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly provider = inject(SimulationService);
  private readonly analyzer = inject(SimulationAnalyzer);
  private readonly status = inject(TableStatus);
  private readonly sheets = inject(TableSheets);
  private readonly decks = inject(DecksService);
  private readonly deckPicker = inject(DeckPickerService);
  private readonly metagame = inject(MetagameService);
  private readonly auth = inject(AuthService);
  private readonly prompts = inject(PromptsService);
  private readonly hints = inject(HintsService);

  async promptAddDeckToSimulation(): Promise<void> {
    this.sheets.track('simulation-add-deck');
    // The hint is about adding more, so it needs both a deck that was just added and room for
    // another. The first check has to come first, as the new deck may have filled the table.
    if (!(await this.addDeckToSimulation()) || !this.status.canAddDeck()) return;
    const message = 'Add more decks via the "Menu" button, or App menu.';
    await this.hints.show(MORE_DECKS_HINT, () => this.prompts.notifyMessage({ message }), 100);
  }

  async promptChangeSimulationDeck(): Promise<void> {
    this.sheets.track('simulation-change-deck');
    await this.addDeckToSimulation({ replaceCurrent: true });
  }

  async promptRemoveSimulationDeck(): Promise<void> {
    this.sheets.track('simulation-remove-deck');
    await this.sheets.answerOf(
      this.prompts.verifyProceed({
        header: 'Remove this deck?',
        subHeader: 'All current placement for cards will be erased.',
      }),
    );
    // Read after the question is answered, so it names whoever is acting at that moment.
    const id = this.participants.getActingParticipantId();
    if (id) this.removeDeck(id);
  }

  removeDeck(participantId: string): void {
    const simulation = this.status.simulation();
    // Returns without a message if there is no simulation or the analyzer forbids the removal.
    if (!simulation || !this.analyzer.canRemoveLocalParticipant(simulation, participantId)) return;
    const [first] = simulation.participants;
    if (first) this.participants.viewParticipant(first.id);
    this.provider.removeSimulationParticipant(simulation.id, participantId);
    this.participants.returnCopies();
  }

  /** Says whether a deck came onto the table. */
  async addDeckToSimulation({ replaceCurrent = false } = {}): Promise<boolean> {
    const simulation = this.status.simulation();
    if (!simulation) return false;
    // A swap leaves the number of seats as it is, so a full table doesn't stop it.
    if (!replaceCurrent && this.analyzer.isFull(simulation)) {
      await this.prompts.notifyMessage({ message: 'Simulation is full.' });
      return false;
    }
    const deck = await this.sheets.answerOf(this.chooseDeck()).catch(ignoreCancel);
    if (!deck) return false;

    // Read after the picker has closed, since the acting player may have changed while it was
    // open.
    const actingId = this.participants.getActingParticipantId();
    if (replaceCurrent && actingId) {
      // Restarts the acting player's game with the new deck before the seat is updated. The
      // participant is read after that, so `restartTurns` gets the one that belongs to the
      // restarted game.
      this.simulator.init(deck);
      this.simulator.start();
      const acting = this.participants.getActingParticipant();
      // Stays undefined when only one user plays.
      const turn = acting && this.participants.isMultiUser() ? restartTurns(acting) : undefined;
      this.provider.updateSimulationParticipant(simulation.id, { id: actingId, deck, turn });
    } else {
      const id = Uuids.generateUUID();
      const userId = this.auth.getUserId();
      // Without a signed-in user the new seat starts with no controllers.
      const controllers = userId ? [userId] : [];
      this.provider.addSimulationParticipant(simulation.id, { id, controllers, deck, state: null });
      // Comes after the seat was added, because its id means nothing to the simulation before.
      this.participants.viewParticipant(id);
    }
    return true;
  }

  private async chooseDeck(): Promise<ReducedDeck | undefined> {
    const usesMeta = await this.askForSource();
    // Falls back from the acting player's deck to that of the first seat and then to "standard".
    // An empty format counts as missing.
    const format =
      this.simulator.getDeck()?.format ||
      this.participants.getParticipants()[0]?.deck?.format ||
      'standard';
    // Starts with the preset format, so the decks for it load before the user picks another.
    const format$ = new BehaviorSubject(format);
    const chosen = await this.deckPicker.chooseDeck({
      showFormatSelect: true,
      showFormatSelectInitialValue: format,
      // Feeds `population$`. A second choice drops the load that is still running for the first,
      // and choosing the same format again loads nothing.
      onFormatSelected: (selected) => format$.next(selected),
      filterResults: ({ main }) => countZone(main) >= MIN_MAIN_CARDS,
      ...(usesMeta && {
        formats: this.metagame.loadAllowedFormats(),
        population$: format$.pipe(
          distinctUntilChanged(),
          switchMap((selected) =>
            this.metagame.loadFormatDecks({
              format: selected === DeckPickerService.ALL ? undefined : selected,
            }),
          ),
        ),
      }),
    });
    // With nothing selected the result is falsy and no deck is loaded.
    return chosen?.selected && this.reduce(chosen.selected);
  }

  /** True for the metagame's decks, false for the user's own. */
  private async askForSource(): Promise<boolean> {
    // Only the "Meta" handler sets this, so it must not be read before the prompt has been
    // awaited.
    let usesMeta = false;
    await this.prompts.promptChoice({
      header: 'Add deck to simulation',
      message: 'Test one of your own decks, or choose one of the best decks, by format?',
      buttons: [
        { text: 'Meta', handler: () => void (usesMeta = true) },
        { text: 'Use Mine', role: 'default' },
      ],
    });
    return usesMeta;
  }

  private async reduce(deck: Deck): Promise<ReducedDeck | undefined> {
    // Any failure here, in loading or in reducing, becomes a message and undefined, which
    // `addDeckToSimulation` treats like no choice.
    try {
      const populated = await firstValueFrom(this.decks.populateDeck$(deck));
      return this.analyzer.ensureChecksumExists(this.analyzer.getReducedDeck(populated));
    } catch {
      await this.prompts.notifyMessage({
        message: 'The deck could not be loaded.',
        color: 'danger',
      });
      return undefined;
    }
  }
}
