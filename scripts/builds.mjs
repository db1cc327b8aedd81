import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { addressEarlySearch } from './early-search.mjs';
import { scriptOriginsOf, switchedOffFiles } from './outside-services.mjs';
import { linkChunks, linkRelease } from './link-chunks.mjs';
import { joinPushWorker } from './push-worker.mjs';
import { ROOT, runTool } from './run.mjs';
import { readSettings, settingArguments } from './settings.mjs';
import { compressAhead, updateOfflineList } from './shrink.mjs';
import { splitIcons } from './split-icons.mjs';
import { fingerprint, isStamped, runAndStamp } from './stamp.mjs';

const SOURCES = ['src/**', 'public/**', 'scripts/**', '*.json'];
const NO_SOURCES = ['**/*.spec.*', '**/*.md'];

async function buildRelease(folder) {
  const defines = settingArguments({ production: true });
  const result = await runTool('ng', ['build', '--stats-json', ...defines]);
  if (!result.ok) return result;
  const statsFile = path.join(folder, 'browser-stats.json');
  const stats = await linkRelease(folder, JSON.parse(readFileSync(statsFile, 'utf8')));
  // Which source went into which file is for the tests to read, not for the back end to serve.
  rmSync(statsFile);
  writeFileSync(`${folder}.stats.json`, JSON.stringify(stats));
  const settings = readSettings();
  const page = path.join(folder, 'index.html');
  writeFileSync(page, addressEarlySearch(readFileSync(page, 'utf8'), settings.API_URL));
  await joinPushWorker(folder, settings);
  await updateOfflineList(folder, switchedOffFiles(stats, settings));
  await compressAhead(folder);
  const origins = JSON.stringify(scriptOriginsOf(settings));
  writeFileSync(path.join(folder, '.script-origins.json'), origins);
  return result;
}

/** The benchmarks' reference is made as small as the release, to be a fair one. */
async function buildBlankPage(folder) {
  const result = await runTool('ng', ['build', '--configuration=blank']);
  if (!result.ok) return result;
  await linkChunks(folder);
  await compressAhead(folder);
  return result;
}

const gallery = (configuration) => ({
  sources: [...SOURCES, 'e2e/gallery/**'],
  make: () => runTool('ng', ['build', `--configuration=${configuration}`]),
});

/** The builds, by the name of their folder in `dist/`. */
const BUILDS = {
  app: { sources: SOURCES, make: buildRelease },
  blank: { sources: ['bench/blank/**', '*.json'], make: buildBlankPage },
  gallery: gallery('gallery'),
  'gallery-release': gallery('gallery,gallery-release'),
};

/** Makes `dist/NAME`, unless it was made from these very sources and settings. */
export async function updateBuild(name, { force = false, onStart = () => {} } = {}) {
  const { sources, make } = BUILDS[name];
  const folder = path.join(ROOT, 'dist', name);
  const stamp = `${folder}.stamp`;
  const hash = fingerprint(sources, { exclude: NO_SOURCES, extra: JSON.stringify(readSettings()) });
  if (!force && isStamped(stamp, hash) && existsSync(path.join(folder, 'index.html'))) {
    return { ok: true, output: 'The build is current.' };
  }
  onStart();
  await splitIcons();
  return runAndStamp(stamp, hash, () => make(folder));
}

/** Like `updateBuild`, but a failed build ends the process with its messages. */
export async function ensureBuild(name) {
  const onStart = () => console.error(`Building dist/${name} …`);
  const { ok, output } = await updateBuild(name, { onStart });
  if (ok) return;
  console.error(output);
  process.exit(1);
}
