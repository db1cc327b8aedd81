/*
 * Runs EntityDirtyCheck against a real store that `create` builds anew with two decks. The cases
 * edit through the store, then ask the check, by stream or directly, which decks differ from their
 * heads. Decks present at construction have no head yet, so cases that edit those call `setHead`
 * first.
 */
import { EntityQuery, EntityStore, StoreRegistry, transaction } from '#platform';
import { EntityDirtyCheck, type EntityDirtyCheckParams } from './entity-dirty-check';

interface Deck {
  id: string;
  name: string;
  details?: { tier: number };
}

describe('EntityDirtyCheck', () => {
  function create(params?: EntityDirtyCheckParams<Deck>) {
    const options = { name: 'decks', registry: new StoreRegistry() };
    const store = new EntityStore<Deck, { sort: string }>({ sort: 'name' }, options);
    // Added out of order, so that the list `a`, `b` expected below proves the sorting.
    store.add(['b', 'a'].map((id) => ({ id, name: id })));
    const query = new EntityQuery(store);
    return { store, query, check: new EntityDirtyCheck(query, params) };
  }

  afterEach(() => vi.useRealTimers());

  it('publishes the sorted dirty ids once per task, until it is destroyed', () => {
    vi.useFakeTimers();
    const { store, check } = create();
    const lists: string[][] = [];
    const watching = check.dirty$.subscribe((ids) => lists.push(ids));
    // Only `b` gets a head unlike its stored name; `a` takes its current value, so the first list
    // is just `b`.
    check.setHead(null, { b: { id: 'b', name: 'kept' } });
    vi.runAllTimers();
    store.update('a', { name: 'one' });
    // Falls into the same task as the update before it, so both yield one list.
    store.update('a', { name: 'two' });
    vi.runAllTimers();
    check.destroy();
    expect([lists, watching.closed]).toEqual([[['b'], ['a', 'b']], true]);
  });

  it('follows entities as they come, change and go, inside a transaction too', () => {
    const { store, check } = create();
    const flags: boolean[] = [];
    check.isDirty('c').subscribe((dirty) => flags.push(dirty));
    store.add({ id: 'c', name: 'c' });
    transaction(() => {
      store.update('c', { details: { tier: 2 } });
      expect(check.isDirty('c', false)).toBe(true);
    });
    expect(['details.tier', 'name'].map((path) => check.isPathDirty('c', path))).toEqual([
      true,
      false,
    ]);
    // Without a head given, the current value becomes the head, which turns the flag back to
    // false.
    check.rebaseOne('c');
    store.update('c', { name: 'again' });
    store.remove('c');
    // In order: not stored yet, details edited, rebased, renamed, removed. Adding `c` repeats
    // false, which is not emitted again.
    expect(flags).toEqual([false, true, false, true, false]);
    expect(check.isPathDirty('c', 'name')).toBeNull();
  });

  it('reverts the fields of the head, or what a function makes of them', () => {
    const { store, query, check } = create();
    check.setHead();
    store.update(['a', 'b'], { name: 'edited', details: { tier: 1 } });
    check.reset('a');
    check.reset('b', { updateFn: (head, { name }) => ({ name: head.name + name }) });
    // The head has no `details`, so the reset restores the name and leaves the edited tier.
    expect(query.getEntity('a')).toEqual({ id: 'a', name: 'a', details: { tier: 1 } });
    expect(query.getEntity('b')?.name).toBe('bedited');
  });

  it('can be narrowed to some entities, or to properties of the state', () => {
    const some = create({ entityIds: 'a' });
    some.check.setHead();
    some.store.update(['a', 'b'], { name: 'edited' });
    expect(some.check.getDirtyIds()).toEqual(['a']);

    const { store, check } = create({ watchProperty: 'sort' });
    check.setHead();
    store.update('a', { name: 'edited' });
    // Only `sort` is compared here, so a renamed deck doesn't count.
    expect(check.someDirty()).toBe(false);
    store.update({ sort: 'age' });
    expect(check.someDirty()).toBe(true);
    check.reset();
    expect(store.getValue().sort).toBe('name');
  });
});
