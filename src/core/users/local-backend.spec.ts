/*
 * Walks one account through its whole life against a running back end, with the real clients
 * rather than mocked answers. Each step builds on the one before, so their order matters: the tag,
 * the verification, the profile and the new password are checked together after a refresh, then
 * sign-out, sign-in and deletion follow.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom } from 'rxjs';
import { TestBackend } from '#backend/testing';
import { AuthService, LocalAuthProvider } from '../auth';
import { provideLocalBackend } from '../testing';
import { LegacyUserService } from './legacy-user-service';
import { PushTokenClient } from './push-token-client';
import { UsersClient } from './users-client';

describe('the account clients against the local back end', () => {
  let backend: TestBackend;

  beforeAll(async () => void (backend = await TestBackend.start()), 60_000);
  afterAll(() => backend.stop());
  afterEach(() => localStorage.clear());

  it('lead an account from sign-up to deletion', { timeout: 60_000 }, async () => {
    TestBed.configureTestingModule({ providers: provideLocalBackend(backend) });
    const auth = TestBed.inject(AuthService);
    const local = TestBed.inject(LocalAuthProvider);
    const users = TestBed.inject(UsersClient);
    const accounts = TestBed.inject(LegacyUserService);
    const push = TestBed.inject(PushTokenClient);
    const email = 'ada@example.org';
    const hasAccount = async () => (await lastValueFrom(users.getSignupStatus(email))).doc?.account;
    await auth.ready();

    const user = await local.register(email, 'a long password');
    expect(await hasAccount()).toBe(true);
    await local.sendVerification(user);
    // Opens the link from the mail with a plain fetch, outside the clients, so this session learns
    // of the verification only from the refresh below.
    await fetch(await backend.mailLink(email, 'verify'));
    await lastValueFrom(users.tagUser(user, 'installed-pwa'));
    await lastValueFrom(users.saveDiscordDetails(user.id, { user_id: '7' }, 'code'));
    await lastValueFrom(users.triggerDiscordVerification(user.id));
    await lastValueFrom(users.unlinkDiscordDetails(user.id));
    await push.loginPush('a:token');
    // `user` is still the object that the registration returned, yet the tag and the verification
    // made since must outlast this save.
    await accounts.saveUser({
      ...user,
      profile: { name: 'Ada' },
      local: { email, password: 'a newer password' },
    });
    expect(await auth.refresh({ await: true })).toMatchObject({
      tags: ['installed-pwa'],
      local: { verified: true },
      profile: { name: 'Ada' },
    });

    await auth.logout();
    await push.logoutPush('a:token');
    await expect(local.login(email, 'a long password')).rejects.toMatchObject({ status: 401 });
    // Deletion comes after the sign-out, so it needs a fresh sign-in, which also proves that the
    // newer password works.
    await accounts.deleteUser(await local.login(email, 'a newer password'));
    expect([auth.getUser(), await hasAccount()]).toEqual([null, false]);
  });
});
