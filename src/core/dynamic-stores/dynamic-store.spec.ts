/*
 * Checks how stores made on the spot are named, what outlives them and when they end. The tests
 * make a store, change it, destroy it and make another of the same name, whose state shows what
 * was kept. Sign-outs are played through StorageService, which has to be ready before the first
 * store is made.
 */
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestStorage } from '#platform/testing';
import { StorageService } from '../storage';
import { DynamicEntityStore } from './dynamic-entity-store';
import { DynamicStore } from './dynamic-store';
import type { DynamicStoreOptions } from './dynamic-store-options';

describe('dynamic stores', () => {
  // The host injects its Injector when the options carry none, hence the injection context.
  // Options are spread last, so a test can replace the initial state.
  const plain = (options: DynamicStoreOptions<{ n: number }>) =>
    TestBed.runInInjectionContext(() =>
      DynamicStore.createStore({ initialState: { n: 0 }, ...options }),
    );
  const entity = (options: DynamicStoreOptions<object>) =>
    TestBed.runInInjectionContext(() => DynamicEntityStore.createStore(options));

  beforeEach(async () => {
    TestBed.configureTestingModule({ providers: [provideTestStorage()] });
    await TestBed.inject(StorageService).ready();
  });

  it('refuse options that contradict each other, and are named by their lifetime', () => {
    expect(() => plain({ name: 'a', persistent: true, reentrant: true })).toThrow('cannot be both');
    expect(() => plain({ persistent: true })).toThrow('must specify a name.');
    expect(() => entity({ reentrant: true })).toThrow('must specify a name.');
    expect(plain({}).name).toMatch(/^dynamic-store-[\da-f-]{36}$/);
    // Trimming comes after the mark is put in front, so 'a ' loses its trailing space; a
    // persistent name gets no mark at all.
    expect(plain({ name: 'a ', reentrant: true }).name).toBe('dynamic-store-a');
    expect(plain({ name: ' a', persistent: true }).name).toBe('a');
  });

  // Columns are the lifetime, the plain store's n and the entity count after a second creation. A
  // reentrant entity store differs from a plain one: its destroy() deletes the remembered state,
  // so it returns with 0 entities.
  it.each([
    [{}, 0, 0],
    [{ reentrant: true }, 1, 0],
    [{ persistent: true }, 1, 1],
  ])('with %j come back with %i changes and %i entities', (lifetime, changes, entities) => {
    const create = () =>
      [plain({ name: 'a', ...lifetime }), entity({ name: 'b', ...lifetime })] as const;
    const [first, firstList] = create();
    first.update({ n: 1 });
    firstList.add({ id: 'x' });
    first.destroy();
    firstList.destroy();
    const [second, secondList] = create();
    expect([second.getValue().n, secondList.query.getCount()]).toEqual([changes, entities]);
  });

  it.each(['reentrant', 'persistent'])('forget a %s state on sign-out', async (lifetime) => {
    const create = () => plain({ name: 'a', [lifetime]: true });
    const gone = create();
    gone.update({ n: 1 });
    gone.destroy();
    const living = create();
    // The first sign-out meets a living store, which must fall back to its initial state.
    await TestBed.inject(StorageService).clear();
    expect(living.getValue().n).toBe(0);

    living.update({ n: 2 });
    living.destroy();
    // The second one meets only what the destroyed store left behind, so n must be 0 again instead
    // of 2.
    await TestBed.inject(StorageService).clear();
    expect(create().getValue().n).toBe(0);
  });

  // The state left by ada is spared when her sign-in expires. It stays at 1 if she claims it, and
  // is dropped to the initial 0 if ben does.
  it.each([
    ['ada', 1],
    ['ben', 0],
  ])('of a tournament outlive an expired sign-in of ada until %s signs in', async (next, n) => {
    const storage = TestBed.inject(StorageService);
    const create = () => plain({ name: 'tournament-add', reentrant: true });
    const first = create();
    first.update({ n: 1 });
    first.destroy();
    await storage.clear('ada');
    // Making and destroying a store in between must not use up the remembered state.
    create().destroy();
    expect(create().getValue().n).toBe(1);
    await storage.claimSpared(next);
    expect(create().getValue().n).toBe(n);
  });

  it('end with their owner', () => {
    const injector = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    // The injector is passed as an option, so this works outside an injection context and makes
    // that injector the owner. Destroying it destroys the store, which completes the query and
    // closes the subscription.
    const watching = DynamicStore.createStore({ injector }).query.select().subscribe();
    injector.destroy();
    expect(watching.closed).toBe(true);
  });
});
