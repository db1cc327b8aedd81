/*
 * Tests the cache, notice and user actions of the admin tools against mocked HTTP and fake
 * overlays. A test typically starts an action without awaiting it, answers the dialogs and
 * requests in the order they come up, and awaits the action last. The helpers wait for a dialog or
 * a request to appear before they answer it, since the action reaches it in its own time. The
 * outcome is judged by request bodies, toasts and the admin requests still pending.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthService, type SyncItem, type SyncUI } from '#core';
import {
  mockHttp,
  provideTestCore,
  type RequestLine,
  signIn,
  signInReplyOf,
  testUser,
} from '#core/testing';
import { EntityStoreWithUI } from '#platform';
import { FakeOverlays } from '#ui/testing';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';
import { CacheActions } from './cache-actions';
import { NoticeActions } from './notice-actions';
import { UserActions } from './user-actions';

describe('the actions of the admin tools', () => {
  const PASSWORD_CHECK = 'POST /v1/auth/local/authenticate';
  let overlays: FakeOverlays;
  let forms: AdminForms;

  const requested = (line: RequestLine) =>
    vi.waitFor(() => expect(mockHttp.pending()).toContain(line));
  const reply = async (line: RequestLine, body: object | number | null) => {
    await requested(line);
    return mockHttp.reply(line, body).body as unknown;
  };
  const alert = () => vi.waitFor(() => overlays.top('alert'));
  const toast = async () => (await overlays.top('toast')).message;
  // A request stays pending until it is answered, so an empty list at the end shows that nothing
  // more went out.
  const adminRequests = () => mockHttp.pending().filter((line) => /admin|cache/.test(line));

  async function confirmPassword({ isRight = true } = {}): Promise<void> {
    // The press is awaited last, as the session refresh and the password check it sets off are
    // answered in between. A wrong password is played by a 401.
    const pressed = (await alert()).press('Confirm', { value: 'secret' });
    await reply('GET /v1/auth/refresh', signInReplyOf(testUser({ role: 'admin' })));
    await requested(PASSWORD_CHECK);
    if (isRight) mockHttp.reply(PASSWORD_CHECK, signInReplyOf(testUser()));
    else mockHttp.fail(PASSWORD_CHECK, 401);
    await pressed;
  }

  beforeEach(async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    onTestFinished(() => log.mockRestore());
    overlays = new FakeOverlays();
    const actions = [AdminForms, CacheActions, NoticeActions, UserActions];
    TestBed.configureTestingModule({
      providers: [provideTestCore(), provideRouter([]), overlays.provider, actions],
    });
    await signIn({ role: 'admin' });
    forms = TestBed.inject(AdminForms);
    // The spaces and capitals are there to be removed: the password test expects the id trimmed
    // and in lower case.
    forms.debugForm.setValue({ 'debug-user-uuid': ' Bo@Example.org ' });
    forms.notifyForm.patchValue({ title: 'Hello', message: 'News.' });
  });

  it('runs one at a time, and is free again after a cancelled dialog', async () => {
    const caches = TestBed.inject(CacheActions);
    const first = caches.clearCacheAll();
    // The second call is refused while the dialog of the first is still open.
    await expect(caches.clearCacheAll()).rejects.toThrow('Already working or form invalid.');
    await (await alert()).press('Cancel');
    await first;
    expect(TestBed.inject(AdminToolsService).working()).toBe(false);
    expect([overlays.showing('toast'), adminRequests()]).toEqual([[], []]);
  });

  it('asks before "Debug user" would wipe an unsent deck', async () => {
    const decks = TestBed.runInInjectionContext(
      () =>
        new EntityStoreWithUI<SyncItem, SyncUI<SyncItem>>({}, { name: 'decks', uiDefaults: {} }),
    );
    decks.add([{ id: 'unsent' }]);
    // A deck in this state counts as unsent, so switching to another user would lose it.
    decks.ui.update('unsent', { syncState: 'DIRTY' });

    const done = TestBed.inject(UserActions).impersonateUser();
    await confirmPassword();
    const question = await alert();
    expect(question.message).toContain('1 deck, binder or tournament has');
    await question.press('Cancel');
    await done;
    expect(adminRequests()).toEqual([]);
    expect(TestBed.inject(AuthService).is('admin')).toBe(true);
  });

  it('sends a blank password as it is, and offers the one that comes back', async () => {
    const done = TestBed.inject(UserActions).setUserPassword();
    await confirmPassword();
    await (await alert()).press('Submit', { value: '' });
    const sent = await reply('POST /v1/admin/auth/set_password', { password: 'made up' });
    await done;
    expect(sent).toEqual({ id: 'bo@example.org', password: '' });
    expect((await alert()).labels).toEqual(['Copy', 'Done']);
  });

  it('broadcasts nothing after a wrong password, also when the users are only commas', async () => {
    forms.usersForm.setValue({ users: ' , ' });
    const done = TestBed.inject(NoticeActions).sendNotifications();
    // A list of only commas names nobody and so addresses all users. This first request only
    // counts them, and its reply of 12 goes into the question.
    expect(await reply('POST /v1/admin/notify/all', 12)).toMatchObject({
      pretend: true,
      nomail: true,
    });
    expect((await alert()).message).toBe('Send this broadcast to ALL (12) users?');
    await confirmPassword({ isRight: false });
    await done;
    expect(await toast()).toMatch(/^Failed to send broadcast message: .*401/);
    expect(adminRequests()).toEqual([]);
  });

  it.each([
    [1, '1 user'],
    [0, '0 users'],
  ])('sends the notice that was counted for %i listed users', async (count, audience) => {
    forms.usersForm.setValue({ users: 'Bo@example.org, cy@example.org' });
    const done = TestBed.inject(NoticeActions).sendNotifications();
    // Typed after the action has read the form, so the message sent must still say Hello.
    forms.notifyForm.patchValue({ title: 'Typed meanwhile' });
    // The audience in the dialog and the toast comes from this reply, not from the two names
    // listed.
    await reply('POST /v1/admin/notify/users', count);
    expect((await alert()).message).toBe(`Send this message to ${audience}?`);
    await (await alert()).press('Yes');
    expect(await reply('POST /v1/admin/notify/users', {})).toMatchObject({
      title: 'Hello',
      users: ['Bo@example.org', 'cy@example.org'],
      pretend: undefined,
    });
    await done;
    expect(await toast()).toBe(`Message sent to ${audience}.`);
  });

  it('clears a group by its encoded key, merges five listings, and resets the forms', async () => {
    const caches = TestBed.inject(CacheActions);
    forms.cacheForm.setValue({ groupKey: ' Cards#1 ' });
    const done = caches.clearCacheGroup();
    await (await alert()).press('Yes');
    // The key is trimmed, put in lower case and encoded. A bare # would start the URL fragment and
    // cut the key short.
    await reply('GET /cache/clear?key=cards%231', {});
    // Merging keeps the order of first appearance: b, then a from the third reply, then c. The
    // null and the empty list add nothing, and the second b is dropped.
    for (const keys of [['b'], null, ['a', 'b'], [], ['c']]) await reply('GET /cache/groups', keys);
    await done;
    expect(await firstValueFrom(caches.cacheGroups$)).toEqual(['b', 'a', 'c']);
    expect(await toast()).toBe('Cache group [cards#1] cleared.');
    // The reset also reaches the notice form, whose title was Hello.
    expect(forms.notify().value.title).toBe('');
  });

  it('refuses a blank group key, which would clear every cache', async () => {
    forms.cacheForm.setValue({ groupKey: '  ' });
    // No dialog is answered here: the blank key is refused before one opens.
    await TestBed.inject(CacheActions).clearCacheGroup();
    expect(await toast()).toBe('Failed to clear group cache: No group key supplied.');
    expect(adminRequests()).toEqual([]);
  });
});
