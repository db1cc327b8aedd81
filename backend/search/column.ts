import { fold } from './fold';

/** The values that one card has in one field: none, one, or one per face or list item. */
export type Entry = readonly string[];

export type RowTest = (row: number) => boolean;

/** Numbers by their size, also within texts, so that collector number 9 comes before 10a. */
const NATURAL = new Intl.Collator('en', { numeric: true });

/**
 * One field of all cards. Each distinct entry is held once and rows refer to it by a code, so a
 * condition is worked out once per distinct entry, and costs a table look-up per row. Code 0 is
 * the empty entry.
 */
export class Column {
  private readonly foldedEntries: (Entry | undefined)[];
  private sortRanks?: Uint32Array;

  constructor(
    readonly entries: readonly Entry[],
    private readonly codes: Uint32Array,
  ) {
    this.foldedEntries = Array.from({ length: entries.length });
  }

  codeAt(row: number): number {
    return this.codes[row] ?? 0;
  }

  entryAt(row: number): Entry {
    return this.entries[this.codeAt(row)] ?? [];
  }

  /** The test gets each entry folded, and only those entries that a row asks about. */
  where(test: (entry: Entry) => boolean): RowTest {
    const verdicts = new Int8Array(this.entries.length);
    return (row) => {
      const code = this.codeAt(row);
      return (verdicts[code] ||= test(this.foldedAt(code)) ? 1 : -1) > 0;
    };
  }

  /** An entry as `where` compares it. It is folded once. */
  foldedAt(code: number): Entry {
    return (this.foldedEntries[code] ??= (this.entries[code] ?? []).map(fold));
  }

  /** The place of a row's entry among all entries, counted from 1; 0 for the empty one. */
  rankAt(row: number): number {
    return (this.sortRanks ??= this.rankEntries())[this.codeAt(row)] ?? 0;
  }

  private rankEntries(): Uint32Array {
    const keys = this.entries
      .map((entry, code) => ({ code, text: entry.join(' '), number: Number(entry[0]) }))
      .slice(1);
    const numeric = keys.every(({ number }) => !Number.isNaN(number));
    keys.sort((a, b) => (numeric ? a.number - b.number : NATURAL.compare(a.text, b.text)));
    const ranks = new Uint32Array(this.entries.length);
    keys.forEach(({ code }, place) => (ranks[code] = place + 1));
    return ranks;
  }
}
