import { computed, linkedSignal, signal, type WritableSignal } from '@angular/core';
import { ScopedTimer } from '#ui';

export interface QuantityGathererOptions {
  /**
   * The quantity last set by the parent, which sooner or later answers every change with a new one.
   */
  quantity: () => number;
  min: () => number;
  /** Negative means no limit; 0 allows no adding. */
  max: () => number;
  /** The pause in ms after which gathered steps are sent as one change; 0 sends each at once. */
  wait: () => number;
  /** Whether a step that is sent at once is also shown at once, before the parent has answered. */
  eager?: () => boolean;
  send: (change: number) => void;
}

interface Gathering {
  from: number;
  to: number;
  /** The parent's quantity when it began. */
  given: number;
}

/**
 * Turns presses of plus and minus into changes of a quantity, each of which is sent exactly once.
 * Create it in an injection context, and call `flush` in `ngOnDestroy`: any later, and nobody listens.
 */
export class QuantityGatherer {
  private readonly timer = new ScopedTimer();
  private readonly base: WritableSignal<number> = linkedSignal(() => this.options.quantity());
  private readonly gathering = signal<Gathering | null>(null);

  /** A quantity that the parent gives during a gathering shows only when that has been sent. */
  readonly shown = computed(() => this.gathering()?.to ?? this.base());
  readonly isAtMinimum = computed(() => this.shown() <= this.options.min());
  readonly isAtMaximum = computed(() => {
    const max = this.options.max();
    return max === 0 || (max > 0 && this.shown() >= max);
  });

  constructor(private readonly options: QuantityGathererOptions) {}

  step(delta: number): void {
    if (!delta || (delta < 0 ? this.isAtMinimum() : this.isAtMaximum())) return;
    const { quantity, min, max, wait, eager, send } = this.options;
    const from = this.shown();
    const limit = max() > 0 ? max() : Infinity;
    const to = delta < 0 ? Math.max(from + delta, min()) : Math.min(from + delta, limit);

    // The last copy goes at once, since its entry goes with it.
    if (wait() > 0 && to > 0) {
      this.gathering.update((begun) => ({ from, given: quantity(), ...begun, to }));
      this.timer.start(wait(), () => this.flush());
    } else {
      this.flush();
      if (eager?.()) this.base.set(to);
      send(to - from);
    }
  }

  /** Sends what has been gathered now. */
  flush(): void {
    const gathering = this.gathering();
    if (!gathering) return;
    const { from, to, given } = gathering;
    this.discard();
    if (this.options.quantity() === given) this.base.set(to);
    if (to !== from) this.options.send(to - from);
  }

  /** Goes back to the parent's quantity without sending anything. */
  discard(): void {
    this.timer.cancel();
    this.gathering.set(null);
    this.base.set(this.options.quantity());
  }
}
