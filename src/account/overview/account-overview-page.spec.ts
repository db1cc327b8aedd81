import { TestBed } from '@angular/core/testing';
import type { UserRecord } from '#core';
import {
  OTHER_USER_ID,
  signIn,
  signInReplyOf,
  TEST_USER_ID,
  mockHttp,
  testUser,
} from '#core/testing';
import { IDENTITY_ERRORS } from '#platform';
import { PromptsService } from '#ui';
import { render } from '#ui/testing';
import { GOOGLE } from '../login/social-providers';
import { accountBench, settle } from '../testing/account-bench';
import { AccountOverviewPage } from './account-overview-page';

const SAVE = `PUT /v1/users/${TEST_USER_ID}` as const;
const REFRESH = 'GET /v1/auth/refresh';

describe('AccountOverviewPage', { timeout: 30_000 }, () => {
  async function open(fields?: Partial<UserRecord>) {
    const bench = await accountBench();
    await signIn(fields);
    const view = render(AccountOverviewPage);
    await settle();
    mockHttp.reply(REFRESH, signInReplyOf(testUser(fields)));
    await settle();
    const toast = async () => (await settle(), (await bench.overlays.top('toast')).message);
    return { ...bench, ...view, toast, forms: view.host.forms, actions: view.host.actions };
  }

  it.each([
    ["O'Brien-Smith, Jr.", {}, true],
    ['Zoë Quill', {}, false],
    ['Ada', {}, false],
    ['a'.repeat(41), {}, false],
    ['Ada Q.', { dcinumber: '1234', phone: '(555) 123-4567' }, true],
    ['Ada Q.', { dcinumber: '123' }, false],
    ['Ada Q.', { phone: '555-1234' }, false],
  ])('can save the name %s beside %j: %s', async (name, profile, canSave) => {
    const { forms } = await open({ profile });
    forms.profileForm.markAsDirty();
    forms.profileForm.patchValue({ name });
    expect(forms.canSave(forms.profileForm)).toBe(canSave);
  });

  it('does not undo what another save or another device has changed meanwhile', async () => {
    const { forms, actions } = await open({ local: { email: 'old@example.test', linked: true } });
    forms.emailForm.setValue({ email: 'new@example.test' });
    forms.profileForm.patchValue({ name: 'Ada Lovelace' });
    void Promise.all([actions.updateEmail(), actions.updateProfile()]);
    await settle();
    mockHttp.reply(REFRESH, signInReplyOf(testUser({ profile: { phone: '555 765 4321' } })));
    await settle();
    const save = mockHttp.expect(SAVE);
    const first = save.request.body;
    expect(first).toMatchObject({
      local: { email: 'new@example.test' },
      profile: { phone: '555 765 4321' },
    });
    save.flush(first);
    await settle();
    mockHttp.fail(REFRESH, 0);
    await settle();
    mockHttp.reply(REFRESH, signInReplyOf(first));
    await settle();
    expect(mockHttp.expect(SAVE).request.body).toMatchObject({
      local: { email: 'new@example.test' },
      profile: { name: 'Ada Lovelace', phone: '555 765 4321' },
    });
  });

  it('saves nothing when the record could not be renewed', async () => {
    const { forms, actions, toast } = await open();
    forms.profileForm.patchValue({ name: 'Ada Lovelace' });
    void actions.updateProfile();
    await settle();
    mockHttp.fail(REFRESH, 0);
    expect(await toast()).toBe('Failed to save changes');
    expect(mockHttp.pending()).toEqual([]);
  });

  it.each([
    ['auth/credential-already-in-use', [expect.stringContaining('You may have two accounts.')]],
    ['auth/operation-not-supported-in-this-environment', []],
    ['auth/timeout', ['It failed.']],
  ])('tells what matters of a link by redirect that ended in %s', async (code, toasts) => {
    const { actions, auth, errors } = await open();
    const failure = { code, message: 'It failed.' };
    vi.spyOn(auth.getProvider('firebase'), 'getRedirectResult').mockRejectedValue(failure);
    const notify = vi.spyOn(TestBed.inject(PromptsService), 'notifyMessage');
    void actions.checkFirebaseLinkAccountResult();
    await settle();
    expect(notify.mock.calls.map(([{ message }]) => message)).toEqual(toasts);
    expect(errors).toEqual([failure]);
  });

  it('changes a verified address only for the password', async () => {
    const { actions, overlays, toast } = await open();
    void actions.updateEmail();
    await (await overlays.top('alert')).press('Cancel');
    expect(await toast()).toBe('Invalid password');

    void actions.updateEmail();
    void (await overlays.top('alert')).press('Confirm', { value: 'the password' });
    await settle();
    mockHttp.fail(REFRESH, 0);
    await settle();
    mockHttp.fail('POST /v1/auth/local/authenticate', 0);
    expect(await toast()).toBe('Failed to save changes');
    expect(mockHttp.pending()).toEqual([]);
  });

  it('keeps what is typed through a renewal, but not through a sign-out', async () => {
    const { forms, auth } = await open();
    forms.passwordForm.markAsDirty();
    forms.passwordForm.patchValue({ password: 'half typed' });
    await signIn({ profile: { name: 'Renamed Elsewhere' } });
    expect(forms.passwordForm.value.password).toBe('half typed');
    expect(forms.profileForm.value.name).toBe('Renamed Elsewhere');
    await auth.logout();
    expect(forms.passwordForm.value.password).toBe('');
  });

  it('gives an account without a password one', async () => {
    const { forms, actions, texts, toast } = await open({ local: {} });
    expect(texts('qv-account-credentials h2')).toEqual(['Email & password']);
    const credentials = { email: 'ada@example.test', password: 'a long password' };
    forms.linkCredentialsForm.patchValue(credentials);
    void actions.connectLocal();
    const { body } = mockHttp.reply('POST /v1/auth/connect/local', signInReplyOf(testUser()));
    expect([body, await toast()]).toEqual([credentials, 'Email & password saved']);
    expect(texts('qv-account-credentials h2')).toEqual(['Email address', 'Password']);
    expect(texts('qv-notification-block')).toEqual([]);
  });

  it('links an identity, and tells when it is taken or the window was closed', async () => {
    const { actions, identity, errors, toast, root, draw } = await open();
    const connectAs = async (fields: Partial<UserRecord>) => {
      void actions.connect(GOOGLE);
      await settle();
      mockHttp.reply('POST /v1/auth/connect/google', signInReplyOf(testUser(fields)));
      return toast();
    };
    expect(await connectAs({ id: OTHER_USER_ID })).toContain('with another Quivane user?');
    expect(errors).toEqual([]);

    const photos = { apple: 'https://a.test/p', facebook: 'https://f.test/p?s=1' };
    const linked = {
      apple: { id: 'a', photo: photos.apple },
      facebook: { id: 'f', photo: photos.facebook },
      google: { id: 'g', photo: 'https://g.test/p' },
    };
    expect(await connectAs(linked)).toBe('Google account connected');
    draw();
    expect([...root.querySelectorAll('img')].map(({ src }) => src)).toEqual([
      `${photos.apple}?type=square`,
      `${photos.facebook}&type=square`,
      'https://g.test/p',
    ]);

    identity.signInFailure = { code: IDENTITY_ERRORS.popupClosed };
    void actions.connect(GOOGLE);
    expect(await toast()).toMatch(/^Failed to connect Google account\. \(Please/);
    expect(errors).toHaveLength(1);
  });

  it.each([
    ['the password', { email: 'ada@example.test', linked: true }, 'a long password'],
    ['the address of an account without one', { email: 'ada@example.test' }, 'ada@example.test'],
  ])('deletes the account for %s and a "yes"', async (_, local, value) => {
    const { all, auth, overlays, toast, router } = await open({ local });
    const remove = () => all('ion-button[color=danger]')[0]!.click();
    const isPassword = 'linked' in local;
    const path = 'POST /v1/auth/local/authenticate';
    const confirm = async (text: string) => {
      await settle(1000);
      remove();
      void (await overlays.top('alert')).press('Confirm', { value: text });
      await settle();
      if (isPassword) mockHttp.reply(REFRESH, signInReplyOf(testUser({ local })));
      await settle();
    };

    remove();
    await (await overlays.top('alert')).press('Cancel');
    await settle();
    expect(overlays.showing('toast')).toEqual([]);
    await confirm('wrong');
    if (isPassword) mockHttp.fail(path, 401);
    expect(await toast()).toMatch(/^Incorrect/);
    await confirm(value);
    if (isPassword) mockHttp.reply(path, signInReplyOf(testUser()));
    await settle();
    expect(mockHttp.pending()).toEqual([]);

    await (await overlays.top('alert')).press('Delete account');
    await settle();
    mockHttp.reply(`DELETE /v1/users/${TEST_USER_ID}`, {});
    expect(await toast()).toBe('Your account has been deleted.');
    expect([auth.getUser(), router.url]).toEqual([null, '/']);
  });

  it('shows the sections that the user and the host call for', async () => {
    const planeswalkerPoints = { yearly: 12, yearlySeasonEnd: '2020-03-07', professional: 0 };
    const { texts, fixture } = await open({ role: 'beta', metadata: { planeswalkerPoints } });
    const tidy = (selector: string) => texts(selector).map((text) => text.replace(/\s+/g, ' '));
    expect(tidy('.link .title')).toEqual([
      'Send feedback Beta',
      'Cards & Prices',
      'Display & Notifications',
      'Articles & Content',
      'Storage & Offline Images Beta',
      'Discord & Social',
    ]);
    expect(tidy('.points p > *')).toEqual(['0', '12', 'Resets: Sat, Mar 07 2020']);
    expect(texts('h2')).not.toContain('Your full name');
    fixture.componentRef.setInput('showOnly', [AccountOverviewPage.SECTION_FULL_NAME]);
    expect(texts('h2')).toEqual(['Beta Testing', 'Your full name']);
  });
});
