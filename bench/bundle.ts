import { join } from 'node:path';
import { build } from 'esbuild';

/** One script for a page or a worker, from a path relative to this folder. */
export async function bundle(entry: string): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [join(import.meta.dirname, entry)],
    bundle: true,
    format: 'esm',
    write: false,
  });
  return outputFiles[0]?.text ?? '';
}
