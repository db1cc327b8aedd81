import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';
import { buildRelease } from './release.mjs';
import { runTool } from './run.mjs';

const failed = [];

async function step(name, work) {
  const start = Date.now();
  const { ok, output } = await work();
  const seconds = Math.round((Date.now() - start) / 1000);
  console.log(`\n── ${name}: ${ok ? 'passed' : 'FAILED'} in ${seconds} s\n${output.trim()}`);
  if (!ok) failed.push(name);
  return ok;
}

const tool =
  (name, ...args) =>
  () =>
    runTool(name, args);

async function installChromium() {
  if (findChromium() || existsSync(chromium.executablePath())) return { ok: true, output: '' };
  console.log('Installing Chromium …');
  // As root on Debian, the system's package also brings the libraries that a browser needs.
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    try {
      const options = { stdio: 'pipe', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
      execFileSync('apt-get', ['update'], options);
      execFileSync('apt-get', ['install', '--yes', '--quiet=2', 'chromium'], options);
      return { ok: true, output: '' };
    } catch (error) {
      console.log(`The system's package is not to be had (${error.message}).`);
    }
  }
  return runTool('playwright', ['install', 'chromium']);
}

// Three rounds: tests that watch a clock or a browser shouldn't compete with the compilers.
const browserReady = await step('browser', installChromium);
const [released, galleryBuilt] = await Promise.all([
  step('release build', buildRelease),
  step('gallery build', tool('ng', 'build', '--configuration=gallery')),
  step('format', tool('prettier', '--check', '--log-level=warn', '.')),
  step('lint', tool('eslint', '.')),
  step('types of the application', tool('tsc', '--noEmit', '-p', 'tsconfig.spec.json')),
  step('types of the rest', tool('tsc', '-p', 'tsconfig.node.json')),
]);
await Promise.all([
  step('unit tests', tool('ng', 'test')),
  step('back-end tests', tool('vitest', 'run', '--config=backend/vitest.config.ts')),
]);
if (browserReady && released && galleryBuilt)
  await step('browser tests', tool('playwright', 'test'));

console.log(failed.length ? `\nFailed: ${failed.join(', ')}.` : '\nAll checks passed.');
process.exitCode = failed.length ? 1 : 0;
