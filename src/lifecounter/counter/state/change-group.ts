import { Injectable, signal } from '@angular/core';
import { ScopedTimer } from '#ui';
import { LifeCounterService } from '../../game/life-counter-service';
import type { LifeCounterPlayer } from '../../game/records';

export interface LifeChangeEntry {
  /** The player before the group's first change. */
  previous: LifeCounterPlayer;
  current: LifeCounterPlayer;
}

/** The running totals of a burst of life taps. It ends just before the history's snapshot. */
@Injectable()
export class ChangeGroup {
  private readonly fade = new ScopedTimer();
  private readonly end = new ScopedTimer();
  private readonly entries = signal<Readonly<Record<string, LifeChangeEntry>>>({});

  readonly isEnding = signal(false);

  /** The player's change of life in this group, or null without an entry. */
  totalOf({ id }: LifeCounterPlayer): number | null {
    const entry = this.entries()[id];
    return entry ? entry.current.state.life - entry.previous.state.life : null;
  }

  updateChanges(before: LifeCounterPlayer, current: LifeCounterPlayer): void {
    const previous = this.entries()[before.id]?.previous ?? before;
    this.entries.update((entries) => ({ ...entries, [before.id]: { previous, current } }));
    this.isEnding.set(false);
    this.fade.start(LifeCounterService.HISTORY_DELAY - 800, () => this.isEnding.set(true));
    this.end.start(LifeCounterService.HISTORY_DELAY - 5, () => this.entries.set({}));
  }
}
