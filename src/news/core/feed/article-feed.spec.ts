/*
 * Tests the article feed together with the content service and the store behind it, with only HTTP
 * mocked. Requests stay open until a test answers or fails them, which lets it choose the order in
 * which answers arrive. Most cases turn on that order: feeds share one stored list, so a late
 * answer to an old search, page or session must not end up in it. Helpers let pending promise
 * callbacks run after each answer before anything is checked.
 */
import { HttpTestingController, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { firstValueFrom } from 'rxjs';
import { AuthService, StorageService } from '#core';
import { mockHttp, pageOf, provideTestCore, signIn } from '#core/testing';
import type { Article } from '../content-records';
import { ArticleFeed } from './article-feed';
import { ContentService } from './content-service';
import { ContentStore } from './content-store';

const ARTICLES = '/v1/content/articles/all';

const article = (id: string): Article => ({ id, title: id, url: '', published: '' });
const content = () => TestBed.inject(ContentService);
const storedIds = () => content().query.getValue().ids;
/**
 * A new feed asks for page 0 by itself, which is why `loadedFeed` can answer that request straight
 * away.
 */
const newFeed = () => TestBed.runInInjectionContext(() => new ArticleFeed());
const asked = () => mockHttp.pending().filter((line) => line.includes(ARTICLES));
/**
 * Matching also takes the requests off the controller's list, so each is handed out once and the
 * test must keep it to answer it later.
 */
const takeRequests = () =>
  TestBed.inject(HttpTestingController).match(({ url }) => url.includes(ARTICLES));

/**
 * Promise callbacks often queue further ones, so a single turn would not reach the end of a chain.
 */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 10; turn++) await Promise.resolve();
}

async function answer(query: string, ids: string[], hasNextPage = true): Promise<void> {
  mockHttp.reply(`GET ${ARTICLES}?${query}`, pageOf(ids.map(article), { hasNextPage }));
  await settle();
}

async function fail(query: string): Promise<void> {
  mockHttp.fail(`GET ${ARTICLES}?${query}`, 0);
  await settle();
}

async function loadedFeed(): Promise<ArticleFeed> {
  const feed = newFeed();
  await answer('page=0', ['a', 'b']);
  return feed;
}

beforeEach(() => TestBed.configureTestingModule({ providers: [provideTestCore()] }));

describe('searching', () => {
  it('sends the text as typed, and nothing for a change of white space', async () => {
    const feed = await loadedFeed();
    // Texts are compared without outer white space but sent with it. The blank text equals the
    // empty search already loaded, and the last one equals " a&b ", so only the middle one causes
    // a request.
    for (const text of ['  ', ' a&b ', 'a&b  ']) feed.search(text);
    expect(asked()).toEqual([`GET ${ARTICLES}?page=0&text=%20a%26b%20`]);
  });

  it('keeps the list after a search without matches, and asks for no page of it', async () => {
    const feed = await loadedFeed();
    feed.search('zzz');
    await answer('page=0&text=zzz', [], false);
    await feed.loadMore();
    expect([feed.state(), feed.canLoadMore(), asked()]).toEqual(['no matches', false, []]);
    // The empty result is not stored: the earlier list keeps its ids and its next page, while the
    // feed itself reports that it can't load more.
    expect(content().query.getValue()).toMatchObject({
      ids: ['a', 'b'],
      ui: { nextPage: 1, hasNextPage: true },
    });
  });

  it('tells of a failure until a retry succeeds, but not of one that was overtaken', async () => {
    const feed = newFeed();
    feed.search('bolt');
    // This is the feed's first request, which the search for "bolt" has overtaken, so its failure
    // leaves the state at "loading".
    await fail('page=0');
    expect(feed.state()).toBe('loading');
    await fail('page=0&text=bolt');
    expect(feed.state()).toBe('failed');
    void feed.refresh();
    await answer('page=0&text=bolt', ['bolt']);
    expect([feed.state(), storedIds()]).toEqual(['done', ['bolt']]);
  });
});

describe('paging', () => {
  // In the first case "b" is already listed and must not appear twice, and the server says that no
  // page follows. In the second the server claims another page, but an empty one ends the list all
  // the same.
  it.each([
    { page: ['b', 'c'], hasNextPage: false, ids: ['a', 'b', 'c'] },
    { page: [], hasNextPage: true, ids: ['a', 'b'] },
  ])('ends after $page', async ({ page, hasNextPage, ids }) => {
    const feed = await loadedFeed();
    expect(feed.canLoadMore()).toBe(true);
    void feed.loadMore();
    await answer('page=1', page, hasNextPage);
    expect([storedIds(), feed.canLoadMore()]).toEqual([ids, false]);
  });

  it('rests after a failed page until it is asked again', async () => {
    const feed = await loadedFeed();
    void feed.loadMore();
    await fail('page=1');
    // The feed no longer offers more after a failure, so automatic loading stops, yet an explicit
    // `loadMore` asks for the same page 1 again.
    expect([feed.hasPageFailed(), feed.canLoadMore()]).toEqual([true, false]);
    void feed.loadMore();
    await answer('page=1', ['c']);
    expect([feed.hasPageFailed(), feed.canLoadMore()]).toEqual([false, true]);
  });

  it('drops a page that was asked for before a refresh of the same text', async () => {
    const feed = await loadedFeed();
    void feed.loadMore();
    void feed.refresh();
    await answer('page=0', ['new', 'a']);
    // This page continues the list from before the refresh. Appending "c" would mix it into the
    // new one, although the search text is the same.
    await answer('page=1', ['c']);
    expect(storedIds()).toEqual(['new', 'a']);
  });
});

it('never mixes searches, whatever the order of searches, pages and answers', async () => {
  const step = fc.oneof(
    fc.record({ search: fc.constantFrom('', 'bolt', 'elf', 'none') }),
    fc.constant({ more: true }),
    fc.record({ reply: fc.nat(5) }),
  );
  // Pages overlap by one article, as they do when news came in meanwhile.
  async function reply(open: TestRequest): Promise<void> {
    const query = new URLSearchParams(open.request.url.split('?')[1]);
    const [text, page] = [query.get('text') ?? '', Number(query.get('page'))];
    // Each page starts on the last id of the one before: page 0 holds 0, 1 and 2, page 1 holds 2,
    // 3 and 4. Joined correctly they give 0 to 4, with 2 only once.
    const ids = text === 'none' ? [] : [0, 1, 2].map((at) => `${text}/${page * 2 + at}`);
    open.flush(pageOf(ids.map(article), { hasNextPage: !!ids.length }));
    await settle();
  }
  // Builds the ids that a list of the current length should have for one text, counting from 0, so
  // a gap, a duplicate or an id of another search shows up as a difference.
  const inOrder = (text?: string) => storedIds().map((_, at) => `${text}/${at}`);

  await fc.assert(
    fc.property(fc.array(step, { maxLength: 30, size: 'max' }), async (steps) => {
      content().reset();
      let text = '';
      void content().refresh();
      const open = takeRequests();
      for (const next of steps) {
        if ('search' in next) void content().refresh({ text: (text = next.search) });
        else if ('more' in next) void content().loadMoreArticles({ text });
        else if (open.length) await reply(open.splice(next.reply % open.length, 1)[0]!);
        open.push(...takeRequests());
        expect(storedIds()).toEqual(inOrder(storedIds()[0]?.split('/')[0]));
      }
      for (const late of open.toReversed()) await reply(late);
      if (text === 'none') return;
      expect(storedIds()).not.toEqual([]);
      expect(storedIds()).toEqual(inOrder(text));
    }),
  );
}, 30_000);

describe('two pages', () => {
  // Home leaves the view before the second feed loads, so the shared list ends up with news.
  async function homeBehindNews() {
    const home = await loadedFeed();
    home.setInView(false);
    const news = await loadedFeed();
    return { home, news };
  }

  it('gives the list to the page in view, also against a search under way', async () => {
    const { home, news } = await homeBehindNews();
    news.search('bolt');
    await answer('page=0&text=bolt', ['bolt']);
    // The stored list now belongs to the search for "bolt", so home shows none of it as its own.
    expect(home.ownArticles()).toEqual([]);

    // Coming into view makes each page ask for its own list again. Both requests are open at once,
    // and home's answer arrives last although news is the page in view.
    news.setInView(false);
    home.setInView(true);
    home.setInView(false);
    news.setInView(true);
    await answer('page=0&text=bolt', ['bolt']);
    await answer('page=0', ['a']);
    expect(news.ownArticles()).toEqual([article('bolt')]);

    news.setInView(false);
    home.setInView(true);
    // A search typed on a page out of view sends nothing for now, as the empty list of requests at
    // the end shows.
    news.search('typed late');
    await answer('page=0', ['a']);
    // Home already holds the list, so being told again that it is in view causes no new request.
    home.setInView(true);
    expect([home.ownArticles(), asked()]).toEqual([[article('a')], []]);
  });

  it('refills the one in view after a sign-out, the other when it comes into view', async () => {
    const storage = TestBed.inject(StorageService);
    await storage.ready();
    await signIn();
    const { home, news } = await homeBehindNews();
    news.search('bolt');
    const [late] = takeRequests();

    TestBed.inject(AuthService).removeAuthenticated();
    // Not awaited yet, so that the old session's answer arrives while the storage is still being
    // cleared. No new request may go out before that is done.
    const cleared = storage.clear();
    late!.flush(pageOf([article('late')]));
    expect(asked()).toEqual([]);
    await cleared;
    await settle();
    // The late article was not stored, and the refill for news is still waiting for its answer.
    expect(storedIds()).toEqual([]);
    await answer('page=0&text=bolt', ['bolt']);
    expect([storedIds(), asked()]).toEqual([['bolt'], []]);

    home.setInView(true);
    expect(asked()).toEqual([`GET ${ARTICLES}?page=0`]);
  });
});

it('hides a reported article at once, and keeps it hidden when the report fails', async () => {
  const feed = await loadedFeed();
  TestBed.inject(ContentStore).update({ articles: { saved: ['a', 'b'] } });
  // The second round reports an article that is already hidden, which must not list it twice under
  // `flagged`.
  for (let time = 0; time < 2; time++) {
    const report = content().flag(article('a'));
    expect(feed.ownArticles()).toEqual([article('b')]);
    mockHttp.fail('PUT /v1/content/articles/a/report');
    await expect(report).rejects.toBeDefined();
  }
  // Reporting also removed "a" from the saved articles, and the failed request did not bring it
  // back.
  expect(content().query.getValue().articles).toEqual({ flagged: ['a'], saved: ['b'] });
});

it('features only what has a date of expiry in the future', async () => {
  const featured = () => firstValueFrom(content().query.selectFeaturedContent$);
  expect(await featured()).toBeUndefined();
  const loading = content().loadFeaturedContent();
  // One date in the past, one in the future, a text that is no date, and no value: only the second
  // may be featured.
  const docs = ['2001-01-01', '2999-01-01', 'soon', null].map((expires) => ({ expires }));
  mockHttp.reply('GET /v1/content/items/featured', { docs });
  await loading;
  expect(await featured()).toEqual([{ expires: '2999-01-01' }]);
});
