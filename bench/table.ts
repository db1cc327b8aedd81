/*
 * Turns benchmark rows into a Markdown table: `cellsOf` makes the cells of a row in the order of
 * `HEAD`, and `tableOf` pads each column to its longest cell.
 */
import type { Row } from './harness';

const HEAD = ['work', 'ours', 'reference', 'ratio', 'goal', 'result'];

function cellsOf({ work, ours, reference, against, unit = 'ms', goal, met }: Row): string[] {
  // Keeps three significant digits, and `Number` undoes the exponent: 1234.5 becomes `1.23e+3` and
  // then `1230 ms`.
  const figure = (value: number) => `${Number(value.toPrecision(3))} ${unit}`.trim();
  const compared = reference !== undefined;
  return [
    work,
    figure(ours),
    compared ? `${figure(reference)} (${against})` : '',
    compared ? String(Number((ours / reference).toPrecision(2))) : '',
    goal.trim(),
    met ? 'met' : 'MISSED',
  ];
}

/** The rows as a Markdown table, padded so that it reads as well in a terminal. */
export function tableOf(rows: readonly Row[]): string {
  // Escaped before the widths are taken, so that the added backslashes count.
  const body = rows.map((row) => cellsOf(row).map((cell) => cell.replaceAll('|', '\\|')));
  const widths = HEAD.map((title, at) =>
    Math.max(title.length, ...body.map((cells) => cells[at]?.length ?? 0)),
  );
  return [HEAD, widths.map((width) => '-'.repeat(width)), ...body]
    .map((cells) => `| ${cells.map((cell, at) => cell.padEnd(widths[at] ?? 0)).join(' | ')} |`)
    .join('\n');
}
