import { Arrays } from '#util';
import type { CsvColumns } from '../import-result';
import { comparable, mayMean, saysFinish, saysNo, saysYes } from '../import-texts';
import type { CsvRow } from './csv-reader';

/** Fewer cards are foils than not. Above this share, a mark that we don't know stays in doubt. */
const MOST_FOILS = 0.4;
/** Beside it "x" says no, as in Japan and Korea. */
const CIRCLE = /^[o○〇◯]$/;

/** Writes the marks under "Foil" and "Etched" as "yes" and "no", whatever signs or words they are. */
export function withPlainMarks(rows: CsvRow[], header: CsvRow, columns: CsvColumns): CsvRow[] {
  return [columns.foil, columns.etched].reduce((marked, index) => {
    const marks = marked.flatMap((row) => (row !== header && comparable(row[index])) || []);
    const yes = findYes(marks, marks.length < marked.length - 1);
    if (!yes) return marked;
    return marked.map((row) =>
      row === header || !row[index]
        ? row
        : row.with(index, comparable(row[index]) === yes ? 'yes' : 'no'),
    );
  }, rows);
}

/** What says yes in a column of one mark or two, where that isn't in the words themselves. */
function findYes(marks: string[], hasBlanks: boolean): string | undefined {
  const kinds = Object.entries(Arrays.toDictionaryTable(marks, String))
    .sort(([, some], [, others]) => some.length - others.length)
    .map(([mark]) => mark);
  const [rare = '', usual] = kinds;
  // A single letter may be short for anything: "E" is a Turkish yes.
  const isClear = (mark: string) => /\d/.test(mark) || (mark.length > 1 && saysFinish(mark));
  if (kinds.length > 2 || kinds.some(isClear)) return undefined;
  if (usual === undefined) {
    const isKnown = saysYes(rare) || saysNo(rare);
    return isKnown || (!hasBlanks && /\p{L}/u.test(rare)) ? undefined : rare;
  }
  const share = marks.filter((mark) => mark === rare).length / marks.length;
  return (
    kinds.find((mark) => CIRCLE.test(mark)) ??
    kinds.find((_, at) => saysNo(kinds[1 - at])) ??
    kinds.find(saysYes) ??
    kinds.find((mark, at) => mayMean(mark, 'yes') && mayMean(kinds[1 - at], 'no')) ??
    (share <= MOST_FOILS ? rare : undefined)
  );
}
