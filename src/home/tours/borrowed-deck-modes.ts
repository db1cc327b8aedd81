import { DOCUMENT, inject } from '@angular/core';
import { fromEvent, merge, type Subscription } from 'rxjs';
import { DecksService } from '#decks/core';
import { TourTimers } from './tour-timers';

/**
 * Shows off the display and group-by modes, which are the user's own settings, and puts them back.
 * Needs an injection context.
 */
export class BorrowedDeckModes {
  private readonly decks = inject(DecksService);
  private readonly window = inject(DOCUMENT).defaultView ?? window;
  private readonly own = this.decks.query.getValue().ui;
  private readonly timers = new TourTimers();
  private leaving?: Subscription;

  showDisplayModes(): void {
    this.restoreOnLeaving();
    void this.timers.after(1000, () => this.decks.updateDisplayMode('visual'));
    void this.timers.after(4000, () => this.decks.updateDisplayMode('list'));
  }

  showGroupByTags(): void {
    this.restoreOnLeaving();
    void this.timers.after(1000, () => this.decks.updateGroupByMode('tags'));
  }

  restore(): void {
    this.timers.cancel();
    this.leaving?.unsubscribe();
    this.decks.updateDisplayMode(this.own.displayMode);
    this.decks.updateGroupByMode(this.own.groupByMode);
  }

  /** A closed tab never finishes its tour. Captured, to come before the stores are written. */
  private restoreOnLeaving(): void {
    this.leaving?.unsubscribe();
    const events = ['visibilitychange', 'pagehide'].map((name) =>
      fromEvent(this.window, name, { capture: true }),
    );
    this.leaving = merge(...events).subscribe(() => this.restore());
  }
}
