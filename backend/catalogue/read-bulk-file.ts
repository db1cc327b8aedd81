import { open } from 'node:fs/promises';
import { pipeline, type Readable } from 'node:stream';
import { createGunzip } from 'node:zlib';
import { JsonArraySplitter } from './json-array-splitter';
import { repairEncoding } from './repair-encoding';

const GZIP_SIGNATURE = 0x1f8b;

function parseRecord(text: string): unknown {
  try {
    return JSON.parse(repairEncoding(text));
  } catch {
    return undefined;
  }
}

/**
 * The records of a bulk card file, plain or gzipped, without ever holding the whole file. A record
 * that is no JSON comes as `undefined`; a file that is broken as a whole throws.
 */
export async function* readBulkFile(
  file: string,
  onProgress: (share: number) => void,
): AsyncGenerator<unknown> {
  const handle = await open(file);
  const { size } = await handle.stat();
  const { buffer: signature } = await handle.read(Buffer.alloc(2), 0, 2, 0);
  const stored = handle.createReadStream({ start: 0, highWaterMark: 2 ** 18 });
  // The pipeline hands a failure of either stream to the loop below.
  const chunks: Readable =
    signature.readUInt16BE() === GZIP_SIGNATURE
      ? pipeline(stored, createGunzip({ chunkSize: 2 ** 18 }), () => undefined)
      : stored;
  const splitter = new JsonArraySplitter();
  for await (const chunk of chunks) {
    yield* splitter.push(chunk as Buffer).map(parseRecord);
    onProgress(stored.bytesRead / size);
  }
  splitter.end();
}
