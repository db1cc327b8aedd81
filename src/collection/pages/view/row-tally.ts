import { type CardStats, mergeCardStats } from '#cards/core';
import type { PopulatedBinderEntry } from '#collection/core';

type Rows = readonly PopulatedBinderEntry[];

/**
 * Sums up one list of rows after another. It splits them into up to 256 groups by the end of their
 * printing's id, and values again only the groups in which a row was replaced.
 */
export class RowTally {
  private known = new Map<string, { rows: Rows; stats: Promise<CardStats> }>();

  constructor(private readonly getStats: (rows: Rows) => Promise<CardStats>) {}

  async count(rows: Rows): Promise<CardStats> {
    const held = rows.filter(({ quantity }) => quantity > 0);
    if (!held.length) return this.getStats(held);
    const groups = [...Map.groupBy(held, ({ id }) => id.slice(-2))];
    this.known = new Map(groups.map(([key, group]) => [key, this.countGroup(key, group)]));
    return mergeCardStats(await Promise.all([...this.known.values()].map(({ stats }) => stats)));
  }

  private countGroup(key: string, rows: Rows) {
    const former = this.known.get(key);
    const isSame =
      former?.rows.length === rows.length && rows.every((row, at) => row === former.rows[at]);
    return isSame ? former : { rows, stats: this.getStats(rows) };
  }
}
