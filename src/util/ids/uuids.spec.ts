/*
 * Checks the making of ids and the conversion between their dashed and compressed forms.
 */
import { Uuids } from './uuids';

afterEach(() => vi.unstubAllGlobals());

it('makes version 4 ids, also on a page without TLS', () => {
  // Without `randomUUID` the stub forces the fallback; the bound method still needs the real
  // `crypto` as its receiver.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const ids = Array.from({ length: 50 }, Uuids.generateUUID);
  expect(new Set(ids).size).toBe(50);
  for (const id of ids) {
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  }
});

it('tells ids by their shape, with and without dashes', () => {
  const id = Uuids.generateUUID();
  const short = Uuids.compressUUID(id);
  // The nil id fails both checks because its version digit is not 4.
  const values = [` ${id.toUpperCase()} `, short, '00000000-0000-0000-0000-000000000000', null];
  expect(values.map(Uuids.isUUID)).toEqual([true, false, false, false]);
  expect(values.map(Uuids.isCompressedUUID)).toEqual([false, true, false, false]);
  expect([short, 'm21'].map(Uuids.decompressUUID)).toEqual([id, 'm21']);
});
