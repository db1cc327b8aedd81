/*
 * Checks the wizard's last step against a mocked back end: what it offers for a given status,
 * which sign-in it performs and how it words a failure. The open helper stores the status in the
 * wizard service before it renders, so the page starts out with it. Requests stay pending until
 * mockHttp replies or fails, hence the rhythm of the tests: act, settle, answer, settle, expect.
 */
import { TestBed } from '@angular/core/testing';
import type { SignupStatus } from '#core';
import { signInReplyOf, mockHttp, testUser } from '#core/testing';
import { SignupWizardService } from '#shell/services';
import { render } from '#ui/testing';
import { accountBench, BlankPage, settle } from '../testing/account-bench';
import { RegisterAccountPage } from './register-account-page';

const MAIN_BUTTON = 'ion-button[expand]';

describe('RegisterAccountPage', { timeout: 30_000 }, () => {
  // The given status is spread last, so a case may replace the default address as well.
  async function open(status: Partial<SignupStatus>, social = true) {
    const routes = ['terms', 'privacy'].map((path) => ({ path, component: BlankPage }));
    const bench = await accountBench({ social, routes });
    const signup = TestBed.inject(SignupWizardService);
    signup.update({ returnURL: '/decks', status: { email: 'ada@example.test', ...status } });
    const view = render(RegisterAccountPage);
    await settle();
    return { ...bench, ...view };
  }

  // An existing account without a password; the cases add a password or providers to it.
  const known = { account: true, password: false };
  // With neither a password nor a usable provider, only "Cancel" is left. "GOOGLE.com" shows that
  // the case of provider names doesn't matter, and the last row that a linked provider is of no
  // use where social sign-in is off.
  it.each<[Partial<SignupStatus>, boolean, string]>([
    [
      {},
      true,
      'With social login, With a password, Email, Password, Continue, Terms of Service, Privacy Policy',
    ],
    [{}, false, 'With a password, Email, Password, Continue, Terms of Service, Privacy Policy'],
    [{ ...known, password: true }, true, 'Password, Continue'],
    [known, true, 'Cancel'],
    [{ ...known, providers: ['GOOGLE.com'] }, true, 'Log in'],
    [{ ...known, providers: ['google.com'] }, false, 'Cancel'],
  ])('shows for %j, with social sign-in %s: %s', async (status, social, shown) => {
    const { texts } = await open(status, social);
    // Joining the texts makes the order count, and an unexpected extra element fails the case too.
    expect(texts(`h2, qv-account-field label, ${MAIN_BUTTON}, p > a`).join(', ')).toBe(shown);
  });

  it('signs in with the provider that the account has, and ends the wizard', async () => {
    const { find, texts, router } = await open({ ...known, providers: ['facebook.com'] });
    expect(texts('qv-login-buttons-social ion-button')).toHaveLength(1);
    find(MAIN_BUTTON).click();
    await settle();
    const reply = signInReplyOf(testUser());
    const { body } = mockHttp.reply('POST /v1/auth/facebook/authenticate', reply);
    await settle();
    expect([body.email, router.url]).toEqual(['ada@example.test', '/decks']);
  });

  it('blames a refused password of an existing account on the login', async () => {
    const { host, texts } = await open({ ...known, password: true });
    host.signupForm.patchValue({ password: 'mistyped' });
    // Not awaited, as the promise can't settle before the mock has answered the request below.
    void host.continue();
    await settle();
    mockHttp.fail('POST /v1/auth/local/authenticate', 401);
    await settle();
    expect(texts('qv-form-messages')).toEqual([
      'Could not log in with this email address or password.',
    ]);
  });

  it.each([
    [409, 'Could not create account with this email address or password.'],
    [0, 'The request failed. Check your connection and try again.'],
  ])('says why there is no account (status %i)', async (status, message) => {
    const { host, texts } = await open({});
    host.signupForm.setValue({
      email: 'ada@example.test',
      password: 'abcdefgh',
    });
    void host.continue();
    // For a new address the page tries a login first and a registration second. Both have to fail
    // before a message appears.
    for (const path of ['authenticate', 'register']) {
      await settle();
      mockHttp.fail(`POST /v1/auth/local/${path}`, status);
    }
    await settle();
    expect(texts('qv-form-messages')).toEqual([message]);
  });
});
