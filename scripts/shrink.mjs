import { createHash } from 'node:crypto';
import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';

const CHUNK = /^\/(main|chunk|rolldown-runtime)-/;
/** By this file `offline-worker.js` knows a complete copy, since the list is fetched in its order. */
const LAST_FILE = '/offline-copy.txt';

/** Writes "x.js.br" and "x.js.gz" beside "x.js", at levels too slow to use on each request. */
export async function compressAhead(folder) {
  const compress = async (name) => {
    const file = path.join(folder, name);
    const content = await readFile(file);
    await writeFile(`${file}.br`, await promisify(brotliCompress)(content));
    await writeFile(`${file}.gz`, await promisify(gzip)(content, { level: 9 }));
  };
  await Promise.all(globSync('*.{js,css}', { cwd: folder }).map(compress));
}

/**
 * Takes files out of the offline worker's list, puts the chunks in that are there now, and renews
 * all hashes: the worker refuses a file that was changed after the builder had listed it.
 */
export async function updateOfflineList(folder, leftOut) {
  const listFile = path.join(folder, 'ngsw.json');
  const list = JSON.parse(await readFile(listFile, 'utf8'));
  list.hashTable = {};
  const [application] = list.assetGroups;
  const chunks = globSync('{main,chunk}-*.js', { cwd: folder }).map((file) => `/${file}`);
  application.urls = application.urls.filter((url) => !CHUNK.test(url)).concat(chunks, LAST_FILE);
  for (const group of list.assetGroups) {
    group.urls = group.urls.filter((url) => !leftOut.includes(url.slice(1)));
    for (const url of group.urls) {
      const content = await readFile(path.join(folder, url));
      list.hashTable[url] = createHash('sha1').update(content).digest('hex');
    }
  }
  await writeFile(listFile, JSON.stringify(list));
}
