/*
 * Tests which chunks `joinChunks` unites, on small import graphs written as lines of text. Each
 * line becomes statistics like the builder's, and the answer comes back as sorted file names.
 */
import { joinChunks } from './join-chunks.mjs';

/** The builder's statistics. "page: a b" says that page imports a and b, and is opened by itself. */
function outputsOf(lines, sizes) {
  const imports = new Map(
    lines.map((line) => line.split(/: ?/)).map(([name, list]) => [name, list]),
  );
  // Names from both sides of the colon count, so a chunk that is only imported gets its entry too.
  const names = new Set(lines.flatMap((line) => line.split(/:? /)));
  const chunks = [...names].map((name) => [
    `${name}.js`,
    {
      bytes: sizes[name] ?? 100,
      entryPoint: name.startsWith('page') ? name : undefined,
      imports: (imports.get(name)?.split(' ') ?? []).map((one) => ({
        path: `${one}.js`,
        kind: 'import-statement',
      })),
    },
  ]);
  return Object.fromEntries(chunks);
}

describe('joinChunks', () => {
  const join = (lines, sizes = {}, made = []) =>
    joinChunks(outputsOf(lines, sizes), ['main.js'], made).map((files) => files.sort().join(' '));

  // Two pages save a request of 8000 bytes each, and page3 loads 100 bytes in vain: a gain of
  // 15,900.
  it('joins small chunks that nearly the same pages need', () => {
    expect(join(['page1: a b main', 'page2: a b', 'page3: a'])).toEqual(['a.js b.js']);
  });

  it('spares a page what it would load in vain, also through imports', () => {
    expect(join(['page1: a b', 'page2: a', 'page3: a'], { b: 90_000 })).toEqual([]);
    // Here b is small, but joining it to a would make page2 load large as well.
    const lines = ['page1: a b', 'page2: a', 'b: large'];
    expect(join(lines, { large: 90_000 })).toEqual(['b.js large.js']);
  });

  it('never lets two files import each other', () => {
    // As page3 lies between a and b, their union would import page3 and be imported by it.
    const lines = ['page1: a', 'page2: a', 'a: page3', 'page3: b'];
    expect(join(lines)).toEqual([]);
  });

  it('bears files that import each other', () => {
    const lines = ['page1: a c', 'page2: a c', 'a: b', 'b: a'];
    expect(join(lines)).toEqual(['a.js b.js c.js']);
  });

  it('leaves files alone that are made already', () => {
    // A list in `made` is fixed, so a finds no partner.
    expect(join(['page1: a b', 'page2: a b'], {}, [['b.js']])).toEqual([]);
  });
});
