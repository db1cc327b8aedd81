/*
 * Lets the participants of a tournament be renamed and removed, one by one or all at once. Every
 * change starts from a local copy, which is replaced and then emitted as a whole tournament. Thus
 * several edits in a row build on each other even if the page has not yet passed the result back.
 * A new input value replaces the copy, along with any edits that the page did not take over.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addOutline, closeOutline, createOutline } from 'ionicons/icons';
import {
  createTournament,
  getParticipantById,
  removeAllPlayers,
  removePlayer,
  type Tournament,
  type TournamentPlayer,
  updatePlayer,
} from '#tournaments/core';
import { ignoreCancel, PromptsService } from '#ui';

/** The participants, to be renamed and removed. It emits each result, and saves nothing. */
@Component({
  selector: 'qv-tournament-player-list',
  imports: [IonButton, IonIcon],
  templateUrl: './tournament-player-list-component.html',
  styleUrl: './tournament-player-list-component.css',
})
export class TournamentPlayerListComponent {
  /**
   * The default is an empty-handed start: without an input the list still has a tournament to work
   * on.
   */
  readonly tourney = input(createTournament());
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly showAddPlayers = input(true, { transform: booleanAttribute });
  readonly showEditPlayers = input(true, { transform: booleanAttribute });
  readonly showRemovePlayers = input(true, { transform: booleanAttribute });

  readonly tourneyUpdated = output<Tournament>();
  readonly addPlayerClicked = output();

  private readonly prompts = inject(PromptsService);
  protected readonly latest = linkedSignal(this.tourney);
  protected readonly canEdit = computed(() => !this.disabled() && this.showEditPlayers());

  constructor() {
    addIcons({ addOutline, closeOutline, createOutline });
  }

  async editPlayer({ id, name: value }: TournamentPlayer): Promise<void> {
    const name = await this.prompts
      .promptValue({
        header: 'Edit player',
        message: undefined,
        translucent: true,
        input: { placeholder: 'Enter name', value },
        actionLabel: 'Done',
        allowBlank: true,
      })
      .catch(ignoreCancel);
    // The prompt may stay open for long, so the player is fetched anew by id. One removed
    // meanwhile is not brought back, and other changes to the player survive the renaming.
    const player = getParticipantById(this.latest(), id);
    // Compares with undefined and not for truth, because a blank name is allowed and must be
    // applied.
    if (player && name !== undefined)
      this.emitUpdate(updatePlayer(this.latest(), { ...player, name }));
  }

  removePlayer(id: string, event?: Event): void {
    // Keeps the tap from also reaching the row or other elements around the button.
    event?.stopPropagation();
    this.emitUpdate(removePlayer(this.latest(), id));
  }

  removeAll(): void {
    this.emitUpdate(removeAllPlayers(this.latest()));
  }

  private emitUpdate(tourney: Tournament): void {
    // The copy is set before the event goes out, so a listener that triggers another edit at once
    // continues from this result.
    this.latest.set(tourney);
    this.tourneyUpdated.emit(tourney);
  }
}

export const TournamentPlayerListModule = [TournamentPlayerListComponent] as const;
