/*
 * Checks how the decks store cleans what is put into it and what `DecksQuery` then emits, and
 * tests the orders of `DeckSort` on a plain list. The query tests subscribe through `watch` before
 * they change the store or sign in, then compare the complete series of values. A needless repeat
 * therefore fails a test just as a wrong value does.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import {
  OTHER_USER_ID,
  provideTestCore,
  provideTestPlatform,
  signIn,
  TEST_USER_ID,
} from '#core/testing';
import type { Deck } from '../records';
import { buildDeck, buildEntry, buildPopulatedEntry, buildSavedDeck } from '../testing';
import { DeckSort } from './deck-sort';
import { DecksQuery } from './decks-query';
import type { DecksUI } from './decks-state';
import { DecksStore } from './decks-store';

describe('the decks store and its query', () => {
  let store: DecksStore;
  let query: DecksQuery;

  // The returned array keeps growing while the test runs, so it has to be compared after the last
  // change.
  function watch<T>(stream$: Observable<T>): T[] {
    const values: T[] = [];
    const subscription = stream$.subscribe((value) => values.push(value));
    onTestFinished(() => subscription.unsubscribe());
    return values;
  }

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform()] });
    store = TestBed.inject(DecksStore);
    query = TestBed.inject(DecksQuery);
  });

  it('reads settings of an older layout, and lets the user choose "visual" again', async () => {
    const older = {
      displayMode: 'visual',
      groupByMode: 'cost',
      sortMode: 'gone',
      searchDisplayMode: 'stacks',
    };
    // Replaces the settings as a whole, which leaves them without a `version`, as an older layout
    // has them.
    store.update({ ui: older as unknown as DecksUI });
    const [modes, formats] = [watch(query.selectDisplayMode$), watch(query.selectDefaultFormat$)];
    const settings: Observable<unknown>[] = [
      query.selectGroupByMode$,
      query.selectDeckSortMode$,
      query.selectSearchDisplayMode$,
      query.selectDisplayProblems$,
      query.selectCollectionSearchMode$,
    ];
    // "cost" is renamed, "gone" and "stacks" are not allowed for their settings and give way to
    // the defaults, and the last two were never stored.
    expect(await Promise.all(settings.map((setting$) => firstValueFrom(setting$)))).toEqual([
      'mana value',
      'name: a-z',
      'default',
      true,
      'disabled',
    ]);

    store.updateUI({ defaultFormat: 'pauper' });
    // Writing an unrelated setting stores the migrated ones with it. From version 1 on, "visual"
    // is the user's own choice and is no longer turned into "stacks".
    expect(store.getValue().ui).toMatchObject({ displayMode: 'stacks', version: 1 });
    store.updateUI({ displayMode: 'visual' });
    expect([modes, formats]).toEqual([['stacks', 'visual'], ['pauper']]);
  });

  it('lists the user’s decks by their state, and follows a sign-in', async () => {
    const main = [buildEntry('Opt', 4)];
    // Only "ownerless" adds to the total: 4 main and 4 sideboard cards make 8, while the 4 in
    // `maybe` do not count. "own" has no inventory enabled, and "deleted" is on its way out.
    store.put([
      buildDeck({ id: 'ownerless', inventoryEnabled: true, main, sb: main, maybe: main }),
      buildSavedDeck(TEST_USER_ID, { id: 'own', main }),
      buildSavedDeck(TEST_USER_ID, { id: 'deleted', inventoryEnabled: true, main }),
      buildSavedDeck(OTHER_USER_ID, { id: 'foreign' }),
    ]);
    store.ui.update(['own', 'foreign'], { syncState: 'SYNCED' });
    store.updateDeckUI('deleted', { syncState: 'DELETING' });
    const [active, syncable] = [watch(query.selectActiveDecks$), watch(query.selectSyncableDecks$)];
    const totals = watch(query.selectTotalCardCount$);

    await signIn();
    // A change to the UI record alone must not make the lists emit again.
    store.updateDeckUI('own', { editing: true });
    const ids = (lists: Deck[][]) => lists.map((decks) => decks.map(({ id }) => id));
    expect(ids(active)).toEqual([['ownerless'], ['ownerless', 'own']]);
    // The deck being deleted is still to be synced, since the server has to learn of it. The
    // ownerless one is not.
    expect(ids(syncable)).toEqual([[], ['own', 'deleted']]);
    expect(totals).toEqual([8]);
  });

  it('stores no empty entry and no card fields, and keeps the lists that stay the same', () => {
    const opt = buildEntry('Opt');
    store.put({ id: 'deck', main: [opt, buildEntry('Gone', 0)], sb: [opt] } as Deck);
    const before = query.getEntity('deck');
    expect(before).toEqual({ id: 'deck', main: [opt], sb: [opt], command: [], maybe: [] });

    const populated = buildPopulatedEntry(
      buildCard({ name: 'Shock', foil: true, nonfoil: true }),
      2,
    );
    // The populated entry is cut down to the stored fields and the negative one dropped. The
    // sideboard is an equal copy, so the store keeps the old array, which `toBe` checks by
    // identity.
    store.update('deck', { main: [populated, buildEntry('Owed', -1)], sb: [{ ...opt }] });
    expect(query.getEntity('deck')?.main).toStrictEqual([buildEntry('Shock', 2)]);
    expect(query.getEntity('deck')?.sb).toBe(before?.sb);
  });

  it('follows one card of a zone, and nothing else', () => {
    const [opt, shock] = [buildEntry('Opt'), buildEntry('Shock')];
    const seen = watch(query.selectCardByZoneAndOracleId('deck', 'sb', opt.oracle_id));
    store.put(buildDeck({ sb: [opt] }));
    // Adds another card to the same zone, which must not produce a third value.
    store.update('deck', { sb: [opt, shock] });
    expect(seen).toEqual([undefined, { ...opt, zone: 'sb' }]);
  });
});

describe('DeckSort', () => {
  // "b" and "c" have the same name but for case: "name: a-z" settles that by id, "name: z-a"
  // leaves them in the order given here. Without a date, "b" counts as the oldest.
  const decks = [
    { id: 'd', name: 'deck 10', format: 'modern', updated: '2024-01-02', details: { rating: 10 } },
    { id: 'c', name: 'Deck 9', format: 'modern', updated: '2024-01-03', details: { rating: 9 } },
    { id: 'b', name: 'deck 9', format: 'vintage' },
    { id: 'a', updated: '2024-01-01' },
  ];

  it.each([
    ['name: a-z', 'bcda'],
    ['name: z-a', 'adcb'],
    ['format: a-z', 'cdab'],
    ['rating', 'dcab'],
    ['oldest', 'badc'],
    ['anything else', 'cdab'],
  ])('sorts by %s', (mode, order) => {
    expect(
      DeckSort.sort(decks, mode)
        .map(({ id }) => id)
        .join(''),
    ).toBe(order);
  });
});
