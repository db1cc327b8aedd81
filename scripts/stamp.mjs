import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, statSync } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { ROOT } from './run.mjs';

/** A hash over the names and contents of the files that the globs match, and over `extra`. */
export function fingerprint(globs, { exclude = [], extra = '' } = {}) {
  const hash = createHash('sha256').update(extra);
  for (const name of globSync(globs, { cwd: ROOT, exclude }).sort()) {
    const file = path.join(ROOT, name);
    if (statSync(file).isFile()) hash.update(name).update(readFileSync(file));
  }
  return hash.digest('hex');
}

/** Whether the work behind a stamp file last succeeded on sources with this fingerprint. */
export function isStamped(stamp, sources) {
  return existsSync(stamp) && readFileSync(stamp, 'utf8') === sources;
}

/**
 * Does the work, and writes the fingerprint into the stamp file if it succeeds. The fingerprint
 * is taken beforehand, so that a file saved meanwhile counts as a change.
 */
export async function runAndStamp(stamp, sources, work) {
  await rm(stamp, { force: true });
  const result = await work();
  if (result.ok) {
    await mkdir(path.dirname(stamp), { recursive: true });
    await writeFile(stamp, sources);
  }
  return result;
}
