// Runs every check, or with paths those of some folders or files:
//   npm test -- src/decks/core backend/decks e2e/app/decks.spec.ts
import { existsSync, globSync } from 'node:fs';
import path from 'node:path';
import { updateBuild } from './builds.mjs';
import { installChromium } from './install-chromium.mjs';
import { ROOT, runTool } from './run.mjs';
import { fingerprint, isStamped, runAndStamp } from './stamp.mjs';

const LINTED = ['{src,backend,bench,e2e,scripts}/**', '*.{json,mjs,ts}'];

const paths = process.argv
  .slice(2)
  .map((given) => path.resolve(process.env.INIT_CWD ?? '', given))
  .map((file) => path.relative(ROOT, file).replaceAll(path.sep, '/'))
  .filter(Boolean);
const isWhole = !paths.length;
const failed = [];

async function step(name, work) {
  const start = Date.now();
  const { ok, output } = await work();
  const seconds = Math.round((Date.now() - start) / 1000);
  console.log(`\n── ${name}: ${ok ? 'passed' : 'FAILED'} in ${seconds} s\n${output.trim()}`);
  if (!ok) failed.push(name);
  return ok;
}

const toolStep = (name, tool, ...args) => step(name, () => runTool(tool, args));

/** The test files in the given top folders that lie at or below one of the paths. */
function testsIn(...folders) {
  const isChosen = (file) => isWhole || paths.some((one) => `${file}/`.startsWith(`${one}/`));
  const globs = folders.map((folder) => `${folder}/**/*.spec.{ts,mjs}`);
  return globSync(globs, { cwd: ROOT })
    .map((file) => file.replaceAll(path.sep, '/'))
    .filter(isChosen);
}

/** What narrows a tool to these files. The whole list would be too long for a command line. */
const only = (files) => (isWhole ? [] : files);

/**
 * ESLint's cache goes by file, and misses what a changed type means for the files that use it.
 * That will do for one area; the whole is linted again after any change.
 */
async function lint() {
  if (!isWhole) {
    const cache = ['--cache', '--cache-location=.cache/eslint'];
    return runTool('eslint', [...cache, '--no-error-on-unmatched-pattern', ...paths]);
  }
  const stamp = path.join(ROOT, '.cache/lint.stamp');
  const sources = fingerprint(LINTED);
  if (isStamped(stamp, sources)) return { ok: true, output: 'Nothing has changed.' };
  return runAndStamp(stamp, sources, () => runTool('eslint', ['.']));
}

function checkFormat() {
  const cache = ['--cache', '--cache-location=.cache/prettier'];
  const files = isWhole ? ['.'] : ['--ignore-unknown', ...paths];
  return runTool('prettier', ['--check', '--log-level=warn', ...cache, ...files]);
}

function checkTypes(project) {
  const cache = ['--incremental', '--tsBuildInfoFile', `.cache/${project}.tsbuildinfo`];
  return runTool('tsc', ['--noEmit', ...cache, '-p', `tsconfig.${project}.json`]);
}

const unknown = paths.find((one) => !existsSync(path.join(ROOT, one)));
if (unknown) {
  console.error(`There is no file or folder "${unknown}".`);
  process.exit(1);
}

const unitTests = testsIn('src');
const backendTests = testsIn('backend', 'scripts');
const browserTests = testsIn('e2e');
const testsUse = (project) => browserTests.some((file) => file.startsWith(`e2e/${project}/`));

// Three rounds: tests that watch a clock or a browser shouldn't compete with the compilers.
const browserReady = browserTests.length > 0 && (await step('browser', installChromium));
const [released, galleryBuilt] = await Promise.all([
  !testsUse('app') || step('release build', () => updateBuild('app')),
  !testsUse('kit') || step('gallery build', () => updateBuild('gallery')),
  step('format', checkFormat),
  step('lint', lint),
  step('types of the application', () => checkTypes('spec')),
  step('types of the rest', () => checkTypes('node')),
]);

const included = only(unitTests).map((file) => `--include=${file}`);
const backendConfig = '--config=backend/vitest.config.ts';
await Promise.all([
  unitTests.length && toolStep('unit tests', 'ng', 'test', ...included),
  backendTests.length &&
    toolStep('back-end tests', 'vitest', 'run', backendConfig, ...only(backendTests)),
]);

if (browserReady && released && galleryBuilt) {
  await toolStep('browser tests', 'playwright', 'test', ...only(browserTests));
}

console.log(failed.length ? `\nFailed: ${failed.join(', ')}.` : '\nAll checks passed.');
process.exitCode = failed.length ? 1 : 0;
