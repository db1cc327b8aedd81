/*
 * Drives ResultPaging through generated courses of first loads, further loads, replies and
 * failures, with a fake client whose replies are held back until the test gives them. The ids in
 * the store show which filter and page each result came from.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { Subject } from 'rxjs';
import { provideTestCore } from '#core/testing';
import { MetagameClient, MetagameService, type ResultFilters } from '#metagame/core';
import { ResultPaging } from './result-paging';

describe('ResultPaging', () => {
  it('holds the first pages of one filter, whatever order the replies come in', async () => {
    // The requests still unanswered, oldest first. Calling an entry settles it, as a failure or as
    // a page.
    const pending: ((fails: boolean) => void)[] = [];
    const getResults = (page: number, { formats }: ResultFilters) => {
      const reply = new Subject();
      const docs = [{ id: `${formats?.[0]} ${page}` }];
      pending.push((fails) =>
        fails ? reply.error(new Error()) : reply.next({ docs, hasNextPage: true }),
      );
      return reply;
    };
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        ResultPaging,
        { provide: MetagameClient, useValue: { getResults } },
      ],
    });
    const paging = TestBed.inject(ResultPaging);
    const stored = () => TestBed.inject(MetagameService).query.getValue().ids;
    // The ids expected for as many results as are stored: two of format "a" must be "a 0" and "a
    // 1", so a gap, a repeat or a mix of filters shows up.
    const pagesOf = (format?: string) => stored().map((_, page) => `${format} ${page}`);
    const answer = async (at: number, fails: boolean) => {
      // The remainder keeps the position in range: 5 with three pending picks the last, at 2. With
      // none pending, nothing is called.
      pending.splice(at % pending.length, 1)[0]?.(fails);
      // Lets the chained promises run, so that the store has taken in the reply before it is
      // compared.
      for (let turn = 0; turn < 10; turn++) await Promise.resolve();
      // The format is read from the store, as the list of an earlier filter may still stand while
      // the new one loads.
      expect(stored()).toEqual(pagesOf(stored()[0]?.split(' ')[0]));
    };
    const steps = fc.array(
      fc.tuple(fc.constantFrom('a', 'b', 'next', 'next', 'reply', 'reply', 'fail'), fc.nat(5)),
      { minLength: 15 },
    );

    await fc.assert(
      fc.property(steps, async (course) => {
        let latest = 'a';
        void paging.loadFirst([latest]);
        for (const [step, at] of course) {
          if (step === 'next') void paging.loadNext();
          else if (step === 'reply' || step === 'fail') await answer(at, step === 'fail');
          else void paging.loadFirst([(latest = step)]);
        }
        // Newest first, so that replies to outdated calls arrive after the latest one.
        while (pending.length) await answer(pending.length - 1, false);
        // Each page claims to have a next one, so "complete" can't occur, and no loading state may
        // remain.
        expect(paging.state()).toMatch(/has more|failed/);
        // If the latest first page failed, the store may still hold an earlier filter's list.
        if (paging.state() !== 'first failed') expect(stored()).toEqual(pagesOf(latest));
      }),
    );
  });
});
