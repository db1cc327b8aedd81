/*
 * Checks stores through the queries that read them. The first suite updates a counter store from
 * inside and outside its watchers and compares the order of what they receive. The second sends
 * random steps to an entity store and to a plain model, then compares contents and emissions after
 * each step; two fixed examples follow. Each store gets its own registry, as it is made outside an
 * injection context and a reset reaches all stores of a registry.
 */
import * as fc from 'fast-check';
import { config, type Observable } from 'rxjs';
import { EntityQueryWithUI } from './entity-query-with-ui';
import { EntityStoreWithUI, type EntityUI } from './entity-store-with-ui';
import { Query } from './query';
import { Store } from './store';
import { StoreRegistry } from './store-registry';
import { transaction } from './transaction';

/**
 * The subscription stays open, so the returned array goes on filling while the test runs.
 */
function record<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  return values;
}

describe('Store', () => {
  function counter() {
    const store = new Store({ n: 0 }, { name: 'counter', registry: new StoreRegistry() });
    return { store, n$: new Query(store).select('n') };
  }

  it('gives every watcher the states in order when one of them updates from inside its call', () => {
    const { store, n$ } = counter();
    const before = record(n$);
    let joined: number[] = [];
    n$.subscribe((n) => {
      // The updates below call this watcher again with 2 and 3; without the guard they would set
      // each other off endlessly.
      if (n !== 1) return;
      store.update({ n: 2 });
      store.update({ n: 3 });
      // Joins at revision 3 while the announcements of revisions 2 and 3 still wait; being no
      // older than they are, it skips both and holds only [3].
      joined = record(n$);
    });
    // Subscribed after the updating watcher, so it shows the queue at work: if nested updates were
    // announced at once, it would get 0, 2, 3, 1.
    const after = record(n$);
    store.update({ n: 1 });
    expect([before, after, joined]).toEqual([[0, 1, 2, 3], [0, 1, 2, 3], [3]]);
  });

  it('does not call a watcher again before its first call has returned', () => {
    const { store, n$ } = counter();
    const seen: number[] = [];
    n$.subscribe((n) => {
      if (n === 0) store.update({ n: 1 });
      // Pushing after the update exposes a nested call, which would give [1, 0].
      seen.push(n);
    });
    expect(seen).toEqual([0, 1]);
  });

  it('serves the others when a watcher or a selector throws', () => {
    // RxJS rethrows unhandled errors from a timer, so the timers must be faked before the first
    // failure and run before the count.
    vi.useFakeTimers();
    const unhandled = (config.onUnhandledError = vi.fn());
    try {
      const { store, n$ } = counter();
      const failAtOne = (n: number) => n === 1 && JSON.parse('');
      n$.subscribe(failAtOne);
      store.watch(({ n }) => failAtOne(n)).subscribe();
      const seen = record(n$);
      store.update({ n: 1 });
      store.update({ n: 2 });
      vi.runAllTimers();
      expect(seen).toEqual([0, 1, 2]);
      // One for the observer, which throws only at 1 and stays subscribed, and one for the
      // selector, whose error ends its stream.
      expect(unhandled).toHaveBeenCalledTimes(2);
    } finally {
      config.onUnhandledError = null;
      vi.useRealTimers();
    }
  });
});

describe('entity stores', () => {
  interface Item {
    id: string;
    n: number;
  }
  interface ItemUI extends EntityUI {
    open: boolean;
  }
  type Step =
    | { op: 'add' | 'upsert' | 'update' | 'remove' | 'activate' | 'reset'; id: string; n: number }
    | { op: 'transaction'; steps: Step[]; fails: boolean };
  interface Model {
    items: Map<string, number>;
    active: string | null;
  }

  // A plain object lists '1' before the other keys whatever the insertion order, and inherits the
  // last two names.
  const IDS = ['a', 'b', '1', 'constructor', '__proto__'];

  function create() {
    const registry = new StoreRegistry();
    const options = { name: 'items', registry, uiDefaults: { open: false } };
    const store = new EntityStoreWithUI<Item, ItemUI>({}, options);
    return { registry, store, query: new EntityQueryWithUI(store) };
  }

  // A failing transaction gives back the model it was handed, so a nested one drops its own steps
  // and keeps those before it.
  function modelAfter(model: Model, step: Step): Model {
    if (step.op === 'transaction') return step.fails ? model : step.steps.reduce(modelAfter, model);
    const { op, id, n } = step;
    const items = new Map(model.items);
    if (op === 'reset') return { items: new Map(), active: null };
    if (op === 'activate') return { items, active: id };
    if (op === 'remove') {
      // Only removing a stored entity clears the active id: if 'a' is active but not stored,
      // removing it leaves it active.
      return { items, active: items.delete(id) && model.active === id ? null : model.active };
    }
    // An add writes only when the id is absent, an update only when it is present.
    if (op === 'upsert' || items.has(id) === (op === 'update')) items.set(id, n);
    return { ...model, items };
  }

  // At the depth limit `oneof` takes its first choice, the plain step, which ends the nesting. The
  // small range of `n` makes writes without a change frequent.
  const { step } = fc.letrec<{ step: Step }>((tie) => ({
    step: fc.oneof(
      { maxDepth: 3, depthSize: 'small' },
      fc.record({
        op: fc.constantFrom('add', 'upsert', 'upsert', 'update', 'remove', 'activate', 'reset'),
        id: fc.constantFrom(...IDS),
        n: fc.nat(2),
      }),
      fc.record({
        op: fc.constant('transaction'),
        steps: fc.array(tie('step'), { maxLength: 4 }),
        fails: fc.boolean(),
      }),
    ),
  }));

  it('follow a plain model through random updates and nested, failing transactions', async () => {
    const property = fc.property(fc.array(step, { maxLength: 30 }), (steps) => {
      const { registry, store, query } = create();
      const perform = (step: Step): void => {
        if (step.op !== 'transaction') {
          const { id, n } = step;
          return {
            add: () => store.add({ id, n }),
            upsert: () => store.upsert({ id, n }),
            update: () => store.update(id, { n }),
            remove: () => store.remove(id),
            activate: () => store.setActive(id),
            reset: () => registry.resetAll(),
          }[step.op]();
        }
        const run = () =>
          transaction(() => {
            step.steps.forEach(perform);
            if (step.fails) throw new Error('Stop');
          });
        // The error is caught here, so an enclosing transaction carries on and may still succeed.
        if (step.fails) expect(run).toThrow('Stop');
        else run();
      };
      const states = record(query.select());
      const watched = IDS.map((id) => ({ id, seen: record(query.selectEntity(id)) }));
      // Freezes each emitted state, so that a later change in place throws.
      query.select().subscribe((state) => [state, state.entities, state.ids].map(Object.freeze));
      let model: Model = { items: new Map(), active: null };

      for (const step of steps) {
        const before = model;
        // Emptied in place, because the subscriptions push into these same arrays.
        for (const list of [states, ...watched.map(({ seen }) => seen)]) list.length = 0;
        perform(step);
        model = modelAfter(model, step);

        expect(query.getAll().map(({ id, n }) => [id, n])).toEqual([...model.items]);
        expect(query.getActiveId()).toBe(model.active);
        expect(query.ui.getValue().ids.toSorted()).toEqual([...model.items.keys()].sort());
        // A transaction may end on an equal state that is not the same one.
        const isExact = step.op === 'transaction' ? step.fails : step.op !== 'reset';
        // Compares the ends only: an entity removed and added again with the same `n` in one
        // transaction counts as unchanged.
        const changed = IDS.filter((id) => before.items.get(id) !== model.items.get(id));
        // A transaction of many changes must still emit once. A reset may emit without a visible
        // change, as it returns to the initial object.
        if (changed.length || before.active !== model.active) expect(states).toHaveLength(1);
        else expect(states.length).toBeLessThanOrEqual(isExact ? 0 : 1);
        for (const { id, seen } of watched) {
          if (changed.includes(id)) expect(seen).toEqual([query.getEntity(id)]);
          else if (isExact) expect(seen).toEqual([]);
        }
      }
    });
    // The fixed seed repeats the same runs each time.
    await fc.assert(property, { numRuns: 200, seed: 1 });
  });

  it('stamp the UI record when a stored entity changes, and at no other time', () => {
    const { store, query } = create();
    store.add({ id: 'a', n: 0 });
    store.update('a', { n: 0 });
    store.ui.update('a', { open: true });
    expect(query.ui.getEntity('a')).toEqual({ id: 'a', open: true });
    store.upsertMany([{ id: 'a', n: 1 }]);
    expect(query.ui.getEntity('a')?.modified).toBeInstanceOf(Date);
  });

  it('emit a list only when one of its members changed', () => {
    const { store, query } = create();
    store.set(['a', 'b', 'c'].map((id) => ({ id, n: 0 })));
    const lists = record(query.selectMany(['b', 'missing', 'a']));
    // Not in the requested list, so it must cause no emission.
    store.update('c', { n: 1 });
    store.update(({ id }) => id === 'a', { n: 1 });
    expect(lists.map((list) => list.map(({ id, n }) => id + n))).toEqual([
      ['b0', 'a0'],
      ['b0', 'a1'],
    ]);
  });
});
