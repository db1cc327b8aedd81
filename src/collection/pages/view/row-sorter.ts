import type { CardLike, CardPriceSortOptions } from '#cards/core';
import { sortRows } from './sort-rows';

/** With more new rows than this, sorting all is quicker than finding a place for each. */
const MAX_INSERTIONS = 100;

/**
 * Sorts one list after another as `sortRows` does. An edit replaces few rows and a name search only
 * leaves some out, so the known rows keep their order and just the new ones are compared.
 */
export class RowSorter<Row extends CardLike> {
  private known: readonly Row[] = [];

  constructor(
    private readonly mode: string,
    private readonly getPriceFn: CardPriceSortOptions['getPriceFn'],
  ) {}

  sort(rows: readonly Row[]): Row[] {
    const added = new Set(rows);
    const kept = this.known.filter((row) => added.delete(row));
    if (!added.size) return kept;
    const sorted =
      added.size > MAX_INSERTIONS ? this.sortAll(rows) : this.insert(kept, [...added], rows);
    this.known = sorted;
    return sorted;
  }

  private insert(sorted: Row[], added: readonly Row[], rows: readonly Row[]): Row[] {
    for (const row of this.sortAll(added)) {
      let [low, high] = [0, sorted.length];
      while (low < high) {
        const middle = (low + high) >> 1;
        if (this.goesBefore(sorted[middle] as Row, row, rows)) low = middle + 1;
        else high = middle;
      }
      sorted.splice(low, 0, row);
    }
    return sorted;
  }

  /** Rows that tie keep their order in `rows`, or two entries of a printing would swap at an edit. */
  private goesBefore(a: Row, b: Row, rows: readonly Row[]): boolean {
    if (this.sortAll([b, a])[0] === a) return true;
    return this.sortAll([a, b])[0] === a && rows.indexOf(a) < rows.indexOf(b);
  }

  private sortAll(rows: readonly Row[]): Row[] {
    return sortRows(rows, this.mode, this.getPriceFn);
  }
}
