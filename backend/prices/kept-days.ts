import type { FullCard } from '../catalogue/full-card';
import type { Database } from '../database';
import { DAY, pointsOf, type PriceDays, thinOut, TREND_RANGES } from './price-history';

// The prices of every bulk file that was loaded, which outlive the catalogue. Each printing has a
// slot for good, and a day is one array of cents with these points per slot: 20 bytes a printing.
const POINTS = ['market', 'foil', 'eur', 'eur_foil', 'tix'];

function slotOf(database: Database, id: string): number | undefined {
  return database.get<{ slot: number }>('SELECT slot FROM price_slots WHERE id = ?', id)?.slot;
}

/** Collects the prices of one bulk file. */
export class PriceDayWriter {
  private readonly cents: number[] = [];
  private slots: number;

  constructor(private readonly database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS price_slots (id TEXT PRIMARY KEY, slot INTEGER NOT NULL) WITHOUT ROWID;
      CREATE TABLE IF NOT EXISTS price_days (day TEXT PRIMARY KEY, cents BLOB NOT NULL)`);
    this.slots =
      database.get<{ count: number }>('SELECT count(*) AS count FROM price_slots')?.count ?? 0;
  }

  add({ id, prices }: FullCard): void {
    let slot = slotOf(this.database, id);
    if (slot === undefined) {
      slot = this.slots++;
      this.database.run('INSERT INTO price_slots VALUES (?, ?)', id, slot);
    }
    const today = pointsOf(prices);
    for (const [at, point] of POINTS.entries()) {
      this.cents[slot * POINTS.length + at] = Math.round((today[point] ?? 0) * 100);
    }
  }

  /** Stores them under a day such as "2026-03-01", and drops the days more than a year before. */
  save(day: string): void {
    const cents = Uint32Array.from(this.cents);
    this.database.run('INSERT OR REPLACE INTO price_days VALUES (?, ?)', day, cents);
    // A file with a date in the future must not wipe out the past.
    this.database.run(`DELETE FROM price_days WHERE day < date(min(?, date()), '-1 year')`, day);
  }
}

/** The kept days up to the catalogue's own. Nothing if that is the only one: it gives no trend. */
export function keptDays(database: Database, lastDay: string): PriceDays | undefined {
  const end = Date.parse(lastDay);
  const all = database
    .all<{ day: string }>('SELECT day FROM price_days WHERE day <= ? ORDER BY day DESC', lastDay)
    .map(({ day }) => (end - Date.parse(day)) / DAY);
  // Only the days that a chart shows, since each stays in memory once it has been read.
  const daysAgo = Object.values(TREND_RANGES).flatMap(([step, from, to]) =>
    thinOut(all, step, from, to),
  );
  if (daysAgo.length < 2) return undefined;

  const read = new Map<number, Uint32Array>();
  const centsAt = (ago: number) => {
    if (!read.has(ago)) {
      const day = new Date(end - ago * DAY).toISOString().slice(0, 10);
      const row = database.get<{ cents: Uint8Array }>(
        'SELECT cents FROM price_days WHERE day = ?',
        day,
      );
      read.set(ago, new Uint32Array(new Uint8Array(row?.cents ?? []).buffer));
    }
    return read.get(ago);
  };
  return {
    end,
    daysAgo,
    pricesOf({ id, quivane_id, prices }) {
      // A former card has the prices of the printing that stands for it, and before that its own.
      const slots = [...new Set([String(quivane_id ?? id), id])].flatMap(
        (one) => slotOf(database, one) ?? [],
      );
      const latest = pointsOf(prices);
      return (point, ago) => {
        const at = POINTS.indexOf(point);
        if (at < 0) return undefined;
        const centsOn = (day: number) =>
          slots.map((slot) => centsAt(day)?.[slot * POINTS.length + at]).find(Boolean);
        // While the source lacks a printing or its price, the last price counts.
        const isBack = daysAgo.some((day) => day <= ago && centsOn(day));
        if (!isBack) return latest[point];
        const known = daysAgo.find((day) => day >= ago && centsOn(day));
        return known === undefined ? 0 : (centsOn(known) ?? 0) / 100;
      };
    },
  };
}
