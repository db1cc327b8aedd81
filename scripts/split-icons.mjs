import { copyFile, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { ROOT } from './run.mjs';
import { fingerprint, isStamped, runAndStamp } from './stamp.mjs';

const PACKAGE = path.join(ROOT, 'node_modules/ionicons/icons');
const FOLDER = path.join(ROOT, '.cache/icons');

async function writeModules() {
  await rm(FOLDER, { recursive: true, force: true });
  await mkdir(FOLDER, { recursive: true });
  const all = await readFile(path.join(PACKAGE, 'index.mjs'), 'utf8');
  const icons = [...all.matchAll(/^export const (\w+) = .*$/gm)];
  for (const [line, name] of icons) await writeFile(path.join(FOLDER, `icon-${name}.js`), line);
  await copyFile(path.join(PACKAGE, 'index.d.ts'), path.join(FOLDER, 'index.d.ts'));
  const entry = icons.map(([, name]) => `export * from './icon-${name}.js';\n`).join('');
  await writeFile(path.join(FOLDER, 'index.js'), entry);
  return { ok: true };
}

/**
 * Writes "ionicons/icons" anew as one module per icon. The bundler can't split a file, so with the
 * package's single one the icons of all pages would be in the first load. tsconfig.app.json takes
 * this folder where it exists, and the package otherwise.
 */
export async function splitIcons() {
  const stamp = path.join(FOLDER, 'stamp');
  const sources = fingerprint(['node_modules/ionicons/package.json', 'scripts/split-icons.mjs']);
  if (!isStamped(stamp, sources)) await runAndStamp(stamp, sources, writeModules);
}
