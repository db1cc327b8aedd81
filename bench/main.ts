import { readdirSync } from 'node:fs';
import type { Benchmark, Row } from './harness';

const HEAD = ['work', 'ours', 'reference', 'ratio', 'goal', ''];

function cellsOf({ work, ours, reference, against, unit = 'ms', goal, met }: Row): string[] {
  const figure = (value: number) => `${Number(value.toPrecision(3))} ${unit}`;
  const compared = reference !== undefined;
  return [
    work,
    figure(ours),
    compared ? `${figure(reference)} (${against})` : '',
    compared ? String(Number((ours / reference).toPrecision(2))) : '',
    goal,
    met ? 'met' : 'MISSED',
  ];
}

const wanted = process.argv.slice(2);
const files = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith('.bench.ts'))
  .filter((file) => !wanted.length || wanted.some((word) => file.includes(word)));

const table = [HEAD];
for (const file of files) {
  console.error(`Measuring ${file.replace('.bench.ts', '')} …`);
  const { default: benchmark } = (await import(`./${file}`)) as { default: Benchmark };
  table.push(...(await benchmark()).map(cellsOf));
}

const widths = HEAD.map((_, column) => Math.max(...table.map((row) => row[column]?.length ?? 0)));
for (const row of table) {
  console.log(row.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join('  '));
}
// Services under measurement may have left timers behind.
process.exit();
