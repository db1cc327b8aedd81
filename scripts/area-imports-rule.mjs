/*
 * An ESLint rule that keeps the project's areas in layers, judging an import by the place of its
 * file and the text of its source. The visitor passes each import or re-export to `faultOf`, which
 * tries the general bans first, then the check for relative paths, "#" entries or Angular. The
 * first fault found becomes the report's message, and an empty result lets the import pass.
 */
import path from 'node:path';
import { INNER_ENTRIES, LAYERS, ROOT_AREA } from './areas.mjs';
import { angularUserBehind, isAngular, isPure } from './import-graph.mjs';
import { ROOT } from './run.mjs';

/**
 * Low rows come first, and the root stands last, so it may import from any other row.
 */
const ROWS = [...LAYERS, [ROOT_AREA]];
const AREAS = ROWS.flat();
const ENTRIES = new Set([...LAYERS.flat(), ...INNER_ENTRIES]);

const rowOf = (area) => ROWS.findIndex((row) => row.includes(area));
/** A file's path from the project's folder: "src/ui/index.ts". */
const placeOf = (file) => path.relative(ROOT, file).split(path.sep).join('/');
const isInSources = (place) => place.startsWith('src/');
const isTestCode = (place) => /^(e2e|bench)\/|\/testing\/|\.spec\.ts$|test-setup\.ts$/.test(place);
const isTestingEntry = (source) => /\/testing(\/|$)/.test(source);

function areaOf(place) {
  if (/^src\/[^/]+\.ts$/.test(place)) return ROOT_AREA;
  // The closing slashes make whole folder names match: "src/ui" lies in "ui", but "src/uikit/a.ts"
  // doesn't.
  return AREAS.find((area) => `${place}/`.startsWith(`src/${area}/`));
}

function relativeFault(place, source) {
  const targetPlace = path.posix.join(path.posix.dirname(place), source);
  if (!isInSources(place) && !isInSources(targetPlace)) return undefined;
  const target = areaOf(targetPlace);
  // Two unlisted places both give undefined, which must not count as the same area.
  if (target && target === areaOf(place)) return undefined;
  // The root has no entry, and a browser test reads its route tables.
  if (target === ROOT_AREA && place.startsWith('e2e/')) return undefined;
  return 'A relative path may not leave its area, nor enter another. Use an entry ("#util").';
}

function entryFault(place, source, onDemand) {
  if (source === '#backend/testing') return undefined;
  // "#cards/core/pure" is looked up as "cards/core".
  const entry = source.slice(1).replace(/\/(pure|testing)$/, '');
  if (!ENTRIES.has(entry)) return `"${source}" is no entry that scripts/areas.mjs lists.`;
  if (place.startsWith('backend/') && source !== '#util' && !source.endsWith('/pure')) {
    return 'The back end may import only "#util" and the pure entries.';
  }
  const own = areaOf(place);
  const target = areaOf(`src/${entry}`);
  if (target === own) return 'Inside an area, use relative paths.';
  // Areas of one row may not import each other, as the target's row must be strictly lower. Files
  // outside "src" have no row, and import() is free of the order.
  if (!own || onDemand || rowOf(target) < rowOf(own)) return undefined;
  return `"${own}" doesn't stand above "${target}". Move the shared piece down, or use import().`;
}

function angularFault(file, source) {
  if (isAngular(source)) return 'This file is loaded by a pure.ts, so it may not load Angular.';
  const user = angularUserBehind(file, source);
  return user && `This file is loaded by a pure.ts, but ${placeOf(user)} loads Angular.`;
}

/** What is wrong with one import, or nothing. */
function faultOf(file, source, { onDemand, typesOnly }) {
  const place = placeOf(file);
  const own = areaOf(place);
  if (isInSources(place) && !own) return 'This folder is no area that scripts/areas.mjs lists.';
  if (own === 'util' && isAngular(source)) return '"util" needs no framework.';
  if (/^[.#]/.test(source) && isTestingEntry(source) && !isTestCode(place)) {
    return 'Only tests, their helpers and benchmarks may import from "testing".';
  }
  return (
    (source.startsWith('.') && relativeFault(place, source)) ||
    (source.startsWith('#') && entryFault(place, source, onDemand)) ||
    (!typesOnly && isPure(file) && angularFault(file, source))
  );
}

export default {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const check = ({ type, source, importKind, exportKind }) => {
      // An export without "from" has no source, and import() may be given an expression, so there
      // is no path to judge.
      if (typeof source?.value !== 'string') return;
      const message = faultOf(context.filename, source.value, {
        onDemand: type === 'ImportExpression',
        typesOnly: (importKind ?? exportKind) === 'type',
      });
      if (message) context.report({ node: source, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    };
  },
};
