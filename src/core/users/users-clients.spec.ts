/*
 * Checks the search term, the tag requests, account deletion and the profile photo against a
 * mocked back end. Each test starts from a fresh TestBed, and a request stays open until the test
 * answers it through mockHttp, so the state before the reply can be checked too.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '../auth';
import { Environment } from '../config';
import { provideTestCore, signIn, TEST_USER_ID, mockHttp, testUser } from '../testing';
import { LegacyUserService } from './legacy-user-service';
import { userSearchTerm } from './user-search-term';
import { UsersClient } from './users-client';

describe('users clients', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: provideTestCore() }));

  it('quote the words of a search for users', () => {
    // The exclamation mark becomes a space, the split at quotes puts the phrase at an odd index,
    // where it stays whole, and -smith keeps its hyphen and gets no quotes.
    expect(userSearchTerm('John "de la" -smith!')).toBe('"John" "de la" -smith');
    expect(userSearchTerm('  ')).toBe('');
  });

  it('send only the tags that the user lacks, and no request for none', async () => {
    const client = TestBed.inject(UsersClient);
    const user = testUser({ tags: ['installed-pwa'] });
    // Resolves without a mocked reply, since an empty list of names ends in a ready-made empty
    // result.
    expect(await firstValueFrom(client.tagUserIfRequired(user, 'installed-pwa'))).toEqual({
      doc: null,
    });
    client.tagUserIfRequired(user, ['installed-pwa', null, 'platform-md']).subscribe();
    const { body } = mockHttp.reply(`POST /users/${TEST_USER_ID}/tags`, 'OK');
    expect(body).toEqual({ names: ['platform-md'] });
  });

  it('sign the user out only once the account is deleted', async () => {
    const deleted = TestBed.inject(LegacyUserService).deleteUser(await signIn());
    const auth = TestBed.inject(AuthService);
    // The DELETE has no reply yet, so the user must still be signed in.
    expect(auth.isAuthenticated()).toBe(true);
    mockHttp.reply(`DELETE /v1/users/${TEST_USER_ID}`, {});
    await deleted;
    expect(auth.isAuthenticated()).toBe(false);
  });

  it('prefer the user’s own photo to an avatar', () => {
    const users = TestBed.inject(LegacyUserService);
    expect(users.getProfilePhoto(testUser({ profile: { photo: 'me.png' } }))).toBe('me.png');
    expect(users.getProfilePhoto(testUser())).toBe('/assets/img/avatar.svg');
    const { images } = Environment;
    // Environment outlives the test, and this runs even if an expectation fails.
    onTestFinished(() => void Object.assign(images, { AVATAR_URL: '' }));
    Object.assign(images, { AVATAR_URL: 'https://avatars.example.test/' });
    expect(users.getProfilePhoto(testUser({ local: { email: 'abc' } }))).toMatch(
      /\/900150983cd24fb0d6963f7d28e17f72\.jpg\?s=50&d=mm$/,
    );
  });
});
