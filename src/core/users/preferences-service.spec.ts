import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestDisk } from '#platform/testing';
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
import { UserService } from './user-service';

const READ = `GET /v1/users/${TEST_USER_ID}/preferences` as const;
const WRITE = `PUT /v1/users/${TEST_USER_ID}/preferences` as const;
const UNIT = 'location.displayUnit';

function copy(displayUnit: string, year: number): Preferences {
  const defaults = defaultPreferences();
  const location = { ...defaults.location, displayUnit };
  return { ...defaults, location, updated: `${year}-01-01T00:00:00.000Z` };
}

describe('PreferencesService', () => {
  let disk: TestDisk;
  let service: PreferencesService;
  const unit = () => service.preferences().location.displayUnit;
  const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

  function create(): void {
    TestBed.resetTestingModule().configureTestingModule({ providers: provideTestCore(disk) });
    service = TestBed.inject(PreferencesService);
  }

  beforeEach(async () => {
    vi.useFakeTimers({ now: new Date('2030-01-01') });
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    disk = new TestDisk();
    create();
    await pass();
  });

  afterEach(() => {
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
    expect(mockHttp.reply(WRITE, 'OK').body.filters.extra).toEqual(extra);
    await Promise.all(saves);

    create();
    await pass();
    mockHttp.fail('GET /v1/auth/refresh', 0);
    await pass();
    expect(service.preferences()).toMatchObject({ filters: { extra } });
  });

  it('applies changes made before the stored copy is back on top of it', async () => {
    void service.updatePreference(UNIT, 'km');
    await pass(2000);
    create();
    void service.updatePreference('decklistVisualMode', false);
    await pass();
    expect([unit(), service.preferences().decklistVisualMode]).toEqual(['km', false]);
  });

  it('takes the account’s copy at a sign-in whatever its age, and fills its gaps', async () => {
    void service.updatePreference(UNIT, 'leagues');
    const partial = { updated: '2020-01-01T00:00:00.000Z', location: { displayUnit: 'km' } };
    await signIn({ preferences: partial as Preferences });
    expect(service.preferences()).toEqual(copy('km', 2020));
  });

  it.each([
    [2021, 'leagues'],
    [2031, 'ells'],
  ])('after a renewal with a copy of %i has %s', async (year, expected) => {
    await signIn({ preferences: copy('km', 2020) });
    void service.updatePreference(UNIT, 'leagues');
    void TestBed.inject(AuthService).refresh();
    await pass();
    const account = testUser({ preferences: copy('ells', year) });
    mockHttp.reply('GET /v1/auth/refresh', signInReplyOf(account));
    await pass();
    expect(unit()).toBe(expected);
  });

  it.each([null, TEST_USER_ID])(
    'never sends a waiting write of %s to another account',
    async (id) => {
      if (id) await signIn();
      void service.updatePreference(UNIT, 'km');
      await TestBed.inject(AuthService).logout();
      await signIn({ id: OTHER_USER_ID });
      await pass(2000);
      expect(mockHttp.pending()).toEqual([]);
    },
  );

  it('has the defaults, not nothing, after a sign-out has cleared the stores', async () => {
    await signIn({ preferences: copy('km', 2020) });
    await TestBed.inject(AuthService).logout();
    expect(unit()).toBe('mi');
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
    mockHttp.reply(READ, copy('ells', 2031));
    await pass();
    expect(unit()).toBe('mi');
  });

  it('keeps an edit whose write fails, even on a device whose clock is behind', async () => {
    await signIn({ preferences: copy('km', 2040) });
    const saved = service.updatePreference(UNIT, 'leagues');
    await pass(2000);
    mockHttp.fail(WRITE);
    await expect(saved).rejects.toThrow('Status: 500');
    expect(unit()).toBe('leagues');
  });

  it('sends nothing for a save that changes nothing', async () => {
    await signIn();
    await service.savePreferences(structuredClone(service.preferences()));
    await pass(2000);
    expect(mockHttp.pending()).toEqual([]);
  });

  it('keeps one image cache mode for each feature, beside the other device settings', async () => {
    const users = TestBed.inject(UserService);
    users.setPwaInstallSnoozed();
    users.setImageCache({ features: ['decks_all', 'cards_none'] });
    users.updateImageCacheFeatures('decks', 'mine');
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
    expect(await Promise.all(answers)).toEqual([true, false, false, false]);
    expect(() => users.updateImageCacheFeatures('decks', 'some' as 'all')).toThrow('[decks_some]');
  });
});
