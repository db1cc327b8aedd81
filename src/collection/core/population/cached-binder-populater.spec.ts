/*
 * Feeds the populater from one stubbed source to check when a binder's card ages reach the cache.
 * The steps must keep their order: the cache lookup, the clearing if there is one, the stale list,
 * the fresh list and then the delay of the save.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import { CacheService } from '#core';
import { provideTestCore } from '#core/testing';
import { buildBinder } from '../testing';
import { BinderPopulater } from './binder-populater';
import { CachedBinderPopulater } from './cached-binder-populater';
import { CollectionCache } from './collection-cache';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each([true, false])(
  'notes the cards of a binder, unless signed out: %s',
  async (isSignedOut) => {
    // Both passes of the populater listen to this one subject. The first emission ends the stale
    // pass, and the second reaches the pass that saves.
    const loaded = new Subject();
    const populateList$ = () => loaded;
    TestBed.configureTestingModule({
      providers: [provideTestCore(), { provide: BinderPopulater, useValue: { populateList$ } }],
    });
    const binder = buildBinder([{ ...buildCard({ name: 'Shock' }), refId: 'a', quantity: 1 }]);
    TestBed.inject(CachedBinderPopulater).populateBinderCards$(binder).subscribe();
    await vi.advanceTimersByTimeAsync(100);
    // The cache is emptied at each sign-out.
    if (isSignedOut) await TestBed.inject(CacheService).clearAll();
    // First at once, and then once they are fresh.
    loaded.next([{ id: 'shock' }]);
    loaded.next([{ id: 'shock' }]);
    // Longer than the 500 ms for which a save is held back.
    await vi.advanceTimersByTimeAsync(1000);
    const cache = TestBed.inject(CollectionCache);
    const noted = await cache.retrieve(cache.getPopulationKey(binder.id));
    // `toEqual` passes over the saved `queried`, which is undefined here.
    expect(noted).toEqual(isSignedOut ? null : [{ id: 'shock' }]);
  },
);
