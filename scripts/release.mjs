import { createHash } from 'node:crypto';
import {
  existsSync,
  globSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { ROOT, runTool } from './run.mjs';
import { readSettings, settingArguments } from './settings.mjs';
import { shrinkBuild } from './shrink.mjs';

const SOURCES = ['src/**', 'public/**', '*.json'];
const BUILD = path.join(ROOT, 'dist/app');
const STAMP = path.join(ROOT, 'dist/app.stamp');

function fingerprint() {
  const hash = createHash('sha256').update(JSON.stringify(readSettings()));
  for (const name of globSync(SOURCES, { cwd: ROOT }).sort()) {
    const file = path.join(ROOT, name);
    if (statSync(file).isFile()) hash.update(name).update(readFileSync(file));
  }
  return hash.digest('hex');
}

/** Whether the release build is there and was made from these sources and settings. */
export function isReleaseCurrent() {
  const built = existsSync(STAMP) && existsSync(path.join(BUILD, 'index.html'));
  return built && readFileSync(STAMP, 'utf8') === fingerprint();
}

export async function buildRelease() {
  // Taken first: a file saved during the build must count as a change.
  const sources = fingerprint();
  rmSync(STAMP, { force: true });
  const result = await runTool('ng', [
    'build',
    '--stats-json',
    ...settingArguments({ production: true }),
  ]);
  if (!result.ok) return result;
  // Which source went into which file is for the tests to read, not for the back end to serve.
  renameSync(path.join(BUILD, 'browser-stats.json'), `${BUILD}.stats.json`);
  await shrinkBuild(BUILD);
  writeFileSync(STAMP, sources);
  return result;
}

/** Builds unless the build is current; a failed build ends the process with its messages. */
export async function ensureRelease() {
  if (isReleaseCurrent()) return;
  console.log('Building the application …');
  const { ok, output } = await buildRelease();
  if (ok) return;
  console.error(output);
  process.exit(1);
}
