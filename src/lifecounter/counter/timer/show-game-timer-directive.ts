/*
 * An effect drives the round timer component it sits on: with a running end it starts the display,
 * otherwise it resets it to the time left at a pause or the full duration.
 */
import { Directive, effect, inject, untracked } from '@angular/core';
import { TournamentRoundTimerComponent } from '#tournaments/components/timer';
import { GameTimer, runningUntil } from './game-timer';

/** Makes a round timer follow the stored timer of the game. */
@Directive({ selector: 'qv-tournament-round-timer[showGameTimer]' })
export class ShowGameTimerDirective {
  constructor() {
    const [display, { stored }] = [inject(TournamentRoundTimerComponent), inject(GameTimer)];
    effect(() => {
      const timer = stored();
      const end = runningUntil(timer);
      // Signals that the display reads in here must not rerun the effect.
      untracked(() => {
        if (end) display.start(end);
        else display.reset(new Date(Date.now() + (timer.paused ?? timer.duration)));
      });
    });
  }
}
