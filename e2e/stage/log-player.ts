import type { ArenaLogEvent } from '#desktop/core/pure';

/** Plays a log as a reader of Arena's log file would: first what is old at once, then event by event. */
export class LogPlayer {
  private events: ArenaLogEvent[] = [];
  private timer?: ReturnType<typeof setTimeout>;
  /** How many events have been written to the log file. */
  position = 0;
  /** Events a second; 0 waits for `advance`. */
  private speed = 0;

  constructor(private readonly send: (event: ArenaLogEvent) => void) {}

  /** Takes another log, of which `position` events are old. */
  load(events: ArenaLogEvent[], position: number): void {
    this.events = events;
    this.position = position;
    this.reread();
  }

  /** Reads the log from its start, up to where it has been written. */
  reread(): void {
    this.send({ type: 'log-read-started' });
    for (const event of this.events.slice(0, this.position)) this.send(event);
    this.send({ type: 'log-read-complete' });
  }

  setSpeed(speed: number): void {
    this.speed = speed;
    clearTimeout(this.timer);
    if (!speed) return;
    this.timer = setTimeout(() => {
      this.advance();
      this.setSpeed(this.speed);
    }, 1000 / speed);
  }

  /** Writes the next events, and says how many the log has left. */
  advance(count = 1): number {
    for (const event of this.events.slice(this.position, this.position + count)) {
      this.position++;
      this.send(event);
    }
    return this.events.length - this.position;
  }
}
