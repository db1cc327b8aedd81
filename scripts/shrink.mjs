import { transform } from 'esbuild';
import { createHash } from 'node:crypto';
import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

const MINIFY = { minify: true, format: 'esm', target: 'es2022' };

/** The builder joins its chunks after it has minified them, which leaves long names behind. */
async function minifyAgain(folder) {
  const manifestFile = path.join(folder, 'ngsw.json');
  const manifest = JSON.parse(await readFile(manifestFile, 'utf8'));
  for (const name of globSync('{main,chunk}-*.js', { cwd: folder })) {
    const file = path.join(folder, name);
    const { code } = await transform(await readFile(file), MINIFY);
    await writeFile(file, code);
    // The service worker refuses a file that differs from its entry.
    manifest.hashTable[`/${name}`] = createHash('sha1').update(code).digest('hex');
  }
  await writeFile(manifestFile, JSON.stringify(manifest, null, 2));
}

/** The strongest Brotli saves a sixth over a level that is fast enough for each request. */
async function compressAhead(folder) {
  const files = globSync('*.{js,css}', { cwd: folder }).map((name) => path.join(folder, name));
  const compress = async (file) =>
    writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)));
  await Promise.all(files.map(compress));
}

/** Makes a build's scripts smaller, and puts a compressed copy beside each script and style sheet. */
export async function shrinkBuild(folder) {
  await minifyAgain(folder);
  await compressAhead(folder);
}
