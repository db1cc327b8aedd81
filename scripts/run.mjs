import { spawn } from 'node:child_process';
import path from 'node:path';

export const ROOT = path.resolve(import.meta.dirname, '..');

const TOOLS = {
  eslint: 'eslint/bin/eslint.js',
  ng: '@angular/cli/bin/ng.js',
  playwright: '@playwright/test/cli.js',
  prettier: 'prettier/bin/prettier.cjs',
  tsc: 'typescript/bin/tsc',
  tsx: 'tsx/dist/cli.mjs',
  vitest: 'vitest/vitest.mjs',
};

/** The type-aware linter and Angular's compiler hold the whole program, more than Node's default. */
const HEAP = '--max-old-space-size=6144';

/** Starts one of our tools with this Node and without a shell, so that no argument is reread. */
export function startTool(name, args, options = {}) {
  const script = path.join(ROOT, 'node_modules', TOOLS[name]);
  return spawn(process.execPath, [HEAP, script, ...args], {
    cwd: ROOT,
    stdio: 'inherit',
    ...options,
  });
}

/** Runs a tool to its end and gives what it printed, so that tools side by side don't interleave. */
export function runTool(name, args) {
  const child = startTool(name, args, { stdio: ['ignore', 'pipe', 'pipe'] });
  let output = '';
  child.stdout.on('data', (chunk) => (output += chunk));
  child.stderr.on('data', (chunk) => (output += chunk));
  return new Promise((resolve) => {
    child.on('error', (error) => resolve({ ok: false, output: String(error) }));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });
}

/**
 * Passes on the end of `npm start` or `npm run dev`. npm hands a SIGTERM to its shell alone, and a
 * shell that dies of it would leave this process running.
 */
export function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return;
  const shell = process.ppid;
  const watch = () => process.ppid === shell || process.kill(process.pid, 'SIGTERM');
  setInterval(watch, 250).unref();
}
