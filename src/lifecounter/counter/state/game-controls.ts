/*
 * Carries out the actions that touch the whole game: picking a first player, opening the settings
 * menu, restarting and quitting. A game that asks for a first player starts a short wait, after
 * which the request is cleared and a random seat is lit. Restart and quit share one path that
 * disarms the seats, ends the game and offers to bring it back. The game itself lives in
 * LifeCounterService; the state held here is just the timer of the pick.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { refreshOutline, shuffleOutline } from 'ionicons/icons';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { ScopedTimer, UndoToastService } from '#ui';
import { DomEvents, Numbers, Timer } from '#util';
import { flashPlayer, setPickFirstPlayer } from '../../game/game-rules';
import { LifeCounterService } from '../../game/life-counter-service';
import { LifeCounterSettingsService } from '../../settings/life-counter-settings-service';
import { ArmedAction } from './armed-action';
import { CounterOverlay, OVERLAY_FADE } from './counter-overlay';

const PICK_DELAY = 1000;

/** What concerns the game as a whole: the first player, the settings sheet, and its end. */
@Injectable()
export class GameControls {
  private readonly service = inject(LifeCounterService);
  private readonly settings = inject(LifeCounterSettingsService);
  private readonly overlay = inject(CounterOverlay);
  private readonly armed = inject(ArmedAction);
  private readonly undoToasts = inject(UndoToastService);
  private readonly pickTimer = new ScopedTimer();

  constructor() {
    addIcons({ refreshOutline, shuffleOutline });
    // Other changes to the game, such as a life tap, leave the mapped value as it is and don't
    // restart the wait. The comparison stands before the filter so that the false after a pick
    // gets through to it, and the true of a later game counts as new.
    this.service
      .loadGame$()
      .pipe(
        map((game) => !!game?.pickFirstPlayer && game.numPlayers > 1),
        distinctUntilChanged(),
        filter(Boolean),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.pickTimer.start(PICK_DELAY, () => this.pickFirstPlayer()));
  }

  /**
   * The automatic pick passes false, so that a menu opened during its delay stays open.
   */
  selectRandomPlayer({ dismissOverlay = true } = {}): void {
    if (dismissOverlay) this.overlay.close();
    this.service.updateGame(this.service.game(), (game) =>
      flashPlayer(game, Numbers.getRandomIntInclusive(0, game.players.length - 1)),
    );
  }

  showLifeCounterActions(event?: Event): Promise<void> {
    const game = this.service.game();
    return this.settings.showLifeCounterActions(game, {
      event,
      buttons: [
        {
          text: 'Restart game',
          icon: 'refresh-outline',
          role: 'destructive',
          event: 'restart-game',
          handler: () => this.restartGame(),
        },
      ],
      buttonsEnd: [
        {
          when: game && game.players.length > 1,
          text: 'Choose random player',
          icon: 'shuffle-outline',
          event: 'choose-random-player',
          handler: () => this.selectRandomPlayer(),
        },
      ],
      onDismiss: () => this.overlay.close(),
    });
  }

  /** Ends the game; the page then leaves for the start page. */
  async quitGame(event?: Event): Promise<void> {
    this.service.track('quit');
    DomEvents.stopPropagation(event);
    this.overlay.close();
    // The game goes when the overlay's fade is over, so the menu doesn't vanish along with it.
    await Timer.fn(() => this.endGame(() => this.service.reset()), OVERLAY_FADE);
  }

  private restartGame(): void {
    this.endGame(() => this.service.startGame());
  }

  /** A stray tap can end a game of hours, so there is a way back. */
  private endGame(end: () => unknown): void {
    // Taken before the change, because after a reset the service has no game left to give back.
    const game = this.service.game();
    const replace = (change: () => unknown) => {
      // The armed action names a player of the game before.
      this.armed.clearAction();
      change();
    };
    // Both the end and its undo go through replace, since an action can be armed again while the
    // toast shows.
    replace(end);
    if (!game) return;
    const undo = () => replace(() => this.service.saveGame(game));
    void this.undoToasts.displayUndo('Game ended', undo);
  }

  private pickFirstPlayer(): void {
    // The flag is cleared before the seat is lit, so the stored game no longer asks for a pick and
    // a reopened page doesn't repeat it.
    const game = this.service.updateGame(this.service.game(), (g) => setPickFirstPlayer(g, false));
    if (game && game.numPlayers > 1) this.selectRandomPlayer({ dismissOverlay: false });
  }
}
