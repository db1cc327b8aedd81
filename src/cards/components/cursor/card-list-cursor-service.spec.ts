/*
 * Tests the cursor service and the list manager together on a real store, with a subject in place
 * of the URL's query parameters. `setUp` subscribes a manager to the list a to e, and `feed`
 * stores new entries as a page would after loading. Scroll positions are recorded, which shows
 * when the list moves and when it stays. Time is faked because the service waits for list and URL
 * to settle.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, type Params } from '@angular/router';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { provideTestCore } from '#core/testing';
import { CardListCursorService } from './card-list-cursor-service';

/**
 * `rarity` is not among the fields that the manager keeps, so its absence shows that a stored
 * entry was reduced. `refId` survives as the key field.
 */
const entries = (keys: string) =>
  [...keys].map((key) => ({ id: `card-${key}`, refId: key, rarity: 'rare' as const }));

describe('the card list cursor', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  function setUp() {
    const queryParams = new BehaviorSubject<Params>({});
    TestBed.configureTestingModule({
      providers: [provideTestCore(), { provide: ActivatedRoute, useValue: { queryParams } }],
    });
    const service = TestBed.inject(CardListCursorService);
    const scrolled: number[] = [];
    const list = service
      .createListManager('list', {
        // With two entries to a row of 320, index 4 lies in row 2 and scrolls to 640.
        scrollTo: (_x, y) => scrolled.push(y),
        dimensions: () => ({ childHeight: 320, itemsPerWrapGroup: 2 }),
      })
      .subscribe();
    const feed = (keys: string) => list.update({ prop: 'refId', cards: entries(keys) });
    feed('abcde');
    return { service, list, feed, scrolled, queryParams };
  }

  // b stands at 1. It is followed to 4 by its key; x counts as its replacement because the length
  // and all other entries match. A second difference, or a shorter list, ends the selection.
  it.each([
    ['ecdab', 4],
    ['axcde', 1],
    ['axcdy', -1],
    ['acde', -1],
  ])('after selecting b, the list %s has its selection at %i', async (keys, index) => {
    const { list, feed, scrolled } = setUp();
    await list.select(entries('b')[0]);
    feed(keys);
    expect([list.getSelectedIndex(), list.getSelected()?.refId]).toEqual([index, keys[index]]);
    expect(list.getSelected()?.rarity).toBeUndefined();
    expect(scrolled).toEqual([]);
  });

  it('still selects after another page with the same list has ended', async () => {
    const { service, list } = setUp();
    // Ending the second manager removes the shared list, so `select` has to store the first
    // manager's cards again before it can find c.
    service.createListManager('list', {}).subscribe().unsubscribe();
    await list.select(entries('c')[0]);
    expect(list.getSelectedIndex()).toBe(2);
  });

  it('moves within the list, and scrolls to the row that it arrives at', () => {
    const { list, scrolled } = setUp();
    // From no selection, -1 is clamped to 0. The second -1 and the final 1 change nothing and so
    // do not scroll.
    const places = [-1, -1, 2, 9, 1].map(
      (delta) => (list.shiftIndex(delta), list.getSelectedIndex()),
    );
    expect(places).toEqual([0, 0, 2, 4, 4]);
    expect(scrolled).toEqual([0, 320, 640]);
  });

  // Feeding again before each step makes the list find its entry anew. At index 3 the nearer a has
  // to win; the first one would send the cursor back to 0.
  it('steps through an entry that stands in the list twice', () => {
    const { list, feed } = setUp();
    const places = [...'abcade'].map(() => {
      feed('abcade');
      list.shiftIndex(1);
      return list.getSelectedIndex();
    });
    expect(places).toEqual([0, 1, 2, 3, 4, 5]);
  });

  it.each([
    ['abde', 1, 'd'],
    ['abde', -1, 'b'],
    ['xyz', 1, 'x'],
  ])('goes on where c was removed: in %s by %i to %s', async (keys, delta, next) => {
    const { list, feed } = setUp();
    await list.select(entries('c')[0]);
    // Feeding the same keys twice checks that the gap at 2 outlasts an equal list: 1 leads to d at
    // 2, -1 to b at 1. Emptying the list forgets the gap, so xyz starts at its first entry.
    feed(keys === 'xyz' ? '' : keys);
    feed(keys);
    expect(list.getSelectedIndex()).toBe(-1);
    list.shiftIndex(delta);
    expect(list.getSelected()?.refId).toBe(next);
  });

  it('wraps around for the detail page, and the list scrolls along', () => {
    // These moves bypass the manager, which therefore scrolls after them: 4 goes on to 0, and 0
    // back to 4.
    const { service, list, scrolled } = setUp();
    service.updateListActiveIndex('list', 4);
    service.updateListActiveIndexNext(list.get()!);
    service.updateListActiveIndexPrev(list.get()!);
    expect(scrolled).toEqual([640, 0, 640]);
  });

  it('remembers a cleared selection, and ends with its page', async () => {
    const { service, list, feed } = setUp();
    await list.select(null, 2);
    await list.clearSelected();
    expect([list.hasSelected(), (await firstValueFrom(list.latest$)).index]).toEqual([false, 2]);
    feed('cab');
    // The cleared c is still the last card, so new entries that contain it select it again.
    expect(list.getSelectedIndex()).toBe(0);

    list.unsubscribe();
    expect(await firstValueFrom(service.selectList$('list'))).toBeNull();
    await expect(list.select(entries('a')[0])).rejects.toThrow('List not found in Store.');
  });

  it('selects the open card once a list that came later than the card has its entries', () => {
    const { service, list, feed, queryParams } = setUp();
    feed('');
    list.activate(true);
    service.initCurrentCard(entries('b')[0]);
    queryParams.next({ s: 'list' });
    vi.advanceTimersByTime(500);
    feed('abc');
    vi.advanceTimersByTime(500);
    expect(list.getSelectedIndex()).toBe(1);
  });

  // A valid `i` wins. 12 lies outside the five entries, so the shown card b decides; `refId` is
  // used as the list's key field. Without `s` the URL is ignored and nothing gets selected.
  it.each([
    [{ s: 'list', i: '3' }, 3],
    [{ s: 'list', i: '12' }, 1],
    [{ s: 'list', refId: 'e' }, 4],
    [{ i: '3' }, -1],
  ])('with b shown and the URL %j it selects entry %i', (params, index) => {
    const { service, list, queryParams } = setUp();
    list.activate(true);
    service.initCurrentCard(entries('b')[0]);
    queryParams.next(params);
    vi.advanceTimersByTime(500);
    expect(list.getSelectedIndex()).toBe(index);
  });
});
