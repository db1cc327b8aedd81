/*
 * Drives a paginator whose page loader hands out open subjects, so a test decides when and how
 * each request is answered. The loader logs its requests in order, and answers go to the newest
 * one. `load` asks and answers in one step, while tests of overlapping calls take the two steps
 * apart. Fake timers control the delays of scrolling and settling.
 */
import { Subject } from 'rxjs';
import { pageOf } from '#core/testing';
import type { SearchOptions } from '../query';
import { buildCard } from '../testing';
import type { SearchPage } from './card-replies';
import { Paginator } from './paginator';

let requests: { page: number; options: SearchOptions; reply: Subject<SearchPage> }[];
let paginator: Paginator;
let errors: unknown[];

/** Answers the latest request with printings such as "a1" and "a2" of the card "a". */
function answer(printings: string[], nextPage: number | null = null): void {
  const cards = printings.map((id) => buildCard({ id, oracle_id: id[0] }));
  requests.at(-1)?.reply.next(pageOf(cards, { nextPage }));
}

function load(printings: string[], nextPage: number | null = null): void {
  // The loader is called synchronously in here, so the new request is already logged when the next
  // line answers it.
  void paginator.loadNextPage();
  answer(printings, nextPage);
}

const loadedIds = () => paginator.getLoadedResults().map((card) => card.id);

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  errors = [];
  paginator = new Paginator((page, options) => {
    const reply = new Subject<SearchPage>();
    requests.push({ page, options, reply });
    return reply;
  });
  // Without a subscriber the paginator would write failed loads to the console instead.
  paginator.events.onError().subscribe((error) => errors.push(error));
});
afterEach(() => vi.useRealTimers());

it('loads one page at a time to the end, each card once', async () => {
  paginator.search('bolt', { unique: true, queryParserOpts: { defaultGames: true } });
  const [first, second] = [paginator.loadNextPage(), paginator.loadNextPage()];
  answer(['a1', 'a2', 'b1'], 2);
  // The second call came while the first was loading, so it gets an empty page and sends no
  // request. The first promise gives the page as it came, with `a2`, which the list leaves out.
  expect([(await first).docs.length, (await second).docs.length]).toEqual([3, 0]);
  load(['b2', 'c1']);
  void paginator.loadNextPage();

  expect(loadedIds()).toEqual(['a1', 'b1', 'c1']);
  expect(requests.map(({ page }) => page)).toEqual([1, 2]);
  expect(requests[0]?.options).toEqual({ '~name': 'bolt', unique: true, games: '$exists' });
  expect(errors).toEqual([new Error('No pages remain to fetch.')]);
});

it('moves on past a page that the filter rejects whole', () => {
  paginator.setResultFilter((card) => card.id === 'b1').find({});
  load(['a1'], 2);
  load(['b1']);
  expect([requests[1]?.page, loadedIds()]).toEqual([2, ['b1']]);
});

it('keeps an old query out of the list of a new one', async () => {
  const shared = [buildCard()];
  paginator.setManagedResult(shared).search('old');
  const old = paginator.loadNextPage();
  paginator.search('new');
  // The new search has requested nothing yet, so this answers the old request, which is already
  // unsubscribed.
  answer(['a1']);
  load(['b1']);
  expect((await old).docs).toEqual([]);
  expect(shared.map((card) => card.id)).toEqual(['b1']);
});

it('ends its loading before it reports a failed page, and asks for that page again', () => {
  const events: unknown[] = [];
  paginator.find({});
  load(['a1'], 2);
  paginator.events.onLastPage().subscribe(() => events.push('last'));
  paginator.events.onPageLoaded().subscribe(() => events.push('loaded'));
  paginator.events.onError().subscribe((error) => events.push([error, paginator.isStable()]));

  void paginator.loadNextPage();
  // A failed page leaves the next page number at 2, so `last` is reported only after the retry.
  requests[1]?.reply.next({ ...pageOf([]), failed: true, error: 'offline' });
  load(['b1']);
  expect(events).toEqual(['loaded', ['offline', true], 'last', 'loaded']);
  expect([requests[2]?.page, loadedIds()]).toEqual([2, ['a1', 'b1']]);
});

it('drives the infinite scroll, and scrolls to the top for every query but the first', () => {
  const scroll = { disabled: false, complete: vi.fn() };
  const scrollToTop = vi.fn();
  paginator.setInfiniteScroll(scroll).setContent({ scrollToTop }).find({});
  scroll.disabled = true;
  load(['a1'], 2);
  expect(scroll.disabled).toBe(false);
  load(['b1']);
  expect(scroll.disabled).toBe(true);
  // The empty page announced by `find` counts too, before the two loaded ones.
  expect(scroll.complete).toHaveBeenCalledTimes(3);

  // Being quiet, this query announces no empty page, so the scroll waits for the first loaded one.
  // The control is disabled at this point and therefore stays so.
  paginator.find({}, { quiet: true });
  vi.runAllTimers();
  expect(scrollToTop).not.toHaveBeenCalled();
  load(['a1'], 2);
  vi.advanceTimersByTime(100);
  expect(scrollToTop).toHaveBeenCalledExactlyOnceWith(100);
  expect(scroll.disabled).toBe(true);
});

it('is stable only once no further page follows at once', () => {
  const states: boolean[] = [];
  paginator.events.onStable().subscribe((stable) => states.push(stable));
  paginator.find({});
  load(['a1'], 2);
  // One millisecond short of settling, the next load cancels the timer, and the repeated `false`
  // is not emitted again.
  vi.advanceTimersByTime(99);
  load(['b1']);
  vi.advanceTimersByTime(99);
  expect(states).toEqual([false]);
  vi.advanceTimersByTime(1);
  expect(states).toEqual([false, true]);
});
