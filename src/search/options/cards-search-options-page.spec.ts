/*
 * Drives the real options page against the real query store, with the catalogue's two loads and
 * the overlays replaced. Tests act on the drawn controls and then look either at the stored
 * filters or at the text on screen. Filters that a test needs at the start are stored before
 * open(), which waits until the page has settled.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { BehaviorSubject, of } from 'rxjs';
import { CardsQuery, CardsService, type SearchFilters } from '#cards/core';
import { provideTestCore } from '#core/testing';
import { HintsService } from '#ui';
import { FakeOverlays, render } from '#ui/testing';
import { CardsSearchOptionsPage } from './cards-search-options-page';

describe('CardsSearchOptionsPage', { timeout: 60_000 }, () => {
  let overlays: FakeOverlays;
  let catalogue: CardsService;

  // Reads the store itself, so a check sees what was saved and not what the page draws.
  const stored = () => TestBed.inject(CardsQuery).getValue().search.filtersActive;

  async function open() {
    const page = render(CardsSearchOptionsPage);
    await page.fixture.whenStable();
    return page;
  }

  // Ionic controls report through the detail of a custom event. This one does not bubble, so it
  // must be sent to the control itself.
  function report(control: Element, type: string, detail: object): void {
    control.dispatchEvent(new CustomEvent(type, { detail }));
  }

  beforeEach(() => {
    overlays = new FakeOverlays();
    TestBed.configureTestingModule({
      providers: [provideTestCore(), provideRouter([]), overlays.provider],
    });
    catalogue = TestBed.inject(CardsService);
    // Empty lists delivered synchronously: the page gets past loading without a request.
    const allowed = { colors: [], color_identity: [], finishes: [], cmc: [], mana_cost: [] };
    vi.spyOn(catalogue, 'loadAllowedValues').mockReturnValue(of(allowed));
    vi.spyOn(catalogue, 'loadCardSets').mockReturnValue(of([]));
  });
  // Runs after a failed test too, so fake timers cannot stall the awaits of the next one.
  afterEach(() => void vi.useRealTimers());

  it('unlinks the filters only for a screen that can keep its own, and says whose they are', async () => {
    const hint = vi.spyOn(TestBed.inject(HintsService), 'show').mockResolvedValue(false);
    const query = TestBed.inject(CardsQuery);
    const { find, texts } = await open();
    const badge = () => texts('qv-card-group-header .badge')[0];
    // Without a provider the click changes neither label nor scope.
    find('qv-card-group-header').click();
    expect([badge(), query.getSearchFilterScope()]).toEqual(['Search', 'global']);
    expect(hint).not.toHaveBeenCalled();

    const own = new BehaviorSubject<SearchFilters>({});
    query.registerFilterStorageProvider({
      label: 'This Binder',
      get: () => own.value,
      select: () => own,
      set: (filters) => own.next(filters),
    });
    // Registering a provider does not unlink anything: the scope is still global, hence "Linked".
    expect(badge()).toBe('Linked');
    expect(hint).toHaveBeenCalledOnce();

    find('qv-card-group-header').click();
    expect((await overlays.top('toast')).message).toBe(
      "Search filters are UN-LINKED. (Using this binder's filters.)",
    );
    expect(badge()).toBe('This Binder');
  });

  it('keeps the entries of the two settings when they are switched off', async () => {
    const { root, draw } = await open();
    // Switching on comes first, so that switching off has an entry to keep. The name entry then
    // holds a null combinator and the unique entry the value false.
    for (const checked of [true, false]) {
      for (const toggle of root.querySelectorAll('ion-toggle')) {
        report(toggle, 'ionChange', { checked });
      }
      draw();
      expect(stored()).toMatchObject({
        name: { group: 'settings', combinator: checked ? 'only' : null },
        unique: { group: 'settings', type: 'boolean', value: checked },
      });
      // Entries of the settings group must not mark a segment button as active.
      expect(root.querySelector('ion-segment-button ion-icon')).toBeNull();
    }
  });

  it('leaves out the settings that the opening screen has no use for', async () => {
    const { root, draw } = await open();
    expect(root.textContent).toContain('Sort results by');
    catalogue.registerFilterVisibility('sort', false);
    catalogue.registerFilterVisibility('unique', false);
    draw();
    expect(root.textContent).not.toMatch(/Sort results by|Unique search/);
    expect(root.textContent).toContain('Exact-name search');
  });

  // Pins the lengths at which chips give way to a count: keywords at 10 and mana value at 20,
  // while mana cost still shows 20 chips.
  it.each([
    ['keywords', 'Keywords', 9, 9],
    ['keywords', 'Keywords', 10, 0],
    ['cmc', 'Mana Value', 19, 19],
    ['cmc', 'Mana Value', 20, 0],
    ['mana_cost', 'Mana Cost', 20, 20],
  ])('shows for %s (%s) with %i values %i chips', async (key, label, count, chips) => {
    const value = Array.from({ length: count }, (_, index) => String(index));
    catalogue.updateSearchFilters({ [key]: { group: 'general', type: 'list', value } });
    const { texts } = await open();
    expect(texts(`[aria-label="${label}"] app-filter-chip`)).toHaveLength(chips);
    expect(texts(`[aria-label="${label}"] .count`)).toEqual(chips ? [] : [`${count} selected`]);
  });

  it('writes a range when the knobs rest, or when the page closes before that', async () => {
    const { find, fixture } = await open();
    // Faked only after the page has settled, since open() waits on real time.
    vi.useFakeTimers();
    report(find('ion-range'), 'ionInput', { value: { lower: 2, upper: 15 } });
    vi.advanceTimersByTime(499);
    expect(stored()).toEqual({});
    vi.advanceTimersByTime(1);
    expect(stored()['power']?.value).toEqual({ lower: 2, upper: 15, min: 0, max: 15 });

    // With min 0 and max 15 this is the full range, which removes the entry. Destroying the page
    // writes it at once, with no time advanced.
    report(find('ion-range'), 'ionInput', { value: { lower: 0, upper: 15 } });
    fixture.destroy();
    expect(stored()).toEqual({});
  });
});
