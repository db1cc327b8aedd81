/*
 * Exercises the search controller against the real router and card catalogue of the test bed, with
 * a faked page frame and fake overlays. Each test builds its own controller through `setUp`, then
 * drives it as a user, a link or another page would, and reads the resulting signals. The returned
 * subjects and emitter stand for the outside world: filters being set, the page leaving the
 * screen, the details closing. Timers are faked only where a delay or a press interval matters.
 */
import { Location } from '@angular/common';
import { EventEmitter, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { BehaviorSubject, NEVER, of } from 'rxjs';
import type { MasterDetailComponent } from '#shell/frame';
import { NamedOutletService } from '#navigation';
import { CardsService } from '#cards/core';
import { provideTestCore } from '#core/testing';
import { FakeOverlays } from '#ui/testing';
import { SearchPageController, type SearchPageOptions } from './search-page-controller';

/**
 * The frame is available synchronously, so the controller already listens to it when this returns.
 * Entries in `options` are spread last and thus replace the defaults, including the page.
 */
function setUp(options: Partial<SearchPageOptions> = {}) {
  const detailClosed = new EventEmitter<void>();
  const isEnabled$ = new BehaviorSubject(true);
  const frame = {
    isEnabled$,
    isPanelVisible$: NEVER,
    detailClosed,
    modalClosed: new EventEmitter<void>(),
  };
  const ready$ = of(frame as unknown as MasterDetailComponent);
  const overlays = new FakeOverlays();
  TestBed.configureTestingModule({
    providers: [provideTestCore(), provideRouter([]), overlays.provider],
  });
  const filterIsSet = new BehaviorSubject(false);
  const ownFilter = new BehaviorSubject('any');
  // Resetting writes to the same subject that reports the filter as set, so a reset shows up as
  // `filtersActive` turning false.
  TestBed.inject(CardsService).registerSearchFilter({
    enabled: filterIsSet,
    reset: () => filterIsSet.next(false),
  });
  // The controller calls `inject` while it is constructed, which fails outside an injection
  // context.
  const search = TestBed.runInInjectionContext(
    () =>
      new SearchPageController({
        page: { masterDetail: signal(undefined), ready$ },
        listId: 'test',
        customFilters: [ownFilter],
        offsetOf: () => undefined,
        ...options,
      }),
  );
  return { search, filterIsSet, ownFilter, overlays, detailClosed, isEnabled$ };
}

describe('SearchPageController', () => {
  afterEach(() => {
    // Under fake timers left on by an earlier test, the plain `setTimeout` in the last test would
    // never fire.
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it.each([
    [false, true],
    [true, false],
  ])('switches the filters on with a term (off with none: %s)', (disables, enabledAtEnd) => {
    const { search } = setUp({ emptyTermDisablesFilters: disables });
    search.updateFilterTerm('goblin  king ');
    // The text stays as typed for the bar, while the term has its white space collapsed and
    // trimmed.
    expect([search.text(), search.term()]).toEqual(['goblin  king ', 'goblin king']);
    expect(search.filtersEnabled()).toBe(true);
    // A lone space normalizes to an empty term, so it counts as emptying the search.
    search.updateFilterTerm(' ');
    expect([search.term(), search.filtersEnabled()]).toEqual(['', enabledAtEnd]);
  });

  it("searches a link's term without the filters, also once the bar has reported it back", async () => {
    const { search } = setUp();
    search.updateFilterTerm('elf');
    await TestBed.inject(Router).navigateByUrl('/?q=goblin');
    // This equals the current term once trimmed, so nothing is stored and the filters stay off; a
    // real change would switch them on.
    search.updateFilterTerm(' goblin ');
    expect([search.text(), search.filtersEnabled()]).toEqual(['goblin', false]);
    // A blank `q` is no link to follow, and the former term remains.
    await TestBed.inject(Router).navigateByUrl('/?q=%20');
    expect(search.term()).toBe('goblin');
  });

  it('is found as it was left when Back brings the same term again', async () => {
    const scrollToTop = vi.fn();
    const frame = { content: () => ({ scrollToTop }) } as unknown as MasterDetailComponent;
    const { search } = setUp({ page: { masterDetail: signal(frame), ready$: NEVER } });
    const router = TestBed.inject(Router);
    // Makes the router listen to the browser's history, without which `back()` would not reach it.
    router.initialNavigation();
    await router.navigateByUrl('/?q=goblin');
    search.enableFilters(true);
    await router.navigateByUrl('/?s=list');
    // Following the first link has already scrolled once, so the count starts afresh before going
    // back.
    scrollToTop.mockClear();

    TestBed.inject(Location).back();
    await vi.waitFor(() => expect(router.url).toBe('/?q=goblin'));
    expect([scrollToTop.mock.calls.length, search.filtersEnabled()]).toEqual([0, true]);
    await router.navigateByUrl('/?q=elf');
    expect([scrollToTop.mock.calls.length, search.filtersEnabled()]).toEqual([1, false]);
  });

  it('flips the filters once for each long press, and on only when one is set', () => {
    vi.useFakeTimers();
    const { search, filterIsSet } = setUp();
    const press = () => {
      // Sets the presses apart in time. The two events that follow come at the same moment, as one
      // long press can raise both, and must flip the filters once.
      vi.advanceTimersByTime(600);
      search.filtersPressed(new Event('press'));
      search.filtersPressed(new Event('contextmenu'));
      return search.filtersEnabled();
    };
    expect(press()).toBe(false);
    filterIsSet.next(true);
    expect([press(), press()]).toEqual([true, false]);
  });

  it('switches the filters on with a tap, and flips them while their page is open', () => {
    const { search } = setUp();
    const outlets = TestBed.inject(NamedOutletService);
    vi.spyOn(outlets, 'navigate').mockResolvedValue(true);
    const isOpen = vi.spyOn(outlets, 'isRouteActive');
    // With the options closed a tap always gives on, so two taps give true twice. With them open
    // it inverts: true becomes false, then true again.
    const states = [false, false, true, true].map((open) => {
      isOpen.mockReturnValue(open);
      search.filtersTapped(new Event('click'));
      return search.filtersEnabled();
    });
    expect(states).toEqual([true, true, false, true]);
  });

  it('follows the filters once they have been edited, and clears them only when confirmed', async () => {
    const { search, filterIsSet, ownFilter, overlays } = setUp();
    filterIsSet.next(true);
    // Repeating the present value is no edit, so the filters stay off although one is set.
    ownFilter.next('any');
    expect(search.filtersEnabled()).toBe(false);
    ownFilter.next('haves');
    for (const [answer, enabled] of [
      ['Cancel', true],
      ['Yes', false],
    ] as const) {
      const asked = search.resetSearchFilters();
      await (await overlays.top('alert')).press(answer);
      await asked;
      expect(search.filtersEnabled()).toBe(enabled);
    }
  });

  it('leaves filters off that are set while another page is on screen', () => {
    const { search, filterIsSet, ownFilter, isEnabled$ } = setUp();
    isEnabled$.next(false);
    filterIsSet.next(true);
    ownFilter.next('haves');
    // Coming back subscribes anew, and the value current at that moment, 'haves', is skipped as
    // the starting point. Only the later 'wants' counts as an edit.
    isEnabled$.next(true);
    expect(search.filtersEnabled()).toBe(false);
    ownFilter.next('wants');
    expect(search.filtersEnabled()).toBe(true);
  });

  it.each([true, false])(
    'empties the term, and keeps the filters for a new search: %s',
    (focus) => {
      vi.useFakeTimers();
      const { search, filterIsSet } = setUp();
      filterIsSet.next(true);
      search.updateFilterTerm('elf');
      search.resetSearch(focus);
      // The reset waits 100 ms for the scroll to the top before it empties the term.
      vi.advanceTimersByTime(100);
      expect([search.term(), search.filtersActive()]).toEqual(['', focus]);
    },
  );

  it('selects a card again in new results only while its details are open', async () => {
    const { search, detailClosed } = setUp();
    const cards = [...'abc'].map((id) => ({ id }));
    const showAgain = () => {
      // The empty list comes first, so the selection has to return with the new results instead of
      // merely staying.
      for (const some of [[], cards]) search.showCards(some);
      return search.selected();
    };
    search.showCards(cards);
    await search.list.select(cards[1]);
    expect(showAgain()).toBe('b');
    detailClosed.emit();
    // Asked twice, to show that the closed card stays forgotten in later results too.
    expect([showAgain(), showAgain()]).toEqual([undefined, undefined]);
    await search.list.select(cards[2]);
    expect(showAgain()).toBe('c');
  });

  it("drops a link's term from the URL when the user enters another", async () => {
    const { search } = setUp();
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/?q=goblin&s=list');
    search.updateFilterTerm('elf');
    // The term leaves the URL through a navigation that `updateFilterTerm` does not wait for. `s`
    // must survive it.
    await vi.waitFor(() => expect(router.url).toBe('/?s=list'));
    expect(router.lastSuccessfulNavigation()?.extras.replaceUrl).toBe(true);
  });

  it.each([
    ['/?q=goblin&s=list', '/?s=list'],
    ['/?q=bolt', '/?q=bolt'],
  ])('drops it as well after a navigation to %s that was under way', async (url, end) => {
    const { search } = setUp();
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/?q=goblin');
    // Not awaited, so that the new term is typed while this navigation runs. Dropping `q` must
    // then wait, and afterwards removes 'goblin' but leaves 'bolt', which belongs to a newer link.
    const arrived = router.navigateByUrl(url);
    search.updateFilterTerm('elf');
    await arrived;
    // In the 'bolt' case the URL is right from the start, so polling would pass too early; the
    // pause leaves time for a wrong removal to show.
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(router.url).toBe(end);
  });
});
