/*
 * Plays successive runs of the application against one disk and compares the order of requests and
 * shown rules. Each run builds a new service, so only the disk carries anything over, and moving
 * the clock between runs lets cache entries expire.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestCore, mockHttp } from '#core/testing';
import { TestDisk } from '#platform/testing';
import { Time } from '#util';
import { RulesDataService } from './rules-data-service';

const DATE = 'GET /rules/updated';
const RULES = 'GET /rules';

describe('RulesDataService', () => {
  let disk: TestDisk;

  /**
   * Plays one run in which the server has the rules of `year`, and gives the requests and the years
   * of the rules that were shown.
   */
  async function run(year: string, { failing = '', glossary = false } = {}): Promise<string[]> {
    // A service decides only once whether an update is required, so each run needs a new one.
    TestBed.resetTestingModule().configureTestingModule({ providers: [provideTestCore(disk)] });
    const service = TestBed.inject(RulesDataService);
    const events: string[] = [];
    const error = () => events.push('failed');
    if (glossary) {
      service.rulesGlossary$.subscribe({
        next: (terms) => events.push(`${terms?.['Year']}`),
        error,
      });
    } else {
      service.rulesMetadata$.subscribe({ next: ({ updated }) => events.push(`${updated}`), error });
    }

    // The year stands in both the glossary and the metadata, so either stream shows which document
    // it came from.
    const document = { GLOSSARY: { Year: [year] }, metadata: { updated: year } };
    // The date comes first because the service waits for it before it asks for the rules. A line
    // that is not pending was answered from the cache and is passed over.
    for (const line of [DATE, RULES] as const) {
      await vi.advanceTimersByTimeAsync(0);
      if (!mockHttp.pending().includes(line)) continue;
      events.push(line);
      if (failing.split(',').includes(line)) mockHttp.fail(line, 0);
      else mockHttp.reply(line, line === DATE ? year : document);
    }
    await vi.advanceTimersByTimeAsync(0);
    return events;
  }

  // Two days outlast the stored date, which is kept for one day, but not the document, which is
  // kept for a year.
  const wait = (days: number) => vi.setSystemTime(Date.now() + days * 24 * Time.HOUR);

  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockReturnValue();
    disk = new TestDisk();
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('asks for the date once a day, and for the rules when it has changed', async () => {
    expect(await run('2020')).toEqual([DATE, RULES, '2020']);
    expect(await run('2020')).toEqual(['2020']);
    wait(2);
    expect(await run('2020')).toEqual([DATE, '2020']);
    wait(2);
    // The stored rules are shown at once, and the new ones follow when they have been downloaded.
    expect(await run('2021')).toEqual([DATE, '2020', RULES, '2021']);
  });

  it('shows the stored rules offline, and misses no update over it', async () => {
    const failing = `${DATE},${RULES}`;
    // With nothing stored to fall back on, the failure reaches the subscriber.
    expect(await run('2020', { failing })).toEqual([DATE, RULES, 'failed']);
    await run('2020');
    wait(2);
    expect(await run('2021', { failing })).toEqual([DATE, '2020']);
    // This text can't be read as a date, so it is not cached and the next run asks again.
    expect(await run('<html>')).toEqual([DATE, '2020']);
    // The new date is cached now, but the stored document keeps the checksum of 2020.
    expect(await run('2021', { failing: RULES })).toEqual([DATE, '2020', RULES]);
    // That is why this run downloads the rules without asking for the date: the checksum still
    // differs from the cached date.
    expect(await run('2021')).toEqual(['2020', RULES, '2021']);
  });

  it('renews the glossary with the rules', async () => {
    await run('2020', { glossary: true });
    wait(2);
    // Storing the new document removes the old glossary entry, so the next run takes the glossary
    // from the stored document without a request.
    await run('2021');
    expect(await run('2021', { glossary: true })).toEqual(['2021']);
  });
});
