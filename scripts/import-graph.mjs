import { existsSync, globSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './run.mjs';

/** `import … from 'x'` and `export … from 'x'`, but not the `type` forms, which load nothing. */
const VALUE_IMPORT = /^(?:import|export) (?!type )(?:[^';]* from )?'([^']+)';/gm;

const isFile = (file) => existsSync(file) && statSync(file).isFile();

export const isAngular = (source) => /^@(angular\/|ionic\/angular)/.test(source);

/** The file that a relative path or an entry ("#cards/core/pure") names; none for a package. */
function resolve(file, source) {
  if (!/^[.#]/.test(source)) return undefined;
  const base = source.startsWith('#')
    ? path.join(ROOT, 'src', source.slice(1))
    : path.resolve(path.dirname(file), source);
  return [`${base}.ts`, path.join(base, 'index.ts')].find(isFile);
}

const sourcesOf = (file) =>
  [...readFileSync(file, 'utf8').matchAll(VALUE_IMPORT)].map(([, source]) => source);

/** The given files and all that they load, directly or not. */
function filesReachedFrom(files) {
  const reached = new Set(files);
  for (const file of reached) {
    for (const source of sourcesOf(file)) {
      const target = resolve(file, source);
      if (target) reached.add(target);
    }
  }
  return reached;
}

const angularUsers = new Map();

/** The first file through which importing `source` in `file` loads Angular, if there is one. */
export function angularUserBehind(file, source) {
  const target = resolve(file, source);
  if (!target) return undefined;
  if (!angularUsers.has(target)) {
    const reached = [...filesReachedFrom([target])];
    angularUsers.set(
      target,
      reached.find((one) => sourcesOf(one).some(isAngular)),
    );
  }
  return angularUsers.get(target);
}

let pureFiles;

/** Whether the file is a `pure.ts`, or is loaded by one. */
export function isPure(file) {
  pureFiles ??= filesReachedFrom(globSync(path.join(ROOT, 'src/**/pure.ts')));
  return path.basename(file) === 'pure.ts' || pureFiles.has(file);
}
