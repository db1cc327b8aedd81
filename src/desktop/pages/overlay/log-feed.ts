import { Threads } from '#util';
import type { ArenaLogEvent } from '#desktop/core';

/** A long replay gives the page a turn after this many milliseconds. */
const SLICE = 12;

/** Holds the log's events while paused, and hands them on one by one, in order. */
export class LogFeed {
  private events: ArenaLogEvent[] = [];
  private next = 0;
  /** How many more events may be handled although paused. */
  private steps = 0;
  private processingEvents = false;
  paused = false;

  constructor(private readonly handle: (event: ArenaLogEvent) => void) {}

  add(event: ArenaLogEvent): void {
    this.events.push(event);
    void this.process();
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
    void this.process();
  }

  /** Handles some of the events that are held now. */
  step(quantity: number): void {
    this.steps = Math.min(this.steps + quantity, this.events.length - this.next);
    void this.process();
  }

  drop(): void {
    this.events = [];
    this.next = this.steps = 0;
  }

  private async process(): Promise<void> {
    if (this.processingEvents) return;
    this.processingEvents = true;
    let sliceEnd = performance.now() + SLICE;
    while (this.next < this.events.length && (!this.paused || this.steps > 0)) {
      this.steps = Math.max(0, this.steps - 1);
      try {
        this.handle(this.events[this.next++] as ArenaLogEvent);
      } catch (error) {
        console.error('Error processing MTGA event', String(error));
      }
      if (performance.now() < sliceEnd) continue;
      await Threads.yield();
      sliceEnd = performance.now() + SLICE;
    }
    if (this.next >= this.events.length) this.drop();
    this.processingEvents = false;
  }
}
