/*
 * Runs the operator on fake time, where each wait is 700 ms divided by the length of a term.
 */
import { Subject } from 'rxjs';
import { debounceSearchTerm } from './debounce-search-term';

describe('debounceSearchTerm', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('lets the first text of a burst set the wait, and each released term the next', () => {
    const texts = new Subject<string>();
    const terms: string[] = [];
    texts.pipe(debounceSearchTerm()).subscribe((term) => terms.push(term));

    // 'g' starts 700 ms; 'gob' is released then and starts 233 ms, so 'gobl' follows at about 933.
    for (const text of ['g', 'go', ' Gob ']) texts.next(text);
    vi.advanceTimersByTime(699);
    expect(terms).toEqual([]);
    vi.advanceTimersByTime(51);
    texts.next('gobl');
    vi.advanceTimersByTime(180);
    expect(terms).toEqual(['gob']);
    vi.advanceTimersByTime(5);
    expect(terms).toEqual(['gob', 'gobl']);

    vi.advanceTimersByTime(1000);
    // Lower-cased, this repeats the last term and is dropped without starting a wait.
    texts.next('GOBL');
    texts.next(' ');
    vi.advanceTimersByTime(1);
    expect(terms).toEqual(['gob', 'gobl', '']);
  });
});
