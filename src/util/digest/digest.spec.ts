/*
 * Pins the digest functions to fixed results, so that a changed detail in padding, mixing or key
 * order shows up as another value. The hash and the object digest are also checked for what stays
 * equal: cutting a text differently, or reordering the keys of a record.
 */
import { md5 } from './md5';
import { ObjectDigest } from './object-digest';
import { XxHash32 } from './xx-hash-32';

describe('md5', () => {
  // With the 9 bytes that padding needs at least, 55 bytes fill one block exactly, 56 spill into a
  // second and 200 take four.
  it.each([
    ['', 'd41d8cd98f00b204e9800998ecf8427e'],
    ['Lim-Dûl 稲妻', '0e56daf3ad483d301f3bd43a403050cb'],
    ['a'.repeat(55), 'ef1772b6dff9a122358552954ad0df65'],
    ['a'.repeat(56), '3b0c8ac703f828b04c6c197006d17218'],
    ['a'.repeat(200), '887f30b43b2867f4a9accceee7d16e6c'],
  ])('digests text %#', (text, digest) => {
    expect(md5(text)).toBe(digest);
  });
});

describe('XxHash32', () => {
  // The texts cover an empty tail, three single bytes, and 39 bytes: two stripes, one word and
  // three bytes.
  it.each([
    ['', 0x02cc5d05],
    ['abc', 0x32d153ff],
    ['Nobody inspects the spammish repetition', 0xe2293b2f],
  ])('hashes "%s"', (text, hash) => {
    expect(new XxHash32().update(text).digest()).toBe(hash);
  });

  it('does not depend on how a text is cut, or on being read in between', () => {
    const text = 'Lim-Dûl the Necromancer, 稲妻 and 🃏, over several stripes';
    const running = new XxHash32();
    // Iterating by code point keeps the surrogate pair of the card whole; its halves, encoded
    // apart, would give other bytes.
    for (const character of text) running.update(character).digest();
    expect(running.digest()).toBe(new XxHash32().update(text).digest());
  });
});

describe('ObjectDigest', () => {
  it.each([
    [2, 'c436334'],
    [{ a: 1 }, '31053062'],
    [{ b: 'x', a: [1, 2] }, '3a8c0c06'],
    [{ a: [1, 2], b: 'x' }, '3a8c0c06'],
    [[], ''],
  ])('digests %j', async (value, digest) => {
    expect(await ObjectDigest.digest(value)).toBe(digest);
  });

  it('writes records below the depth as they are', async () => {
    const hasher = (text: string) => `<${text}>`;
    const digest = await ObjectDigest.digest(
      { b: { z: 1, y: 2 }, a: [1, 2] },
      { depth: 0, hasher },
    );
    // The list adds no hash of its own, and the record at level 1 keeps its keys unsorted, as it
    // is past the depth.
    expect(digest).toBe('<["a","b"]<1>,<2><{"z":1,"y":2}>>');
  });

  it('fails on a field that JSON cannot write', async () => {
    await expect(ObjectDigest.digest({ a: undefined })).rejects.toThrow(TypeError);
  });
});
