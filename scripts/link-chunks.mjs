import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import { joinChunks } from './join-chunks.mjs';
import { ROOT } from './run.mjs';

const builderRequire = createRequire(path.join(ROOT, 'node_modules/@angular/build/package.json'));
const { rolldown } = await import(builderRequire.resolve('rolldown'));

const CARDS_PAGE = 'src/cards/pages/overview/cards-overview-page.ts';
const SUBJECT = /^src\/(cards|collection)\//;
/** Has Chromium compile a file's functions while it loads, not one by one at their first call. */
const COMPILE_AHEAD = '//# allFunctionsCalledOnLoad';

/** A chunk and all that it imports, without the main file. */
function withImports(first, outputs) {
  const files = new Set([first]);
  // The loop also reaches what it adds.
  for (const file of files) {
    for (const { path: name, kind } of outputs[file].imports) {
      if (kind === 'import-statement' && !name.startsWith('main-')) files.add(name);
    }
  }
  return [...files];
}

function cardsPageFiles({ outputs }) {
  const page = Object.keys(outputs).find((file) => outputs[file].entryPoint === CARDS_PAGE);
  if (!page) throw new Error(`No chunk begins with ${CARDS_PAGE}.`);
  return withImports(page, outputs);
}

/** What the cards page shares with others becomes two files, by whether they know of cards. */
function groupSharedPieces(stats) {
  const [, ...shared] = cardsPageFiles(stats);
  const knowsCards = (file) => Object.keys(stats.outputs[file].inputs).some((x) => SUBJECT.test(x));
  return {
    // The first group also takes what its files import.
    common: shared.filter((file) => !knowsCards(file)),
    cards: shared.filter(knowsCards),
  };
}

const isIn = (files) => (id) => files.includes(path.basename(id));

/** The builder's statistics, with the new chunks in place of those that went into them. */
function updateStats({ inputs, outputs }, chunks, linked) {
  const kept = Object.entries(outputs).filter(([file]) => !linked.has(file));
  const made = chunks.map((chunk) => {
    const parts = chunk.moduleIds.map((id) => outputs[path.basename(id)]).filter(Boolean);
    const imports = [
      ...chunk.imports.map((file) => ({ path: file, kind: 'import-statement' })),
      ...chunk.dynamicImports.map((file) => ({ path: file, kind: 'dynamic-import' })),
    ];
    const entry = chunk.facadeModuleId && outputs[path.basename(chunk.facadeModuleId)];
    return [
      chunk.fileName,
      {
        bytes: Buffer.byteLength(chunk.code),
        entryPoint: entry?.entryPoint,
        imports,
        inputs: Object.assign({}, ...parts.map((part) => part.inputs)),
      },
    ];
  });
  return { inputs, outputs: Object.fromEntries([...kept, ...made]) };
}

/**
 * Links the main file and its chunks once more, and minifies each as a whole: the builder joins
 * them after it has minified them, which leaves long names behind. Gives the new chunks and the
 * names of the old files.
 * @param startGroups lists of chunks, each of which becomes one file that the start needs
 * @param joinedChunks the same for files that it doesn't need
 */
export async function linkChunks(folder, startGroups = {}, joinedChunks = []) {
  const [main] = globSync('main-*.js', { cwd: folder });
  const linked = new Set();
  const noteFile = { name: 'note-file', load: (id) => void linked.add(path.basename(id)) };
  const bundle = await rolldown({
    input: path.join(folder, main),
    preserveEntrySignatures: 'allow-extension',
    // A package that is still imported by its name is one that the builder has left out.
    external: /^[\w-]+$/,
    plugins: [noteFile],
  });
  const { output } = await bundle.generate({
    minify: { compress: { target: 'es2022' }, mangle: true, codegen: true },
    postBanner: ({ isEntry, name }) => (isEntry || name in startGroups ? COMPILE_AHEAD : ''),
    entryFileNames: 'main-[hash].js',
    chunkFileNames: 'chunk-[hash].js',
    codeSplitting: {
      groups: [
        { name: 'main', tags: ['$initial'] },
        ...Object.entries(startGroups).map(([name, files]) => ({ name, test: isIn(files) })),
        ...joinedChunks.map((files, index) => ({
          name: `joined-${index}`,
          test: isIn(files),
          includeDependenciesRecursively: false,
        })),
      ],
    },
  });
  await bundle.close();

  for (const file of linked) rmSync(path.join(folder, file), { force: true });
  for (const { fileName, code } of output) writeFileSync(path.join(folder, fileName), code);
  const { fileName: newMain } = output.find(({ isEntry }) => isEntry);
  const page = path.join(folder, 'index.html');
  writeFileSync(page, readFileSync(page, 'utf8').replaceAll(main, newMain));
  return { chunks: output, linked };
}

/**
 * The builder makes a chunk of every module that some pages share and others don't, sixty for the
 * cards page alone and more for a deck. On a slow line their requests take longer than their
 * content, so those of the cards page become two, and others are joined where that costs the pages
 * little. Gives the new statistics.
 */
export async function linkRelease(folder, stats) {
  const { outputs } = stats;
  const main = Object.keys(outputs).find((file) => file.startsWith('main-'));
  const startGroups = groupSharedPieces(stats);
  const joined = joinChunks(outputs, withImports(main, outputs), Object.values(startGroups));
  const { chunks, linked } = await linkChunks(folder, startGroups, joined);
  const newStats = updateStats(stats, chunks, linked);
  const page = path.join(folder, 'index.html');
  const html = readFileSync(page, 'utf8');
  const filled = html.replace('CARDS_PAGE_FILES = []', () => {
    return `CARDS_PAGE_FILES = ${JSON.stringify(cardsPageFiles(newStats))}`;
  });
  if (filled === html) throw new Error('index.html has no place for the files of the cards page.');
  writeFileSync(page, filled);
  return newStats;
}
