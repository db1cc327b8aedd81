import type { CardIndex } from './card-index';
import type { RowTest } from './column';
import { compileCondition, listedIds } from './compile-condition';
import { fieldKind } from './fields';
import type { Condition } from './parse-condition';
import { readConditions } from './read-conditions';
import { TimeLimit } from './time-limit';

export interface Search {
  /** Conditions as the application writes them, such as "~name=bolt". All of them must hold. */
  q?: readonly string[];
  /** Field paths, with a "-" in front for descending order. */
  sort?: readonly string[];
  /** Keeps only the first row for each value of a field; "true" stands for "oracle_id". */
  unique?: string;
}

/** Few enough that the most laborious rows can't overrun the time limit by much. */
const ROWS_PER_CHECK = 32;

/** Cards without a value come last in either direction. Equal rows keep their order. */
function sortRows(rows: number[], keys: readonly string[], index: CardIndex): number[] {
  const criteria = keys.map((key) => ({
    column: index.column(key.replace(/^-/, '').toLowerCase()),
    sign: key.startsWith('-') ? -1 : 1,
  }));
  return rows.sort((a, b) => {
    for (const { column, sign } of criteria) {
      const first = column.rankAt(a);
      const second = column.rankAt(b);
      if (first !== second) return first && second ? sign * (first - second) : second - first;
    }
    return 0;
  });
}

/**
 * An import asks for as many cards as it names, by the beginnings of their names. So that "Forest
 * Bear" does not take the place of "Mountain", the cards of exactly those names come first.
 */
function exactNamesFirst(rows: number[], conditions: Condition[], index: CardIndex): number[] {
  const named = conditions.find(
    ({ path, negated, modifiers }) => path === 'name' && modifiers.anchored && !negated,
  );
  if (!named) return rows;
  const names = new Set(named.alternatives.flat().map(({ text }) => text));
  const isNamed = index
    .column('name')
    .where(([name = '']) => names.has(name) || names.has(name.split(' // ')[0] ?? ''));
  return [...rows.filter(isNamed), ...rows.filter((row) => !isNamed(row))];
}

function uniqueRows(rows: number[], path: string, index: CardIndex): number[] {
  const column = index.column(path);
  const seen = new Uint8Array(column.entries.length);
  return rows.filter((row) => {
    const code = column.codeAt(row);
    const isFirst = code === 0 || !seen[code];
    seen[code] = 1;
    return isFirst;
  });
}

/** Filters in place: an import's hundreds of searches would each fill several new long arrays. */
function keepRows(rows: number[], holds: RowTest, limit: TimeLimit): void {
  let kept = 0;
  for (let at = 0; at < rows.length; at++) {
    if (at % ROWS_PER_CHECK === 0) limit.check();
    const row = rows[at] ?? 0;
    if (holds(row)) rows[kept++] = row;
  }
  rows.length = kept;
}

/** Former cards are found only by their ids, as when the cards of a binder are searched. */
function formerRows(conditions: Condition[], index: CardIndex): number[] {
  const ids = conditions.flatMap((one) => (!one.negated && listedIds(one)) || []);
  return index.formerRowsOf([...new Set(ids)]);
}

/** The rows that a search finds, among all rows or the given ones. */
export function searchRows(
  index: CardIndex,
  { q = [], sort = [], unique }: Search,
  among?: readonly number[],
): number[] {
  const conditions = readConditions(q);
  const limit = new TimeLimit();
  let rows = among?.slice() ?? [...index.rows, ...formerRows(conditions, index)];
  for (const condition of conditions) keepRows(rows, compileCondition(condition, index), limit);
  rows = sort.length ? sortRows(rows, sort, index) : exactNamesFirst(rows, conditions, index);

  const uniquePath = unique === 'true' ? 'oracle_id' : (unique?.toLowerCase() ?? '');
  return fieldKind(uniquePath) ? uniqueRows(rows, uniquePath, index) : rows;
}
