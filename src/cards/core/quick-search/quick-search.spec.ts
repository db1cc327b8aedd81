/*
 * Tests the matcher directly, then the search service against fake worker threads. The `search`
 * helper subscribes first and records each answer as its names joined by commas, so an empty
 * string stands for an answer without hits. The threads and the reported errors are collected in
 * lists that are renewed before each test.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, NEVER, type Observable, of, Subject } from 'rxjs';
import type { QuickSearchValue } from '../search';
import {
  provideTestQuickSearch,
  type TestQuickSearchThread,
} from '../testing/provide-test-quick-search';
import { matchNames } from './match-names';
import { QuickSearch, type QuickSearchConfig } from './quick-search';
import type { QuickSearchOptions } from './quick-search-messages';

const named = (name: string, id?: string): QuickSearchValue => ({ name, oracle_id: name, id });
const namesOf = (hits: QuickSearchValue[]) => hits.map(({ name }) => name).join();

/**
 * The first two share the id "a". By default a search for "bolt" gives only the first of them, and
 * with `unique: false` it gives both. Names without an id are not merged.
 */
const population = [
  named('Lightning Bolt', 'a'),
  named('Firebolt', 'a'),
  named('Bolt Bend'),
  named('Boltwing'),
];

describe('matchNames', () => {
  // The words must occur in the order typed, in either case, and "b.lt (" shows that a dot is no
  // wildcard. In the case sorted by position the limit cuts first: Lightning Bolt (10) and Bolt
  // Bend (0) are kept and then sorted, so Boltwing is missing although it matches at 0 too.
  it.each<[string, QuickSearchOptions, string]>([
    ['light BOLT', {}, 'Lightning Bolt'],
    ['bolt light', {}, ''],
    ['bolt', {}, 'Lightning Bolt,Bolt Bend,Boltwing'],
    ['bolt', { unique: false, limit: 2 }, 'Lightning Bolt,Firebolt'],
    ['bolt', { limit: 2, sort: 'position', excerpt: false }, 'Bolt Bend,Lightning Bolt'],
    ['b.lt (', {}, ''],
    ['  ', {}, ''],
    ['""', {}, ''],
  ])('finds %j with %j', (term, options, expected) => {
    expect(namesOf(matchNames(term, { population, ...options }))).toBe(expected);
  });

  it('gives the place and the excerpts of each hit', () => {
    // Hit 1 is Bolt Bend because Firebolt is dropped as a double. Its two matches start at 0 and
    // at 5, the "B" of "Bend".
    expect(matchNames('b', { population })[1]).toMatchObject({
      name: 'Bolt Bend',
      index: 0,
      matches: [{ location: 'name', suffix: 'olt Bend' }, { index: 5 }],
    });
    // "Lightning " takes up ten characters, so "Bolt" starts at 10. The index is given even
    // without excerpts.
    expect(matchNames('bolt', { population, excerpt: false })[0]).toMatchObject({
      index: 10,
      matches: [],
    });
  });
});

describe('QuickSearch', () => {
  let threads: TestQuickSearchThread[];
  let errors: unknown[];

  function search(
    options: Observable<QuickSearchOptions>,
    names: Observable<QuickSearchValue[]> = NEVER,
    config?: QuickSearchConfig,
  ) {
    // A plain subject replays nothing, so the subscription below must exist before a test sends a
    // term.
    const terms = new Subject<string>();
    const answers: string[] = [];
    const subscription = TestBed.inject(QuickSearch)
      .inWorker(terms, options, names, config)
      .subscribe((hits) => answers.push(namesOf(hits)));
    return { terms, answers, subscription };
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // Must come before the providers are set up, since they are handed this very `threads` array.
    [threads, errors] = [[], []];
    const handleError = (error: unknown) => errors.push(error);
    TestBed.configureTestingModule({
      providers: [
        provideTestQuickSearch(threads),
        { provide: ErrorHandler, useValue: { handleError } },
      ],
    });
  });
  afterEach(() => vi.useRealTimers());

  it('sends each population once, and searches the newest', async () => {
    const options = new BehaviorSubject<QuickSearchOptions>({ population });
    const { terms, answers, subscription } = search(options);
    terms.next('fire');
    terms.next('wing');
    // The same cards in reverse order cause no request, as the three counts below show.
    options.next({ population: [...population].reverse() });
    options.next({ population: [named('Wing Shards')] });
    await vi.advanceTimersByTimeAsync(0);
    subscription.unsubscribe();

    expect(answers).toEqual(['Firebolt', 'Boltwing', 'Wing Shards']);
    // The second request carries no population because the worker still has the four names from
    // the first.
    expect(threads[0]?.requests.map(({ opts }) => opts.population?.length ?? 0)).toEqual([4, 0, 1]);
    expect(threads.map(({ terminated }) => terminated)).toEqual([true]);
  });

  it('loses neither a term typed before the names came nor the last of a burst', async () => {
    const names = new Subject<QuickSearchValue[]>();
    const { terms, answers } = search(of({}), names, { throttle: 100 });
    terms.next('fire');
    names.next(population);
    // This falls within the 100 ms after the first request, as does the next term. Only the latest
    // pair, "wing" with Wing Shards, is sent when that time is up.
    names.next([named('Wing Shards')]);
    terms.next('wing');
    await vi.advanceTimersByTimeAsync(100);
    expect(answers).toEqual(['Firebolt', 'Wing Shards']);
  });

  it('answers with nothing and reports it when the worker fails', () => {
    const { answers } = search(of({ population }));
    // Called by hand, before any term was sent: a failure gives one empty answer even when no
    // request is waiting.
    threads[0]?.onerror?.(new ErrorEvent('error', { message: 'Out of memory' }));
    expect([answers, errors]).toEqual([[''], [new Error('Out of memory')]]);
    expect(threads[0]?.terminated).toBe(true);
  });

  it('passes over punctuation on the page’s own thread', async () => {
    const hits$ = TestBed.inject(QuickSearch).inPage('bolt, bend!', {}, of(population));
    expect(namesOf(await firstValueFrom(hits$))).toBe('Bolt Bend');
  });
});
