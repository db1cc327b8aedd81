/*
 * Runs the deck tags against a started DecksService, with fake overlays for menus and alerts and a
 * fake clock. The first group feeds filters written as short text to the service and reads the
 * stored list back in the same notation. The second tags decks in the store and checks what was
 * written, committed or refused. The third fills the account's preferences first and checks which
 * side wins when the two lists meet; what waits for time there happens when `pass` moves the
 * clock.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AuthService, PreferencesService, StorageService } from '#core';
import { OTHER_USER_ID, signIn, TEST_USER_ID } from '#core/testing';
import { FakeOverlays } from '#ui/testing';
import type { Deck } from '../records';
import type { DecksService } from '../service';
import type { TagPref } from '../stored-lists';
import { buildSavedDeck, startDecks } from '../testing';
import { DeckTagsService } from './deck-tags-service';

/**
 * One second apart, to give sorting by `updated` a definite order. Both lie before the present, so
 * a change stamped during a test is the later one.
 */
const [EARLIER, LATER] = ['2024-01-01T00:00:00.000Z', '2024-01-01T00:00:01.000Z'];

let decks: DecksService;
let tags: DeckTagsService;
let overlays: FakeOverlays;

/**
 * With 0 the clock stands still, but due timers and settled promises still get their turn.
 */
const pass = (millis = 0) => vi.advanceTimersByTimeAsync(millis);
const tagsOf = (id: string) => decks.query.getEntity(id)?.tags;
const own = (id: string, fields: Partial<Deck>) => buildSavedDeck(TEST_USER_ID, { id, ...fields });
const pref = (name: string, fields?: Partial<TagPref>): TagPref => ({
  ...{ name, count: 1, enabled: true, color: '#fff', bgcolor: '#000' },
  ...fields,
});
/** "burn, -cheap" has burn selected and cheap not. */
const prefsOf = (text: string) =>
  text.split(', ').map((word) => pref(word.replace(/^-/, ''), { enabled: !word.startsWith('-') }));
/**
 * The reverse of `prefsOf`. It keeps the order of the stored list, so an expectation checks the
 * sorting along with the flags.
 */
const flags = () =>
  tags
    .getAll()
    .map(({ name, enabled }) => (enabled ? name : `-${name}`))
    .join(', ');

function store(...list: Deck[]): Deck[] {
  decks.storeDecks(list);
  return list;
}

beforeEach(async () => {
  overlays = new FakeOverlays();
  ({ decks } = await startDecks({ providers: [overlays.provider] }));
  // Comes after the awaited start, as a timer in there would otherwise wait on a clock that nobody
  // moves, and before the service is created, so that its own timers run on the fake one.
  vi.useFakeTimers();
  tags = TestBed.inject(DeckTagsService);
  await pass();
});
afterEach(() => void vi.useRealTimers());

describe('the tag filter', () => {
  const ALL = 'require all selected, burn, cheap, modern, pauper';

  // A format counts as something carried, so 'not tagged' shows a deck that has neither format nor
  // tags. With 'inventory only' selected as well, that bare deck fails at the inventory check,
  // before its lack of tags is looked at.
  it.each<[string, Partial<Deck>, boolean]>([
    ['modern', { format: 'Modern' }, true],
    ['-modern', { format: 'modern' }, false],
    ['modern', { format: 'modern', tags: ['archived'] }, false],
    ['archived, modern', { format: 'modern', tags: [' Archived'] }, true],
    ['archived, modern', { format: 'modern' }, false],
    ['archived, not tagged', { tags: ['archived'] }, false],
    ['inventory only, modern', { format: 'modern' }, false],
    ['inventory only', { format: 'modern', inventoryEnabled: true }, true],
    ['not tagged', {}, true],
    ['not tagged', { tags: ['burn'] }, false],
    ['not tagged, inventory only', {}, false],
    [ALL, { format: 'modern', tags: ['burn', 'cheap'] }, true],
    [ALL, { format: 'modern', tags: ['burn'] }, false],
    [ALL, { format: 'legacy', tags: ['burn', 'cheap'] }, false],
    ['require all selected, burn', { format: 'legacy', tags: ['burn'] }, true],
    ['require all selected, not tagged', { format: 'legacy' }, false],
  ])('with [%s] lets %j pass: %s', (selected, deck, passes) => {
    expect(tags.isVisible(deck, { population: prefsOf(selected) })).toBe(passes);
  });

  // Archived and the mode are left out of the names. In the fourth row burn and modern are on,
  // cheap and 'not tagged' off: at two against two the selected ones are named. In the sixth it is
  // two against one, and the one left out is named.
  it.each([
    ['-archived, burn, -require all selected', 'active decks.', false],
    ['archived, burn', 'archived decks.', true],
    ['-burn', 'active decks. No tags or formats selected.', true],
    ['burn, -cheap, modern, -not tagged', "active decks matching any of 'burn, modern'.", true],
    ['burn, -cheap, require all selected', "active decks matching ALL of 'burn'.", true],
    ['burn, modern, -not tagged', 'active decks  except not tagged.', false],
    ['burn, modern, require all selected, -x', 'active decks  matching ALL selected tags.', true],
  ])('sums up [%s]', (list, sentence, isActive) => {
    expect(tags.getFilterDescription(prefsOf(list))).toBe(`Showing ${sentence}`);
    expect(tags.getFiltersActive(prefsOf(list))).toBe(isActive);
  });

  it('switches the whole list', () => {
    tags.saveAll(prefsOf('-archived, burn, -inventory only, require all selected'));
    // Narrowing tags keep their state when the rest is hidden, so 'require all selected' stays on
    // here. Showing all tags turns it off.
    tags.hideAllTags();
    expect(flags()).toBe('-archived, -burn, -inventory only, require all selected');
    tags.showArchivedTags();
    tags.showAllTags();
    expect(flags()).toBe('archived, burn, inventory only, -require all selected');
    tags.resetDefaults();
    expect(flags()).toBe('-archived, burn, -inventory only, -require all selected');
  });

  it('recounts, keeping what was chosen and dropping what nobody carries', () => {
    tags.saveAll(prefsOf('-burn, gone, inventory only'));
    // Both spellings of burn count as one tag. The name 'constructor' is also a property that
    // plain objects inherit, so a careless lookup by name would find a function instead of
    // nothing.
    tags.updateTagsPrefs([
      { format: 'modern', tags: ['Burn', 'constructor'] },
      { tags: ['burn'] },
      {},
    ]);
    expect(flags()).toBe(
      '-archived, -burn, constructor, modern, not tagged, -require all selected',
    );
    // In the order of the names above: archived 0, burn 2, one each for constructor, modern and
    // the deck without tags, and -1 for the mode.
    expect(tags.getAll().map(({ count }) => count)).toEqual([0, 2, 1, 1, 1, -1]);
    expect(['burn', 'constructor', 'modern'].map((name) => tags.getTagBgColor(name))).toEqual([
      '#000',
      '#333333',
      '#F2F2F2',
    ]);
  });

  it('keeps a deck in sight whose format alone changes', async () => {
    let active: TagPref[] = [];
    const subscription = tags.getActiveTags$().subscribe((prefs) => (active = prefs));
    store(own('a', {}));
    // Without an emission for the new format, `active` would lack legacy, and the deck would carry
    // nothing that is selected.
    decks.updateDeck({ id: 'a', format: 'legacy' });
    tags.updateTagsPrefs(await firstValueFrom(tags.getPopulation$()));
    expect(tags.isVisible(decks.query.getEntity('a'), { population: active })).toBe(true);
    subscription.unsubscribe();
  });

  it("lists the user's own tags in the order of their alphabet and numbers", async () => {
    store(own('a', { tags: ['турнир', 'лига 10', 'ёлка', 'лига 9'] }));
    const listed = await firstValueFrom(tags.getActiveCustomTags$());
    // Order by character codes would put ё after т, and 10 before 9.
    expect(listed.map(({ name }) => name)).toEqual(['ёлка', 'лига 9', 'лига 10', 'турнир']);
  });

  it('offers the latest own tags that a deck lacks', () => {
    const at = (name: string, updated?: Date | string) => pref(name, { updated });
    tags.saveAll([at('a'), at('b', EARLIER), at('c', new Date(LATER)), at('d', LATER), at('e')]);
    tags.markTagRecentlyUsed('modern');
    const recent = (limit?: number) =>
      tags.getRecentTags({ tags: ['d'] }, { limit }).map(({ name }) => name);
    // Modern was used last but is a format, and d is on the deck. Of a and e, both without a date,
    // a comes first and fills the third place. A limit of -1 gives nothing, where a bare slice to
    // -1 would drop just the last.
    expect([recent(), recent(0), recent(-1)]).toEqual([['c', 'b', 'a'], [], []]);
  });
});

describe('tagging decks', () => {
  it('formats the name, and skips formats and the decks of others', async () => {
    const list = store(
      own('a', { tags: ['Old', 'legacy'] }),
      own('b', {}),
      buildSavedDeck(OTHER_USER_ID),
    );
    expect(tags.addTag(list, 'Modern')).toEqual([]);
    // The deck's own 'legacy' goes as well: names of formats are filtered out of the tags before
    // they are written back.
    expect(tags.addTag(list[0], ' Burn ')).toMatchObject([{ tags: ['old', 'burn'] }]);
    expect(tags.getTag('burn')).toMatchObject({ enabled: false, updated: expect.any(String) });

    // The list is stale by now, and must not take "burn" away.
    await tags.toggleTags(list, 'new');
    expect(['a', 'b', 'deck'].map(tagsOf)).toEqual([['old', 'burn', 'new'], ['new'], []]);
    // One carrier is enough for the toggle to remove: a has burn and loses it, and b does not gain
    // it.
    await tags.toggleTags(list, 'burn');
    expect(['a', 'b'].map(tagsOf)).toEqual([['old', 'new'], ['new']]);
  });

  it('renames with the colours, and commits the decks that had no other edits', () => {
    const list = store(
      own('a', { tags: ['burn'] }),
      own('both', { tags: ['aggro', 'burn'] }),
      own('edited', { tags: ['burn'] }),
      own('without', {}),
    );
    // The edit has to precede the renaming, which notes the decks with open edits before it
    // touches any.
    decks.updateDeck({ id: 'edited', name: 'Not ready' });
    const changed = tags.renameTag(list, pref('burn', { color: '#f00' }), ' Aggro');
    // Deck 'both' loses burn and already has aggro, so it ends with one aggro and still counts as
    // changed. The fourth deck had no burn and is not given back.
    expect(changed.map((deck) => deck.tags)).toEqual([['aggro'], ['aggro'], ['aggro']]);
    expect(tags.getTagColor('aggro')).toBe('#f00');
    expect(list.map(({ id }) => `${decks.query.getSyncState(id)} ${decks.isDirty(id)}`)).toEqual([
      'DIRTY false',
      'DIRTY false',
      'SYNCED true',
      'SYNCED false',
    ]);
  });

  it('commits a deletion, and lets a page that recounts have the last word', () => {
    const list = store(own('a', { tags: ['burn'] }));
    // Stands for an open page that counts anew at each emission, so the flags below show what its
    // recount left.
    const page = tags.getPopulation$().subscribe((all) => tags.updateTagsPrefs(all));
    expect(tags.deleteTag(list, pref('burn'))).toMatchObject([{ tags: [] }]);
    expect(decks.query.getSyncState('a')).toBe('DIRTY');
    expect(flags()).not.toContain('burn');
    page.unsubscribe();
  });

  // Empty, one character above the limit of 19, a built-in tag once formatted, and a format. The
  // check comes before any deck is edited.
  it.each(['', 'x'.repeat(20), 'Archived', 'pauper'])('refuses the new name "%s"', async (name) => {
    expect(tags.renameTag(store(own('a', { tags: ['burn'] })), pref('burn'), name)).toEqual([]);
    expect((await overlays.top('alert')).message).toMatch(/^Could not rename tag/);
    expect(tagsOf('a')).toEqual(['burn']);
  });

  it('asks for a deletion only once it is confirmed, and never for that of a format', async () => {
    await tags.showTagMenu(pref('modern'));
    expect((await overlays.top('actionSheet')).labels).toEqual(['Change color', 'Cancel']);

    const asked: string[] = [];
    tags.onRequestDeletion.subscribe(({ name }) => asked.push(name));
    // 'kept' is declined in the alert and must not appear in `asked`.
    for (const [name, answer] of [
      ['kept', 'Cancel'],
      ['burn', 'Yes'],
    ] as const) {
      await tags.showTagMenu(pref(name));
      await (await overlays.top('actionSheet')).press('Delete tag');
      await pass(300);
      await (await overlays.top('alert')).press(answer);
      await pass();
    }
    expect(asked).toEqual(['burn']);
  });
});

describe("the tags in the user's preferences", () => {
  const red = pref('burn', { bgcolor: '#f00', enabled: false, count: 9, updated: LATER });
  const blue = pref('control', { bgcolor: '#00f', updated: LATER });
  const preferences = () => TestBed.inject(PreferencesService);
  const inAccount = () =>
    Object.fromEntries(
      (preferences().preferences().filters.decks.tags as TagPref[]).map((one) => [
        one.name,
        one.bgcolor,
      ]),
    );

  beforeEach(async () => {
    void preferences().updatePreference('filters.decks.tags', [red, blue]);
    await pass(2100);
  });

  it('keep their colours on a device where the decks arrive later, and only some at first', async () => {
    tags.updateTagsPrefs(store(own('a', { tags: ['burn'] })));
    // The colour, flag and stamp come from the account, the count from the decks at hand: 1, not
    // 9.
    expect(tags.getTag('burn')).toEqual({ ...red, count: 1 });

    void preferences().updatePreference('filters.decks.showManaCosts', false);
    await pass(2000);
    // No deck here has carried control yet, which must not pass for a deletion. The other
    // preference was changed in the meantime and must survive the writing of the tags.
    expect(inAccount()).toMatchObject({ burn: '#f00', control: '#00f', modern: '#F2F2F2' });
    expect(preferences().preferences().filters.decks.showManaCosts).toBe(false);

    tags.addTag(decks.query.getAll(), 'control');
    expect(tags.getTagBgColor('control')).toBe('#00f');
  });

  it('yield to a later change here, and lose a tag that was deleted here', async () => {
    tags.updateTagsPrefs(store(own('a', { tags: ['burn', 'control'] })));
    tags.save({ ...tags.getTag('burn'), bgcolor: '#0f0' });
    // Unlike in the test above, control was listed here before it went, so the account has to lose
    // it.
    tags.deleteTag(decks.query.getAll(), blue);
    tags.updateTagsPrefs(decks.query.getAll());
    await pass(2000);
    expect(inAccount()).toMatchObject({ burn: '#0f0' });
    expect(inAccount()).not.toHaveProperty('control');
  });

  it('yield to a later change here also if they were set where the clock is fast', async () => {
    // Thirty days ahead of this clock. A stamp of the plain present would lose to it, so a saved
    // change has to be dated after the one it replaces.
    const updated = new Date(Date.now() + 30 * 86_400_000).toISOString();
    void preferences().updatePreference('filters.decks.tags', [{ ...red, updated }]);
    await pass(2100);
    tags.updateTagsPrefs(store(own('a', { tags: ['burn'] })));
    tags.save(pref('burn', { bgcolor: '#0f0' }));
    await pass(2000);
    expect(inAccount()).toMatchObject({ burn: '#0f0' });
  });

  it('take a filter that was switched as a whole to another device, and leave its colours', async () => {
    tags.updateTagsPrefs(store(own('a', { tags: ['burn', 'control'] })));
    const elsewhere = [pref('burn', { bgcolor: '#0f0', updated: new Date() }), pref('control')];
    const merged = () => tags.mergeLatest(elsewhere, tags.getAll());
    // Puts the switch one millisecond after burn's change elsewhere. The later flag then wins,
    // while the colour from the other list stays.
    await pass(1);
    tags.hideAllTags();
    expect(merged()).toMatchObject([{ enabled: false, bgcolor: '#0f0' }, { enabled: false }]);
    tags.resetDefaults();
    expect(merged()).toMatchObject([{ enabled: true, bgcolor: '#0f0' }, { enabled: true }]);

    tags.enable(tags.getTag('burn'), false);
    expect(merged()).toMatchObject([{ enabled: false }, { enabled: true }]);
  });

  it('never reach the next user, whose own are written', async () => {
    tags.save(pref('secret'));
    // The user leaves before the clock has moved, while the tag is still waiting to be written to
    // the account.
    TestBed.inject(AuthService).removeAuthenticated();
    void TestBed.inject(StorageService).clear();
    await signIn({ id: OTHER_USER_ID });
    await pass(5000);
    expect(inAccount()).toEqual({});
    tags.save(pref('theirs'));
    await pass(2000);
    expect(inAccount()).toEqual({ theirs: '#000' });
  });
});
