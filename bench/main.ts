/*
 * npm run bench                          every *.bench.ts
 * npm run bench -- deck state            those with one of these words in their name
 * npm run bench -- --markdown table.md   also writes the table to a file, anew after each benchmark
 * npm run bench -- --limit 600           gives each benchmark ten minutes
 * npm run bench -- --prepare             only makes the builds and catalogues, which are kept
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { ensureBuild } from '../scripts/builds.mjs';
import type { Row } from './harness';
import { CATALOGUES, prepareCatalogue } from './prepared-catalogue';
import { tableOf } from './table';

const SUFFIX = '.bench.ts';

const { values: options, positionals: wanted } = parseArgs({
  allowPositionals: true,
  options: {
    markdown: { type: 'string' },
    limit: { type: 'string', default: '300' },
    prepare: { type: 'boolean' },
  },
});

/** In a process of its own, so that a crash, a hang or a grown heap doesn't reach the others. */
async function run(name: string): Promise<{ rows: Row[]; failure?: string }> {
  let rows: Row[] = [];
  const child = fork(path.join(import.meta.dirname, 'run-file.ts'), [name + SUFFIX], {
    timeout: Number(options.limit) * 1000,
    // JSON would turn a figure that is NaN into null.
    serialization: 'advanced',
  });
  child.on('message', (sent: Row[]) => (rows = sent));
  const [code] = (await once(child, 'close')) as [number | null];
  if (code === 0) return { rows };
  return { rows, failure: child.killed ? `did not end within ${options.limit} s` : 'failed' };
}

async function makeBuilds(): Promise<void> {
  for (const build of ['app', 'blank', 'gallery', 'gallery-release'] as const) {
    await ensureBuild(build);
  }
}

async function makeCatalogues(): Promise<void> {
  for (const catalogue of Object.values(CATALOGUES)) await prepareCatalogue(catalogue);
}

// Ahead of the benchmarks, whose time limit is not meant for this.
if (!wanted.length) await Promise.all([makeBuilds(), makeCatalogues()]);

const names = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith(SUFFIX) && !options.prepare)
  .map((file) => path.basename(file, SUFFIX))
  .filter((name) => !wanted.length || wanted.some((word) => name.includes(word)));

const all: Row[] = [];
const failures: string[] = [];
for (const [at, name] of names.entries()) {
  console.log(`\nMeasuring ${name} (${at + 1} of ${names.length}) …`);
  const start = performance.now();
  const { rows, failure } = await run(name);
  if (rows.length) console.log(tableOf(rows));
  console.log(`${name} ${failure ?? 'ended'}: ${Math.round((performance.now() - start) / 1000)} s`);
  all.push(...rows);
  if (failure) failures.push(`The benchmark \`${name}\` ${failure}.`);
  if (options.markdown) {
    writeFileSync(options.markdown, `${[tableOf(all), ...failures].join('\n\n')}\n`);
  }
}

const missed = all.filter(({ met }) => !met);
if (names.length) console.log(`\n${all.length - missed.length} of ${all.length} goals met.`);
if (missed.length && names.length > 1) console.log(tableOf(missed));
for (const failure of failures) console.log(failure);
process.exitCode = failures.length ? 1 : 0;
