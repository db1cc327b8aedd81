/*
 * Carries out what the list of tournaments offers: syncing, resuming, deleting with undo, copying
 * an invite code and joining by code. `showMenu` decides which entries apply and leads to
 * `delete`, `resume` or the copying. `joinByCode` finds the tournament, checks for room, has a
 * deck chosen if the user isn't in it yet, and ends in `resume`. Deleting takes effect locally at
 * once, while the `sync` after it waits until the undo toast has gone.
 */
import { inject, Injector, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { copyOutline, playOutline, trash } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { AccessService, AuthService } from '#core';
import { countZone, DecksService } from '#decks/core';
import { DeckPickerService } from '#decks/picker';
import {
  getParticipantById,
  getTournamentName,
  type Tournament,
  TournamentAnalyzer,
  TournamentsService,
} from '#tournaments/core';
import { ActionMenuService, ignoreCancel, PromptsService, UndoToastService } from '#ui';
import { Timer } from '#util';
import { InviteCodes } from '../invite-codes';

/**
 * Counted from the moment the toast is dismissed, not from the deletion.
 */
const SYNC_AFTER_TOAST_MS = 2000;
const MIN_DECK_SIZE = 40;

/** What the overview does with a tournament. It outlives the page, as an undo toast does. */
@Service()
export class TournamentActions {
  /**
   * Fetches the deck services only when somebody joins, instead of building them along with this
   * one.
   */
  private readonly injector = inject(Injector);
  private readonly access = inject(AccessService);
  private readonly analyzer = inject(TournamentAnalyzer);
  private readonly auth = inject(AuthService);
  private readonly codes = inject(InviteCodes);
  private readonly menus = inject(ActionMenuService);
  private readonly navigation = inject(NavController);
  private readonly prompts = inject(PromptsService);
  private readonly tournaments = inject(TournamentsService);
  private readonly undoToast = inject(UndoToastService);

  constructor() {
    addIcons({ copyOutline, playOutline, trash });
  }

  /** What fails to be sent stays marked for the next sync. */
  async sync(): Promise<void> {
    // Both waits come before the question, so that it isn't answered while the sign-in is still
    // being worked out. Signed out, nothing is sent.
    await this.auth.ready();
    await this.auth.settled();
    if (this.auth.isAuthenticated()) await this.tournaments.sync().catch(console.warn);
  }

  /**
   * Setting the detail outlet to null closes whatever is open beside the list.
   */
  async resume({ id }: Tournament): Promise<void> {
    await this.navigation.navigateForward([
      '/',
      { outlets: { primary: ['tourneys', id], detail: null } },
    ]);
  }

  async showMenu(tourney: Tournament): Promise<void> {
    // `TournamentAnalyzer` answers false to both questions, so "Delete" is offered and "Copy
    // invite code" is not. For a hosted tournament, each of the two would need the user to be its
    // host.
    const isHosted = this.analyzer.isHosted(tourney);
    const isHost = this.analyzer.isHost(tourney, this.auth.getUserId());
    const mayInvite = this.access.can(this.access.actions.events.TOURNEYS.INVITE);
    // Players "Ann" and "" give "Ann vs. Unknown". Without players the text is empty, and the menu
    // says so instead.
    const names = tourney.participants.map(({ name }) => name || 'Unknown').join(' vs. ');
    await this.menus.show({
      header: getTournamentName(tourney),
      subHeader: names.trim() || 'No active participants',
      entries: [
        {
          text: 'Delete',
          icon: 'trash',
          when: !isHosted || isHost,
          handler: () => this.delete(tourney.id),
        },
        {
          text: 'Copy invite code',
          icon: 'copy-outline',
          when: isHosted && isHost && mayInvite,
          handler: () => this.codes.copy(tourney.code),
        },
        { text: 'Resume', icon: 'play-outline', handler: () => this.resume(tourney) },
      ],
    });
  }

  async joinByCode(): Promise<void> {
    const code = await this.prompts
      .promptValue({
        header: 'Enter invite code',
        message: 'This should be the four-digit code from your invitation.',
        allowBlank: true,
      })
      .catch(ignoreCancel);
    // Undefined means that the prompt was cancelled, which ends quietly. A blank entry is let
    // through, and gets a message below.
    if (code === undefined) return;
    // A blank code trims to an empty string and skips the request, so it ends in the same message
    // as a code that finds nothing.
    const tourney = code.trim() && (await this.findByCode(code.trim()));
    if (!tourney) return this.say('Invalid code.');
    const isMember = !!getParticipantById(tourney, this.auth.getUserId());
    // Members get in again even when the tournament is full. For others, a limit of 8 turns them
    // away at 8 participants and lets them go on at 7.
    if (!isMember && tourney.participants.length >= tourney.max_participants) {
      return this.say('Tournament is full.');
    }
    if (isMember || (await this.joinWithDeck(tourney))) await this.resume(tourney);
  }

  private async findByCode(code: string): Promise<Tournament | undefined> {
    try {
      return await this.tournaments.getTournamentByCode(code);
    } catch (error) {
      await this.say('Failed to find tournament.');
      // Thrown again so that `joinByCode` stops here. Returning undefined would add "Invalid
      // code." to a failed request.
      throw error;
    }
  }

  private async joinWithDeck(tourney: Tournament): Promise<boolean> {
    const choice = await this.injector.get(DeckPickerService).chooseDeck({
      showFormatSelect: true,
      showFormatSelectInitialValue: tourney.participants[0]?.deck?.format || DeckPickerService.ALL,
      // Only the main zone counts: 40 cards there are enough, 39 are not.
      filterResults: ({ main }) => countZone(main) >= MIN_DECK_SIZE,
    });
    const selected = choice?.selected;
    // Closing the picker without a choice is no error: there is no message, and the tournament
    // isn't opened.
    if (!selected) return false;
    const deck = await firstValueFrom(this.injector.get(DecksService).populateDeck$(selected));
    try {
      await this.tournaments.join(tourney, deck);
      return true;
    } catch (error) {
      await this.say('Failed to join tournament.');
      throw error;
    }
  }

  private async delete(id: string): Promise<void> {
    // A sync may have brought a newer copy while the menu was open.
    const tourney = this.tournaments.query.getEntity(id);
    if (!tourney) return;
    // Remembered because the toast can outlast a sign-out or a change of account. An undo in
    // another session does nothing, so the tournament can't come back into the wrong one.
    const session = this.auth.getSession();
    this.tournaments.deleteTournament(tourney);
    await this.undoToast.displayUndo(
      `Removed ${getTournamentName(tourney)}`,
      () => session === this.auth.getSession() && this.tournaments.unDeleteTournament(tourney),
      { onDidDismiss: () => Timer.fn(() => this.sync(), SYNC_AFTER_TOAST_MS) },
    );
  }

  private async say(message: string): Promise<void> {
    await this.prompts.notifyMessage({ message });
  }
}
