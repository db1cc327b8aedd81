import { ArenaTrackerUtil } from './arena-tracker-util';
import type { ArenaLogEvent } from './records';

/**
 * The tracker's time, which never jumps between two scales. It is the log's time while an old log
 * is replayed. From the first live event on, it is that event's log time plus the monotonic time
 * since. Without a replayed log time it is the monotonic clock alone.
 */
export class TrackerClock {
  /** The latest time of the log, in milliseconds since the epoch. */
  currentLogTime?: number;
  /** The time at which the event being handled came. */
  currentTime = ArenaTrackerUtil.now();
  private standsAtLogTime = false;
  private offset = 0;

  setCurrentLogTime(isReplay: boolean, { timestamp }: ArenaLogEvent): void {
    const time = Date.parse(timestamp?.date ?? '');
    if (time < (this.currentLogTime ?? -Infinity)) {
      console.log('Not setting past logTime. Why does this occur?', time, this.currentLogTime);
    } else if (!Number.isNaN(time)) {
      this.currentLogTime = time;
    }
    const monotonic = ArenaTrackerUtil.now();
    if (this.currentLogTime !== undefined && (isReplay || this.standsAtLogTime)) {
      this.offset = this.currentLogTime - monotonic;
      this.currentTime = this.currentLogTime;
      this.standsAtLogTime = isReplay;
    } else {
      this.currentTime = monotonic + this.offset;
    }
  }

  /** The time at this moment, between two events. */
  now(): number {
    return this.standsAtLogTime ? this.currentTime : ArenaTrackerUtil.now() + this.offset;
  }
}
