/*
 * Drives the select box through its public methods and inputs, without opening its dialog. `setUp`
 * creates the field with three sets, and records the order of its events and the values that it
 * reports to a form. The tests then tap, search and confirm as the dialog would, and compare both
 * records.
 */
import { TestBed } from '@angular/core/testing';
import { SelectableComponent } from './selectable-component';

const SETS = [
  { code: 'nin', name: 'Ninth Door', type: 'core' },
  { code: 'fir', name: 'Small Fires', type: 'expansion' },
  { code: 'sta', name: 'Starling', type: 'core' },
] as const;
const [NINTH, FIRES, STARLING] = SETS;

function setUp(inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(SelectableComponent<(typeof SETS)[number]>);
  // The tick runs change detection, so `ngOnChanges` has seen the new inputs before the test goes
  // on.
  const set = (values: object) => {
    for (const [name, value] of Object.entries(values)) fixture.componentRef.setInput(name, value);
    TestBed.tick();
  };
  set({ items: SETS, itemValueField: 'code', itemTextField: 'name', ...inputs });

  const box = fixture.componentInstance;
  const events: string[] = [];
  for (const name of [
    'onSelect',
    'onChange',
    'onClear',
    'onSearch',
    'onSearchSuccess',
    'onSearchFail',
  ] as const) {
    // One list for all outputs, so that a test can check their order as well.
    box[name].subscribe(() => events.push(name));
  }
  const written: unknown[] = [];
  box.registerOnChange((value) => written.push(value));
  return { box, set, events, written, element: fixture.nativeElement as HTMLElement };
}

describe('SelectableComponent', () => {
  it('writes a single choice at once, and none when it is cleared', () => {
    const { box, events, written } = setUp();
    box.select(FIRES);
    box.clear();
    expect(events).toEqual(['onSelect', 'onChange', 'onClear', 'onChange']);
    expect(written).toEqual([FIRES, null]);
  });

  it('waits for the confirm button when it has one', () => {
    const { box, written } = setUp({ hasConfirmButton: true, shouldStoreItemValue: true });
    box.select(FIRES);
    // Single mode: the second tap replaces the first, and only the confirmation writes, hence one
    // entry.
    box.select(NINTH);
    box.confirm();
    expect(written).toEqual(['nin']);
  });

  it('keeps values that are not among the items, and selects all but the disabled', () => {
    const { box, written } = setUp({
      isMultiple: true,
      shouldStoreItemValue: true,
      disabledItems: [{ ...FIRES }],
    });
    // 'old' has no item and is kept as it is. The tap on the disabled 'fir' does nothing, and
    // selecting all adds 'sta' to 'old' and 'nin'. Unticking 'nin' leaves 'old' and 'sta'.
    box.writeValue(['old', 'nin']);
    box.select(FIRES);
    box.toggleItems(true);
    expect([written, box.isAnyItemUnselected()]).toEqual([[], false]);
    box.select(NINTH);
    box.confirm();
    expect(written).toEqual([['old', 'sta']]);
  });

  it('shows a value by its item, and keeps what is ticked when a copy of the value comes', () => {
    const { box, set, element } = setUp({ isMultiple: true, value: [{ code: 'sta' }] });
    expect(element.textContent.trim()).toBe('Starling');
    box.select(NINTH);
    // Equal in content to the value before, so the tick on the ninth survives. The different value
    // below starts the selection over.
    set({ value: [{ code: 'sta' }] });
    expect(box.selectedItems()).toEqual([STARLING, NINTH]);
    set({ value: [FIRES] });
    expect(box.selectedItems()).toEqual([FIRES]);
  });

  it('lists the items of all groups in group order, and searches ignoring case', () => {
    const { box, set, events } = setUp({ groupValueField: 'type' });
    expect(box.filteredItems()).toEqual([NINTH, STARLING, FIRES]);
    box.filterItems('FIRE');
    expect(box.filteredGroups()).toMatchObject([{ text: 'expansion', items: [FIRES] }]);
    set({ searchFilterFn: () => [] });
    // Needs a text other than 'FIRE', because a repeated text is ignored.
    box.filterItems('fires');
    expect(events).toEqual(['onSearchSuccess', 'onSearchFail']);
  });

  it('is busy until a page that searches by itself has answered', () => {
    const { box, set, events } = setUp({ isOnSearchEnabled: true });
    box.filterItems('anything');
    expect(box.isSearching()).toBe(true);
    // New items count as the page's answer and end the search.
    set({ items: [NINTH] });
    expect([box.isSearching(), box.filteredItems(), events]).toEqual([
      false,
      [NINTH],
      ['onSearch', 'onSearchSuccess'],
    ]);
  });
});
