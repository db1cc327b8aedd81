import type { TrackByFunction } from '@angular/core';

/**
 * Gives every position of a list a key of its own. Items whose keys are equal (or missing) are told
 * apart by their occurrence. The list is read only as far as somebody has asked, and only once.
 */
export class ItemKeys<T> {
  private readonly keys: unknown[] = [];
  private readonly occurrences = new Map<unknown, number>();
  /** The keys of second and later occurrences. They outlast a list, so that its views can. */
  private readonly repeats: Map<unknown, object[]>;

  constructor(
    private readonly items: readonly T[],
    private readonly trackBy: TrackByFunction<T>,
    previous?: ItemKeys<T>,
  ) {
    this.repeats = previous?.repeats ?? new Map();
  }

  at(index: number): unknown {
    const last = Math.min(index, this.items.length - 1);
    for (let next = this.keys.length; next <= last; next++) {
      this.keys.push(this.distinct(this.trackBy(next, this.items[next] as T)));
    }
    return this.keys[index];
  }

  /** The keys from one position up to, but without, another. */
  between(start: number, end: number): Set<unknown> {
    this.at(end - 1);
    return new Set(this.keys.slice(start, end));
  }

  private distinct(key: unknown): unknown {
    const earlier = this.occurrences.get(key) ?? 0;
    this.occurrences.set(key, earlier + 1);
    if (!earlier) return key;

    const repeats = this.repeats.get(key) ?? [];
    this.repeats.set(key, repeats);
    return (repeats[earlier - 1] ??= {});
  }
}
