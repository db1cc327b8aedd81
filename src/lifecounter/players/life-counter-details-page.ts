/*
 * Lets a user adjust one player's counters, designations and colour, or remove that player, from
 * inside a modal. The injected options say which player is meant and which seat to select, while
 * the figures come from the service's `game` signal, so the view follows the game as it changes.
 * Edits to the player's own record go through `change`, and the two designations go through
 * `toggle`; both hand a function to `updateGame`. The selected seat in `activeCmd` is shared
 * state: counting up and down both read it at the moment of the tap.
 */
import { Component, computed, inject, InjectionToken, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from 'ionicons';
import {
  addOutline,
  close,
  colorPalette,
  footstepsOutline,
  podium,
  removeOutline,
  skullOutline,
} from 'ionicons/icons';
import { ColorPickerService, isValidColor } from '#decks/components';
import { ClickOutsideDirective, hostElement, MonospacePipe, ScopedTimer } from '#ui';
import {
  changePlayer,
  getPlayerNumber,
  getUpdatedPlayer,
  updateInitiative,
  updateMonarch,
} from '../game/game-rules';
import { LifeCounterService } from '../game/life-counter-service';
import { PlayerColorsPipe } from '../game/pipes';
import { countOf, incrementCount, lowerCount, toggleBoolExtras } from '../game/player-rules';
import type { Counter, Designation, LifeCounterPlayer } from '../game/records';
import { MONARCH_ICON } from '../life-counter-assets';
import { PlayerRemoval } from './player-removal';

/** Keeps the end of the long press that opened the modal from clearing the selected seat. */
const READY_DELAY = 2000;

export interface PlayerDetailsOptions {
  /**
   * The record as it was when the modal opened. It tells which player is meant; current figures
   * have to be looked up in the game.
   */
  player: LifeCounterPlayer;
  /** The seat whose commander damage is selected at first; -1 for none. */
  activeCmd: number;
}

export const PLAYER_DETAILS_OPTIONS = new InjectionToken<PlayerDetailsOptions>('player details');

/** The modal with one player's less frequent counters. Every change is stored at once. */
@Component({
  selector: 'app-life-counter-details',
  imports: [ClickOutsideDirective, IonIcon, IonToggle, MonospacePipe, PlayerColorsPipe],
  templateUrl: './life-counter-details-page.html',
  styleUrls: ['../motion.css', './life-counter-details-page.css'],
})
export class LifeCounterDetailsPage {
  private readonly options = inject(PLAYER_DETAILS_OPTIONS);
  private readonly service = inject(LifeCounterService);
  private readonly removal = inject(PlayerRemoval);
  private readonly colors = inject(ColorPickerService);
  private readonly host = hostElement();
  private readonly game = this.service.game;

  protected readonly monarchIcon = MONARCH_ICON;
  protected readonly counters = [
    { name: 'storm', label: 'Storm' },
    { name: 'infect', label: 'Infect' },
    { name: 'energy', label: 'Energy' },
  ] as const;

  protected readonly players = computed(() => this.game()?.players ?? []);
  /**
   * Looks the player up anew whenever the game changes, because the record in the options goes
   * stale with the first edit. Without a game there is no player, and the methods that read this
   * must allow for that.
   */
  protected readonly player = computed(() => {
    const game = this.game();
    return game && getUpdatedPlayer(game, this.options.player);
  });
  /**
   * The initializer calls `firstSelection`, which reads `options` and `game`, so this field has to
   * stay below those two.
   */
  protected readonly activeCmd = signal(this.firstSelection());
  /**
   * Also true without a player or when the selected seat has no count, so that there is nothing to
   * lower.
   */
  protected readonly activeCmdAtMinimum = computed(() => {
    const player = this.player();
    return !player || !countOf(player, 'commanderDmg', this.activeCmd());
  });
  protected readonly ready = signal(false);

  constructor() {
    addIcons({
      addOutline,
      close,
      colorPalette,
      footstepsOutline,
      podium,
      removeOutline,
      skullOutline,
    });
    new ScopedTimer().start(READY_DELAY, () => this.ready.set(true));
    this.service.track('details-show');
  }

  /** Selects a seat, and says whether it was not selected before. */
  protected setCmd(seat: number): boolean {
    const isNew = seat !== this.activeCmd();
    this.activeCmd.set(seat);
    return isNew;
  }

  protected tapSeat(seat: number): void {
    // The first tap on a seat just selects it, and a further tap counts. With seat 1 selected, a
    // tap on seat 2 moves the selection and leaves the damage alone; the next tap on seat 2 raises
    // it.
    if (!this.setCmd(seat)) this.incrementCount('commanderDmg');
  }

  protected incrementCount(counter: Counter): void {
    // The selected seat is passed along whichever counter is meant, so callers name the counter
    // alone.
    this.change((player) => incrementCount(player, counter, this.activeCmd()));
  }

  protected decrementCount(counter: Counter): void {
    this.change((player) => lowerCount(player, counter, this.activeCmd()));
  }

  protected toggleBlessing(): void {
    this.change((player) => toggleBoolExtras(player, 'cityBless'));
  }

  protected toggleMonarch(): void {
    this.toggle('monarch', updateMonarch);
  }

  protected toggleInitiative(): void {
    this.toggle('initiative', updateInitiative);
  }

  protected async changeColor(): Promise<void> {
    this.service.track('change-player-color');
    const selected = this.player()?.color;
    // The colours kept out of the random choice include this player's own, since `players` holds
    // the whole table. A current colour that is not valid is passed as null.
    const color = await this.colors.chooseColor({
      excludeRandomColors: this.players().map((player) => player.color),
      selectedColor: isValidColor(selected) ? selected : null,
    });
    // Closing the chooser without a colour changes nothing. `change` reads the game now, after the
    // wait, so edits made while the chooser was open are not built over with an older game.
    if (color) this.change((player) => ({ ...player, color }));
  }

  protected async removePlayer(): Promise<void> {
    // The modal stays open when the answer is no.
    if (await this.removal.removePlayer(this.options.player)) this.dismiss();
  }

  protected dismiss(): void {
    // The component finds its modal through the DOM, as the nearest `ion-modal` around its host
    // element. Outside of one this does nothing.
    void this.host.closest('ion-modal')?.dismiss({ dismissed: true });
  }

  /** A player's own commander is seldom the one meant, so its seat gives way to another. */
  private firstSelection(): number {
    // A seat that is not the player's own is returned as it came, and so is any value when there
    // is no game. Otherwise the first other seat is taken: 1 for the first of several players, 0
    // for a later one, and -1, which means none, for a player alone.
    const game = this.game();
    const { player, activeCmd } = this.options;
    if (!game || activeCmd !== getPlayerNumber(game, player)) return activeCmd;
    return game.players.findIndex(({ id }) => id !== player.id);
  }

  /**
   * Works on the whole game and not on one player's record. A holder of the designation passes
   * null to give it up; anyone else passes themselves to take it.
   */
  private toggle(flag: Designation, designate: typeof updateMonarch): void {
    const player = this.player();
    if (!player) return;
    this.service.updateGame(this.game(), (game) =>
      designate(game, player.state[flag] ? null : player),
    );
  }

  /**
   * The common path for edits to this player. The callback returns the new record, and
   * `changePlayer` puts it into the game that `updateGame` supplies.
   */
  private change(change: (player: LifeCounterPlayer) => LifeCounterPlayer): void {
    this.service.updateGame(this.game(), (game) => changePlayer(game, this.options.player, change));
  }
}
