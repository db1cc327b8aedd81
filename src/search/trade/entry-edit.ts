import { signal, type WritableSignal } from '@angular/core';
import type { Trade, TradeEntry, TradeParticipant } from './trade';
import type { TradeService } from './trade-service';

const TYPING_PAUSE_MS = 500;

/** The price edits of one entry while its dialog is open. Each goes to the entry as stored then. */
export class EntryEdit {
  readonly percent: WritableSignal<number>;

  private typed?: { price: number; timer: ReturnType<typeof setTimeout> };
  private writing: Promise<void> = Promise.resolve();

  constructor(
    private readonly trades: TradeService,
    private readonly trade: Trade,
    private readonly side: TradeParticipant,
    /** The entry as it was when the dialog opened. */
    readonly opened: TradeEntry,
  ) {
    this.percent = signal(opened.details?.percentAdjust ?? 0);
  }

  current(): TradeEntry | undefined {
    return this.trades.findEntry(this.side, this.opened.refId);
  }

  adjustPercent(points: number): void {
    this.trades.updateTradeEntryPercentAdjust(this.trade, this.side, this.current(), points);
    this.percent.set(this.current()?.details?.percentAdjust ?? 0);
  }

  typePrice(price: number): void {
    clearTimeout(this.typed?.timer);
    this.typed = { price, timer: setTimeout(() => void this.flush(), TYPING_PAUSE_MS) };
  }

  /** Stores a price that is still waiting, and resolves once all edits are stored. */
  flush(): Promise<void> {
    const { typed, trade, side } = this;
    if (!typed) return this.writing;
    clearTimeout(typed.timer);
    this.typed = undefined;
    return (this.writing = this.writing.then(() =>
      this.trades.updateTradeEntryCustomPrice(trade, side, this.current(), typed.price),
    ));
  }
}
