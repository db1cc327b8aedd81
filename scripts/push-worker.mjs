/*
 * Bundles the push script with its Firebase settings built in and writes it into the build's
 * `offline-worker.js`, which must exist by then.
 */
import { build } from 'esbuild';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { ROOT } from './run.mjs';

/** Puts the push script in front of a build's service worker, if the settings switch push on. */
export async function joinPushWorker(folder, settings) {
  const firebase = {
    apiKey: settings.FIREBASE_API_KEY,
    appId: settings.FIREBASE_APP_ID,
    messagingSenderId: settings.FIREBASE_MESSAGING_SENDER_ID,
    projectId: settings.FIREBASE_PROJECT_ID,
  };
  // All four settings are needed: if one is missing or empty, the worker stays as it is.
  if (!Object.values(firebase).every(Boolean)) return;
  const { outputFiles } = await build({
    entryPoints: [path.join(ROOT, 'src/notifications/worker/push-worker.ts')],
    define: { PUSH_SETTINGS: JSON.stringify(firebase) },
    bundle: true,
    minify: true,
    format: 'iife',
    target: 'es2022',
    write: false,
  });
  const worker = path.join(folder, 'offline-worker.js');
  await writeFile(worker, `${outputFiles[0].text}\n${await readFile(worker, 'utf8')}`);
}
