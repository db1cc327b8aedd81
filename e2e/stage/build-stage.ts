import { build } from 'esbuild';
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';

export const STAGE_PATH = '/stage/stage.html';

/** Makes `folder` a copy of the release build with the stage in it. The release stays as it is. */
export async function buildStage(folder: string): Promise<string> {
  const source = (name: string) => path.join(import.meta.dirname, name);
  rmSync(folder, { recursive: true, force: true });
  cpSync(source('../../dist/app'), folder, { recursive: true });
  await build({
    entryPoints: [source('stage.ts'), source('window.ts')],
    outdir: path.join(folder, 'stage'),
    bundle: true,
    format: 'esm',
  });
  cpSync(source('stage.html'), path.join(folder, STAGE_PATH));
  const index = path.join(folder, 'index.html');
  // Modules run in the order of the document, so this one comes before the application.
  const script = '<script type="module" src="/stage/window.js"></script>';
  writeFileSync(index, readFileSync(index, 'utf8').replace('<head>', `<head>${script}`));
  return folder;
}
