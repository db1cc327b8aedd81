/*
 * Walks through prepared listings and compares the ids that come out as one string. Broken
 * listings are walked twice, since the lenient mode must give what it has read and the strict mode
 * must fail.
 */
import { EMPTY, lastValueFrom, of } from 'rxjs';
import { pageOf } from '../testing';
import { IncompleteListingError, type PageWalkOptions, readAllPages } from './read-all-pages';
import type { PagedResult } from './results';

type Listed = PagedResult<{ id: string }>;

/**
 * Each letter becomes a document, so `ab` stands for two documents with the ids `a` and `b`.
 */
const page = (ids: string, totalDocs: number, nextPage: number | null = null): Listed =>
  pageOf(
    [...ids].map((id) => ({ id })),
    { totalDocs, nextPage },
  );

async function walk(replies: unknown[], options?: PageWalkOptions): Promise<string> {
  // Pages count from 1, and a page beyond the prepared replies completes without a value.
  const request = (number: number) =>
    number > replies.length ? EMPTY : of(replies[number - 1] as Listed);
  return (await lastValueFrom(readAllPages(request, options))).map(({ id }) => id).join('');
}

describe('readAllPages', () => {
  it('joins the pages in order, and takes an empty listing for a whole one', async () => {
    expect(await walk([page('ab', 3, 2), page('c', 3)], { strict: true })).toBe('abc');
    expect(await walk([page('', 0)], { strict: true })).toBe('');
  });

  it('asks for no page beyond the wanted count', async () => {
    // Page 1 brings two documents and page 2 makes four, which covers the wanted three. Page 3 is
    // not requested, and `d` stays because pages are not cut.
    expect(await walk([page('ab', 5, 2), page('cd', 5, 3), page('e', 5)], { wanted: 3 })).toBe(
      'abcd',
    );
  });

  // In the last two rows the strict mode must count well: `abb` has only two distinct ids of
  // three, and `abd` has three where the first page counted four.
  it.each([
    ['a null reply', [page('ab', 3, 2), null], 'ab'],
    ['no reply at all', [], ''],
    ['a reply without documents', [{ error: 'busy' }], ''],
    ['a reply without a count', [{ docs: [{ id: 'a' }] }], 'a'],
    ['an empty page that names a next one', [page('', 1, 2), page('a', 1)], ''],
    ['a page that names itself as the next', [page('ab', 3, 1)], 'ab'],
    ['a document pushed onto the next page', [page('ab', 3, 2), page('b', 3)], 'abb'],
    ['a document skipped after a deletion', [page('ab', 4, 2), page('d', 3)], 'abd'],
  ])('ends at %s, which in strict mode is a failure', async (_, replies, lenient) => {
    expect(await walk(replies)).toBe(lenient);
    await expect(walk(replies, { strict: true })).rejects.toThrow(IncompleteListingError);
  });
});
