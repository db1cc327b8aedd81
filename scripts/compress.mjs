import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

/**
 * Puts a Brotli copy beside each script and style sheet, for the back end to send as it is. The
 * strongest level saves a sixth over the one that is fast enough for use on each request.
 */
export async function compressBuild(folder) {
  const files = globSync('*.{js,css}', { cwd: folder }).map((name) => path.join(folder, name));
  const compress = async (file) =>
    writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)));
  await Promise.all(files.map(compress));
}
