/*
 * Checks how the preferences on the device, the notes of unsent changes and the account's copy are
 * kept in step. The clock is fake and requests are answered by hand, so a delay ends only when
 * `pass` moves the time, and a request stays open until `mockHttp` replies or fails it. A write is
 * therefore played in steps: a change, 2000 ms of waiting, then `written`, which answers the read
 * and the PUT. Calling `create` again with the same disk acts as a restart.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestDisk } from '#platform/testing';
import { Objects } from '#util';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import {
  OTHER_USER_ID,
  provideTestCore,
  signIn,
  signInReplyOf,
  TEST_USER_ID,
  mockHttp,
  testUser,
} from '../testing';
import { defaultPreferences } from './default-preferences';
import type { Preferences } from './preferences';
import { PreferencesService } from './preferences-service';
import { UnsentPreferences } from './unsent-preferences';
import { UserService } from './user-service';

const READ = `GET /v1/users/${TEST_USER_ID}/preferences` as const;
const WRITE = `PUT /v1/users/${TEST_USER_ID}/preferences` as const;
const UNIT = 'location.displayUnit';

/**
 * The year alone decides which of two copies is later. The clock stands at 2030, so 2020 is the
 * past, while 2031 and 2040 are ahead of the device.
 */
function copy(displayUnit: string, year: number): Preferences {
  const defaults = defaultPreferences();
  const location = { ...defaults.location, displayUnit };
  return { ...defaults, location, updated: `${year}-01-01T00:00:00.000Z` };
}

describe('PreferencesService', () => {
  let disk: TestDisk;
  let service: PreferencesService;
  const unit = () => service.preferences().location.displayUnit;
  // Even with 0 ms this runs the timers that are due and lets waiting promises go on, which a
  // request needs before it can be answered.
  const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);
  /** Lets a due write read the account's copy, and gives what it then sends. */
  async function written(stored: object = {}): Promise<Preferences> {
    // The write must be due by now, because its read has to be open. The empty default has no
    // stamp, so it is never later than the device's copy, and what is sent is then the device's
    // own settings.
    mockHttp.reply(READ, stored);
    await pass();
    const { body } = mockHttp.reply(WRITE, 'OK');
    await pass();
    return body as Preferences;
  }

  function create(): void {
    TestBed.resetTestingModule().configureTestingModule({ providers: provideTestCore(disk) });
    service = TestBed.inject(PreferencesService);
  }

  beforeEach(async () => {
    // The timers are faked before `create`, since the service starts its first delays as soon as
    // it is made.
    vi.useFakeTimers({ now: new Date('2030-01-01') });
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    disk = new TestDisk();
    create();
    await pass();
  });

  afterEach(() => {
    // The notes are kept per user and outlive the injector, so leftovers would be laid over the
    // copies of the next test.
    for (const id of [TEST_USER_ID, OTHER_USER_ID]) TestBed.inject(UnsentPreferences).clear(id);
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('sends ten changes of one tick in one write, and keeps them over a restart offline', async () => {
    await signIn({ preferences: copy('km', 2020) });
    const extra = Object.fromEntries([...'abcdefghij'].map((key, index) => [key, index]));
    const saves = Object.entries(extra).map(([key, value]) =>
      service.updatePreference(`filters.extra.${key}`, value),
    );
    await pass(2000);
    expect((await written()).filters).toMatchObject({ extra });
    // The ten calls share one delayed write, so that single PUT settles all their promises.
    await Promise.all(saves);

    create();
    await pass();
    // Status 0 is a request without a connection, so the settings must come from what the device
    // has kept.
    mockHttp.fail('GET /v1/auth/refresh', 0);
    await pass();
    expect(service.preferences()).toMatchObject({ filters: { extra } });
  });

  it('applies changes made before the stored copy is back on top of it', async () => {
    void service.updatePreference(UNIT, 'km');
    await pass(2000);
    create();
    // Called before the start has finished, so the change is queued. Applied at once it would edit
    // the defaults, and the unit would end as "mi" instead of the stored "km".
    void service.updatePreference('decklistVisualMode', false);
    await pass();
    expect([unit(), service.preferences().decklistVisualMode]).toEqual(['km', false]);
  });

  it('takes the account’s copy at a sign-in whatever its age, and fills its gaps', async () => {
    // Nobody is signed in, so the change is not noted for any account, and the copy that the
    // sign-in brings replaces it.
    void service.updatePreference(UNIT, 'leagues');
    const partial = { updated: '2020-01-01T00:00:00.000Z', location: { displayUnit: 'km' } };
    await signIn({ preferences: partial as Preferences });
    expect(service.preferences()).toEqual(copy('km', 2020));
  });

  it('changes only its own settings in a copy that was changed elsewhere', async () => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference('decklistVisualMode', false);
    // The whole object is passed, but only what differs from the current copy is noted. The unit
    // is not among it, so the "ells" set elsewhere can stand.
    void service.savePreferences({ ...service.preferences(), eventDetailsShowMap: false });
    await pass(2000);
    const sent = await written(copy('ells', 2031));
    const changed = { decklistVisualMode: false, eventDetailsShowMap: false };
    expect(sent).toMatchObject({ ...changed, location: { displayUnit: 'ells' } });
    // The clock says 2030, yet the new stamp has to be later than the 2031 copy it replaces, or a
    // device holding that copy would not take this one as newer.
    expect(sent.updated > copy('ells', 2031).updated).toBe(true);
    expect([unit(), service.preferences().decklistVisualMode]).toEqual(['ells', false]);
  });

  it('ignores a copy of the account from before its own last write', async () => {
    await signIn({ preferences: copy('km', 2020) });
    const change = async (value: string) => {
      void service.updatePreference(UNIT, value);
      await pass(2000);
      return written();
    };
    const first = await change('leagues');
    await signIn({ preferences: first });
    await change('ells');
    // The second write has given the device's copy a later stamp than `first` bears, so "leagues"
    // must not come back.
    await signIn({ preferences: first });
    expect(unit()).toBe('ells');
  });

  it('merges a list of tags with the account’s', async () => {
    const tags = (...names: string[]) => names.map((name) => ({ name }));
    const stored = (year: number, ...names: string[]) =>
      Objects.set(copy('km', year), 'filters.decks.tags', tags(...names));
    await signIn({ preferences: stored(2020, 'burn', 'elves') });
    void service.updatePreference('filters.decks.tags', tags('elves', 'zoo'));
    await pass(2000);
    // Against the list last known here, "burn" was removed and "zoo" added. The account's "burn"
    // is therefore dropped, its new "control" stays, "elves" is unchanged, and the result is
    // sorted by name.
    const sent = await written(stored(2021, 'burn', 'control', 'elves'));
    expect(sent.filters.decks.tags).toEqual(tags('control', 'elves', 'zoo'));
  });

  it('sends a tag filter that was switched as a whole after another device had changed a tag', async () => {
    const path = 'filters.decks.tags';
    const tag = (fields: object) => [{ name: 'burn', enabled: true, color: '#000', ...fields }];
    const stored = (year: number, tags: object[]) => Objects.set(copy('km', year), path, tags);
    await signIn({ preferences: stored(2020, tag({})) });
    void service.updatePreference(path, tag({ enabled: false, switched: '2021-03-01' }));
    await pass(2000);
    // The account's entry was updated in February and the one here never, so the account's colour
    // wins. The switch in March is later than that update, so `enabled` is still taken from here.
    const sent = await written(stored(2021, tag({ color: '#fff', updated: '2021-02-01' })));
    expect(sent.filters.decks.tags).toMatchObject([{ enabled: false, color: '#fff' }]);
  });

  it('lays what is unsent over a later copy, and sends the result', async () => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference(UNIT, 'leagues');
    await pass(2000);
    // The write stops at its read, and the change stays noted as unsent.
    mockHttp.fail(READ, 0);
    void TestBed.inject(AuthService).refresh();
    await pass();
    const account = testUser({ preferences: { ...copy('ells', 2031), decklistVisualMode: false } });
    mockHttp.reply('GET /v1/auth/refresh', signInReplyOf(account));
    await pass();
    // The 2031 copy is later and becomes the base, which brings the changed visual mode. The
    // unsent unit is laid over it.
    expect([unit(), service.preferences().decklistVisualMode]).toEqual(['leagues', false]);

    // Coming online only requests a write, so the usual 2000 ms still have to pass.
    window.dispatchEvent(new Event('online'));
    await pass(2000);
    expect((await written(account.preferences)).location.displayUnit).toBe('leagues');
    expect(TestBed.inject(UnsentPreferences).of(TEST_USER_ID)).toEqual({});
  });

  it('sends at the next start what two tabs changed offline, one of them just before closing', async () => {
    await signIn({ preferences: copy('km', 2020) });
    const staleDisk = disk;
    // As the first version to keep unsent changes stored them.
    const changes = { [UNIT]: { value: 'leagues', before: 'km' } };
    // This form has the user's id inside the value, under one key for all, while the present key
    // ends in the id.
    const unsent = JSON.stringify({ userId: TEST_USER_ID, changes });
    localStorage.setItem('quivane_unsent_preferences', unsent);
    disk = new TestDisk();
    create();
    await pass();
    // No time passes after this call, as when a tab is closed. The change survives because it is
    // noted before the call returns.
    void service.updatePreference('decklistVisualMode', false);

    // This disk has seen neither change, so both must come from the notes.
    disk = staleDisk;
    create();
    await pass(2000);
    mockHttp.fail('GET /v1/auth/refresh', 0);
    expect(await written(copy('km', 2020))).toMatchObject({
      decklistVisualMode: false,
      location: { displayUnit: 'leagues' },
    });
  });

  it('follows a change in another tab at once, and leaves the sending to that', async () => {
    await signIn({ preferences: copy('km', 2020) });
    const change = { before: 'km', value: 'leagues' };
    TestBed.inject(UnsentPreferences).add(TEST_USER_ID, { [UNIT]: change });
    // A browser sends this event only to the other tabs, so the test has to dispatch it itself.
    // The service answers by laying the notes over its copy, without requesting a write.
    window.dispatchEvent(
      new StorageEvent('storage', { key: `quivane_unsent_preferences/${TEST_USER_ID}` }),
    );
    expect(unit()).toBe('leagues');
  });

  it('sends a waiting write before a sign-out, and nothing to the next account', async () => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference(UNIT, 'leagues');
    const signedOut = TestBed.inject(AuthService).logout();
    // No 2000 ms are needed here: the sign-out sends at once instead of waiting for the delay.
    await pass();
    expect((await written(copy('km', 2020))).location.displayUnit).toBe('leagues');
    await signedOut;

    // Made while signed out, so it is noted for no account and the next user's write finds nothing
    // to send.
    void service.updatePreference(UNIT, 'ells');
    await signIn({ id: OTHER_USER_ID });
    await pass(2000);
    expect(mockHttp.pending()).toEqual([]);
  });

  it('signs out soon without an answer, and keeps nothing of the user', async () => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference(UNIT, 'leagues');
    void TestBed.inject(AuthService).logout();
    // The read is left open. The sign-out waits for it at most 4000 ms, then clears the user's
    // notes.
    await pass(5000);
    expect(TestBed.inject(AuthService).getUser()).toBeNull();
    expect(JSON.stringify(localStorage)).not.toContain('leagues');
  });

  it('keeps what an expired sign-in left unsent for the same account only', async () => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference(UNIT, 'leagues');
    // Unlike an ordinary sign-out, a forced one leaves the notes in place, so the next sign-in
    // lays "leagues" over the account's "km".
    await TestBed.inject(AuthService).logout({ forced: true });
    await signIn({ preferences: copy('km', 2020) });
    expect(unit()).toBe('leagues');
    await TestBed.inject(AuthService).logout({ forced: true });
    await signIn({ id: OTHER_USER_ID });
    expect(unit()).toBe('mi');
    void service.updatePreference(UNIT, 'ells');
    // This ordinary sign-out clears the notes of the second account only, so those of the first
    // are still there below.
    const signedOut = TestBed.inject(AuthService).logout();
    await pass(5000);
    await signedOut;
    await signIn({ preferences: copy('km', 2020) });
    expect(unit()).toBe('leagues');
  });

  it('has the defaults, not nothing, after a sign-out has cleared the stores', async () => {
    await signIn({ preferences: copy('km', 2020) });
    await TestBed.inject(AuthService).logout();
    expect(unit()).toBe('mi');
    // Clearing leaves the store without preferences, and the service answers that by putting the
    // defaults back.
    await TestBed.inject(StorageService).clear();
    expect(await firstValueFrom(service.rawPreferences$)).toEqual(defaultPreferences());
  });

  it.each([
    [2019, 'km'],
    [2021, 'ells'],
  ])(
    'after reading a server copy of %i has %s, and writes nothing back',
    async (year, expected) => {
      await signIn({ preferences: copy('km', 2020) });
      // The first read comes 500 ms after the start plus the 5000 ms delay of a read. The device
      // holds a copy from 2020, so one from 2019 is refused and one from 2021 taken.
      await pass(5500);
      mockHttp.reply(READ, copy('ells', year));
      await service.ready();
      await pass(2000);
      expect([unit(), mockHttp.pending()]).toEqual([expected, []]);
    },
  );

  it('drops a server copy that arrives after its user has left', async () => {
    await signIn();
    await pass(5500);
    await signIn({ id: OTHER_USER_ID });
    // The copy is later than the one on the device, so only the change of session since the
    // request keeps it out.
    mockHttp.reply(READ, copy('ells', 2031));
    await pass();
    expect(unit()).toBe('mi');
  });

  it('keeps an edit whose write fails, even on a device whose clock is behind', async () => {
    // The account's stamp is ten years ahead of the clock. An edit keeps that stamp until it is
    // sent, so the same copy read back is not later and can't undo it.
    await signIn({ preferences: copy('km', 2040) });
    const saved = service.updatePreference(UNIT, 'leagues');
    await pass(2000);
    mockHttp.reply(READ, copy('km', 2040));
    await pass();
    mockHttp.fail(WRITE);
    await expect(saved).rejects.toThrow('Status: 500');
    expect(unit()).toBe('leagues');
  });

  it('sends nothing for a save that changes nothing', async () => {
    await signIn();
    // The clone is a different object with equal content. The save ends before it asks for a
    // write, so this resolves without any time passing.
    await service.savePreferences(structuredClone(service.preferences()));
    await pass(2000);
    expect(mockHttp.pending()).toEqual([]);
  });

  it('keeps one image cache mode for each feature, beside the other device settings', async () => {
    const users = TestBed.inject(UserService);
    users.setPwaInstallSnoozed();
    users.setImageCache({ features: ['decks_all', 'cards_none'] });
    users.updateImageCacheFeatures('decks', 'mine');
    // The new mode replaces "decks_all" in its place and leaves the entry for cards alone. The
    // snooze lasts five days, and can be compared exactly because the clock stands still.
    expect(users.query.getValue().settings).toEqual({
      imageCache: { features: ['decks_mine', 'cards_none'] },
      pwa: { installDeclined: false, installSnoozed: Date.now() + 432_000_000 },
    });
    const answers = [
      users.query.selectImageCacheEnabled('decks'),
      users.query.selectImageCacheEnabled('decks', { modes: ['all'] }),
      users.query.selectImageCacheEnabled('cards'),
      users.query.selectImageCacheEnabled('binders'),
    ].map((enabled$) => firstValueFrom(enabled$));
    // In order: decks have a mode other than none, their mode "mine" is not among those asked for,
    // cards are set to none, and binders have no entry.
    expect(await Promise.all(answers)).toEqual([true, false, false, false]);
    // The cast gets a wrong mode past the type check, to reach the check at run time.
    expect(() => users.updateImageCacheFeatures('decks', 'some' as 'all')).toThrow('[decks_some]');
  });
});
