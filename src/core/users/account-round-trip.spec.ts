/*
 * Runs the account services against a back end that the suite starts itself, so client and server
 * are checked together. One back end serves all the tests, so what one registers is still there
 * for the next. `start()` plays a device: each call resets the TestBed and gives it new storage,
 * and services must be injected again afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { buildBulkCard, TestBackend } from '#backend/testing';
import { provideTestStorage } from '#platform/testing';
import { httpStatusOf, QvApiModule } from '../api';
import { AuthModule, AuthService } from '../auth';
import { forgetUserAfterTest } from '../testing';
import { LegacyUserService } from './legacy-user-service';
import { PreferencesService } from './preferences-service';
import { PushTokenClient } from './push-token-client';
import { UsersClient } from './users-client';
import { LegacyUsersModule } from './users-module';

const PASSWORD = 'a long password';
const ADMIN = 'admin@example.org';

describe('the account’s clients and the local back end', { timeout: 60_000 }, () => {
  let backend: TestBackend;

  /** A device with an empty disk. */
  async function start(): Promise<AuthService> {
    const legacy = { serviceUrl: backend.legacyApi };
    // The reset destroys the injector of the former device, which is what lets one test call this
    // twice and go on as a second device.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideTestStorage(),
        QvApiModule.forRoot({ serviceUrl: backend.api }),
        AuthModule.forRoot(legacy),
        LegacyUsersModule.forRoot(legacy),
      ],
    });
    const auth = TestBed.inject(AuthService);
    // The sign-in state must have settled before a test logs in or looks at the user.
    await auth.ready();
    return auth;
  }

  beforeAll(async () => {
    const cards = [buildBulkCard({ name: 'Bear' })];
    // The setting names the address that the last test registers as its administrator.
    backend = await TestBackend.start({ cards, settings: { ADMIN_EMAILS: ADMIN } });
  }, 120_000);

  // Without a back end, because its start failed, there is nothing to stop, and the first error is
  // not followed by a second.
  afterAll(() => backend?.stop());
  beforeEach(() => forgetUserAfterTest());

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('register, change and delete an account', async () => {
    const email = 'ada+decks@example.org';
    const auth = await start();
    const local = auth.getProvider('local');
    const users = TestBed.inject(UsersClient);
    const accounts = TestBed.inject(LegacyUserService);
    const status = async () => (await firstValueFrom(users.getSignupStatus(email))).doc;

    // Nobody has registered this address yet. The `catch` turns the refusal into its status; a
    // login that went through would give a user and fail the comparison.
    expect(await local.login(email, PASSWORD).catch(httpStatusOf)).toBe(401);
    const user = await local.register(email, PASSWORD);
    expect(await status()).toMatchObject({ account: true, password: true });

    await accounts.saveUser({ ...user, profile: { name: 'Ada Quill' } });
    await firstValueFrom(users.tagUser(user, 'installed-pwa'));
    await firstValueFrom(users.saveDiscordDetails(user.id, { user_id: '7' }, 'a&b'));
    await firstValueFrom(users.triggerDiscordVerification(user.id));
    // The changes went through other clients, so it takes a renewed account to show that the back
    // end has kept the name, the tag and the Discord id.
    expect(await auth.refresh({ await: true })).toMatchObject({
      profile: { name: 'Ada Quill' },
      tags: ['installed-pwa'],
      preferences: { social: { discord: { user_id: '7' } } },
    });

    const push = TestBed.inject(PushTokenClient);
    // Slash, colon and question mark have a meaning in URLs, so a token that went into one without
    // encoding would not come back unchanged.
    const token = 'a/b:c?d';
    expect(await push.loginPush(token)).toEqual({ token, userId: user.id });
    expect(await push.logoutPush(token)).toEqual({ token, userId: null });

    await accounts.deleteUser(user);
    // `deleteUser` signs out as well, so both ends are checked: no user on the device and no
    // account behind the address.
    expect([auth.getUser(), (await status())?.account]).toEqual([null, false]);
  });

  it('carry a preference to a second device', async () => {
    const { email, password } = await backend.signUp();
    const first = await start();
    await first.getProvider('local').login(email, password);
    const preferences = TestBed.inject(PreferencesService);
    await firstValueFrom(preferences.preferences$);
    // Fake timers start only now, since the login and the first load need real requests. Advancing
    // by 2000 ms skips the delay before the save, and the real clock returns before the reply is
    // awaited.
    vi.useFakeTimers();
    const saved = preferences.updatePreference('location.displayUnit', 'km');
    vi.advanceTimersByTime(2000).useRealTimers();
    await saved;
    await first.logout();

    await (await start()).getProvider('local').login(email, password);
    // The default unit is "mi" and the second device began with an empty disk, so "km" can only
    // have come from the back end.
    const { location } = await firstValueFrom(TestBed.inject(PreferencesService).preferences$);
    expect(location.displayUnit).toBe('km');
  });

  it('let an administrator replace a password, which signs its owner out at the renewal', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const auth = await start();
    const local = auth.getProvider('local');
    const owner = await local.register('forgetful@example.org', PASSWORD);
    await auth.logout();

    await local.register(ADMIN, PASSWORD);
    // An administrator's address is confirmed by setting a password, which ends all sessions.
    const body = new URLSearchParams({ password: PASSWORD }).toString();
    const headers = { 'content-type': 'application/x-www-form-urlencoded' };
    await fetch(await backend.mailLink(ADMIN, 'verify'), { method: 'POST', headers, body });
    await local.login(ADMIN, PASSWORD);
    const found = await TestBed.inject(LegacyUserService).findUsers('forgetful -admin');
    expect(found.map(({ id }) => id)).toEqual([owner.id]);
    // This runs in the administrator's session, so the owner's device is not involved in the
    // change.
    await local.setPassword(owner.id, 'another long password');
    await auth.logout();

    // Puts back the record from the registration, as a device would hold it that knows nothing of
    // the new password. The renewal must then give null and leave nobody signed in.
    auth.setAuthenticated(owner);
    expect([await auth.refresh({ await: true }), auth.getUser()]).toEqual([null, null]);
  });
});
