import { getOwn } from '#util';
import type { Database } from '../database';
import { Column, type Entry } from './column';
import { fold } from './fold';

const EMPTY = new Column([[]], new Uint32Array(0));

/** The columns of the catalogue, each read from the database when it is first needed. */
export class CardIndex {
  private readonly paths: string[];
  private readonly columns = new Map<string, Column>();
  private readonly lookups = new Map<string, Map<string, number[]>>();
  private former?: Map<string, number>;

  /**
   * @param rows all rows, in the catalogue's own order. Those of former cards follow them.
   * @param successors the oracle ids of former cards, each with the present one
   */
  constructor(
    private readonly database: Database,
    readonly rows: readonly number[],
    private readonly successors: Record<string, string> = {},
  ) {
    this.paths = database
      .all<{ path: string }>('SELECT path FROM card_columns')
      .map(({ path }) => path);
  }

  /** An empty column for a field that no card has. */
  column(path: string): Column {
    const known = this.columns.get(path);
    if (known) return known;
    const stored = this.database.get<{ entries: string; codes: Uint8Array }>(
      'SELECT entries, codes FROM card_columns WHERE path = ?',
      path,
    );
    if (!stored) return EMPTY;
    const codes = new Uint32Array(stored.codes.slice().buffer);
    const column = new Column(JSON.parse(stored.entries) as Entry[], codes);
    this.columns.set(path, column);
    return column;
  }

  /** The column of a field, or, for a record such as `prices`, those of all fields in it. */
  columnsUnder(path: string): Column[] {
    const below = this.paths.filter((known) => known.startsWith(`${path}.`));
    return (below.length ? below : [path]).map((known) => this.column(known));
  }

  /** The first value that a row has in a field, or the empty text. */
  valueAt(path: string, row: number): string {
    return this.column(path).entryAt(row)[0] ?? '';
  }

  /** The oracle id that a card has now. */
  currentOracleId(id: string): string {
    return getOwn(this.successors, id) ?? id;
  }

  /**
   * The row numbers of these printing ids, in no particular order, also of former cards. Unknown ids
   * are left out.
   */
  rowsOfIds(ids: string[]): number[] {
    return this.database
      .all<{ row: number }>(
        'SELECT row FROM cards WHERE id IN (SELECT value FROM json_each(?))',
        JSON.stringify(ids),
      )
      .map(({ row }) => row);
  }

  /** The rows of those ids that are of former cards. */
  formerRowsOf(ids: readonly string[]): number[] {
    const former = this.formerRows();
    return ids.flatMap((id) => former.get(id) ?? []);
  }

  /** The rows of the former cards that stand in a set now. */
  formerRowsIn(setCode: string): number[] {
    const code = fold(setCode);
    return [...this.formerRows().values()].filter(
      (row) => fold(this.valueAt('set_code', row)) === code,
    );
  }

  private formerRows(): Map<string, number> {
    return (this.former ??= new Map(
      this.database
        .all<{ id: string; row: number }>(
          'SELECT id, row FROM cards WHERE row >= ?',
          this.rows.length,
        )
        .map(({ id, row }) => [fold(id), row]),
    ));
  }

  /** The rows with this value in a field that has one per card, in the catalogue's order. */
  rowsWith(
    path: 'oracle_id' | 'name' | 'set_code' | 'collector_number',
    value: string,
  ): readonly number[] {
    let lookup = this.lookups.get(path);
    if (!lookup) {
      lookup = Map.groupBy(this.rows, (row) => fold(this.valueAt(path, row)));
      this.lookups.set(path, lookup);
    }
    const key = path === 'oracle_id' ? this.currentOracleId(value) : value;
    return lookup.get(fold(key)) ?? [];
  }
}
