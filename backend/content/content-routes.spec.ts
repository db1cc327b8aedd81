/*
 * Tests the news routes over HTTP against one running backend. The articles are fetched once, page
 * by page, before the tests, which then compare them with SAMPLE_ARTICLES or take ids from them.
 * Tests that write sign up users of their own, so they do not disturb each other's lists.
 */
import { DatabaseSync } from 'node:sqlite';
import type { Article, ContentFeed, FeaturedContentItem } from '#news/core/pure';
import type { PagedResult } from '#util';
import { TestBackend } from '../testing';
import { SAMPLE_ARTICLES } from './sample-articles';

let backend: TestBackend;
let pages: PagedResult<Article>[];
let articles: Article[];

const get = async <Body>(path: string) => (await backend.request<Body>(`GET /api/v1${path}`)).body;
const find = (query: string) => get<PagedResult<Article>>(`/content/articles/all?${query}`);

beforeAll(async () => {
  backend = await TestBackend.start();
  pages = await Promise.all([0, 1, 2, 3].map((page) => find(`page=${page}`)));
  articles = pages.flatMap(({ docs }) => docs);
}, 120_000);
afterAll(() => backend.stop());

it('pages from 0 through every article, newest first and none from the future', () => {
  // With 20 to a page, this holds for 41 to 60 articles. Page 3 lies past the end and must still
  // be answered.
  expect(pages.map(({ hasNextPage }) => hasNextPage)).toEqual([true, true, false, false]);
  expect(pages[0]?.docs).toHaveLength(20);
  expect(new Set(articles.map(({ id }) => id)).size).toBe(SAMPLE_ARTICLES.length);
  // The present time goes first, so the one check of the order also proves that no article is
  // later than now. ISO times sort correctly as text.
  const dates = [new Date().toISOString(), ...articles.map(({ published }) => published)];
  expect(dates).toEqual(dates.toSorted().toReversed());
});

// Case, order and extra spaces do not matter. As a regular expression ".*" would match every
// article, and so would "%" in an SQL LIKE.
it.each([
  [' TWENTY  burn ', ['Boros Burn: counting to twenty']],
  ['mulligan?', ['Episode 9: Keep or mulligan?']],
  ['.*', []],
  ['%', []],
])('takes the words of "%s" literally', async (text, titles) => {
  const { docs } = await find(`text=${encodeURIComponent(text)}`);
  expect(docs.map(({ title }) => title)).toEqual(titles);
});

it('serves every page, image and deck that the news point at', async () => {
  const feeds = await get<ContentFeed[]>('/content/articles/feeds');
  const { docs: featured } = await get<{ docs: FeaturedContentItem[] }>('/content/items/featured');
  expect(Date.parse(featured[0]!.expires)).toBeGreaterThan(Date.now());
  // Equal numbers of links show that no linked deck was missing from the catalogue, since such
  // links are left out silently.
  expect(articles.map(({ imageurl, links }) => [!!imageurl, links?.length])).toEqual(
    SAMPLE_ARTICLES.map(([, , , card, ...decks]) => [!!card, decks.length]),
  );

  const proxied = (url?: string) => url && `/api/images/resize?url=${encodeURIComponent(url)}`;
  // A deck's URL ends in its id of 36 characters.
  const urls = [
    ...articles.flatMap(({ url, video, imageurl }) => [url, video?.url, proxied(imageurl)]),
    ...articles.flatMap(({ links = [] }) => links.map((url) => `/api/decks/${url.slice(-36)}`)),
    ...feeds.flatMap(({ siteurl, logourl }) => [siteurl, logourl, proxied(logourl)]),
  ];
  // Paths without a host are resolved against the backend. Empty and missing URLs are skipped.
  for (const url of new Set(urls)) {
    if (url) expect((await fetch(new URL(url, backend.url))).status, url).toBe(200);
  }
}, 60_000);

it('stores one report for each reporter, and none of an unknown article', async () => {
  const { token, user } = await backend.signUp();
  const { id } = articles[0]!;
  const report = async (id: string, token?: string) => {
    const body = { inappropriate: true };
    return (await backend.request(`PUT /api/v1/content/articles/${id}/report`, { body, token }))
      .status;
  };
  // The first report comes from a visitor, the other two from the same user, so two rows are
  // expected below.
  expect([await report(id), await report(id, token), await report(id, token)]).toEqual([
    200, 200, 200,
  ]);
  expect(await report('unknown')).toBe(404);

  // A second, read-only connection reads the file while the backend is still running.
  const database = new DatabaseSync(`${backend.dataDir}/quivane.sqlite`, { readOnly: true });
  onTestFinished(() => database.close());
  const rows = database.prepare('SELECT reporter FROM article_reports ORDER BY 1').all();
  expect(rows.map((row) => row['reporter'])).toEqual(['', user.id]);
});

it.each([
  ['saved', 'welcome-to-quivane'],
  ['feeds', 'podcast'],
])('keeps the list "%s" for its user alone', async (list, id) => {
  const [owner, other] = [await backend.signUp(), await backend.signUp()];
  // The path names the owner whichever token is sent, so a request by `other` is aimed at a list
  // that is not theirs.
  const send = (method: string, item = '', { token } = owner) =>
    backend.request(`${method} /api/v1/users/${owner.user.id}/articles/${list}/${item}`, { token });

  // Sent twice on purpose: toMatchObject also compares the length of arrays, so a second entry
  // would fail.
  await send('POST', id);
  await send('POST', id);
  expect((await send('GET')).body).toMatchObject({ docs: [{ id }] });
  expect((await send('POST', 'unknown')).status).toBe(404);
  expect((await send('DELETE', id, other)).status).toBe(403);
  await send('DELETE', id);
  expect((await send('GET')).body).toEqual({ docs: [] });
});
