import path from 'node:path';
import { LAYERS } from './areas.mjs';

const SOURCES = path.resolve(import.meta.dirname, '../src');
const AREAS = LAYERS.flat();
const TOP = LAYERS.length - 1;

const layerOf = (area) => LAYERS.findIndex((row) => row.includes(area));
const areaOf = (place) => AREAS.find((area) => `${place}/`.startsWith(`${area}/`));
const placeOf = (file) => path.relative(SOURCES, file).split(path.sep).join('/');

/** What is wrong with one import, or nothing. Files outside every area stand above all of them. */
function faultOf(file, source) {
  const own = areaOf(placeOf(file));
  if (source.startsWith('.')) {
    const target = areaOf(placeOf(path.resolve(path.dirname(file), source)));
    if (target === own) return undefined;
    return target ? `Enter this area through "#${target}".` : `"${own}" may not reach outside.`;
  }
  if (!source.startsWith('#')) return undefined;
  const target = areaOf(source.slice(1));
  if (!own || !target) return undefined;
  if (target === own) return 'Inside an area, use relative paths.';
  const allowed = layerOf(target) < layerOf(own) || layerOf(own) === TOP;
  return allowed ? undefined : `"${own}" stands below "${target}" and may not import from it.`;
}

export default {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const check = ({ source }) => {
      const message = typeof source?.value === 'string' && faultOf(context.filename, source.value);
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
