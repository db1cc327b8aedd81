import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PopupBlockedError } from '#core';
import { signIn, signInReplyOf, mockHttp, testUser } from '#core/testing';
import { LoginButtonComponent, LoginController, SignupWizardService } from '#shell/services';
import { IDENTITY_ERRORS } from '#platform';
import { pressKey, render } from '#ui/testing';
import { accountBench, settle } from '../testing/account-bench';
import { LoginPage } from './login-page';

const APPLE = 'qv-login-buttons-social ion-button:first-child';
const GOOGLE = 'qv-login-buttons-social ion-button:last-child';

describe('LoginPage', { timeout: 30_000 }, () => {
  async function open(options?: { social: boolean }) {
    const bench = await accountBench(options);
    const view = render(LoginPage);
    const calls: string[] = [];
    Object.assign(view.host, {
      successCallback: () => calls.push('success'),
      incompleteCallback: () => calls.push('incomplete'),
      cancelledCallback: () => calls.push('cancelled'),
    });
    return { ...bench, ...view, calls, page: view.host, forms: view.host.forms };
  }

  it.each([
    ['ada', '', ['Must use a valid email address.'], false],
    ['ada@example.test', '', [], true],
    ['ada@example.test', 'seven!!', ['Password must be at least 8 characters.'], false],
    ['ada@example.test', ' '.repeat(7), ['Password must contain non-space characters.'], false],
    ['ada@example.test', ' '.repeat(8), [], true],
    ['', 'long enough', [], false],
  ])('judges "%s" with "%s"', async (email, password, errors, canLogin) => {
    const { forms } = await open();
    forms.loginForm.setValue({ email, password });
    forms.validateLogin();
    expect([forms.errors(), forms.canLogin()]).toEqual([errors, canLogin]);
  });

  it('takes Enter while nothing has the focus, unless it is covered or was left', async () => {
    const { page, forms } = await open();
    const options = vi.spyOn(TestBed.inject(LoginController), 'getLoginOptions');
    const attemptsOnEnter = async () => {
      pressKey(document.body, 'Enter');
      await settle(1000);
      return mockHttp.pending().length;
    };
    forms.loginForm.setValue({ email: 'ada@example.test', password: 'pasted password' });
    expect(await attemptsOnEnter()).toBe(1);
    options.mockReturnValueOnce({ modalMode: true });
    expect(await attemptsOnEnter()).toBe(1);
    page.ionViewWillLeave();
    expect(await attemptsOnEnter()).toBe(1);
  });

  it('registers on its second side, once the passwords are the same', async () => {
    const { page, forms, calls } = await open();
    page.useSignupRoute = false;
    forms.loginForm.setValue({ email: 'ada@example.test', password: 'first password' });
    page.toggleSignupFlow();
    const { password, passwordConfirm } = forms.signupForm.controls;
    expect([password.value, forms.errors(), forms.canSignup()]).toEqual([
      'first password',
      [],
      false,
    ]);
    passwordConfirm.setValue('second password');
    forms.validateSignup();
    expect(forms.errors()).toEqual(['Passwords do not match.']);

    password.setValue('second password');
    void forms.submit();
    await settle();
    mockHttp.fail('POST /v1/auth/local/authenticate', 401);
    await settle();
    const unverified = testUser({ local: { email: 'ada@example.test', linked: true } });
    const { body } = mockHttp.reply('POST /v1/auth/local/register', signInReplyOf(unverified));
    await settle();
    expect(body).toEqual({ email: 'ada@example.test', password: 'second password' });
    expect(calls).toEqual(['incomplete']);
  });

  it('closes its modal once for a social sign-in, even when the callback fails', async () => {
    const { page, find, errors } = await open();
    const dismiss = vi.fn(async () => true);
    page.modal = { dismiss };
    page.successCallback = () => Promise.reject('broken');
    find(GOOGLE).click();
    await settle();
    mockHttp.reply('POST /v1/auth/google/authenticate', signInReplyOf(testUser()));
    await settle();
    expect(dismiss).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: testUser().id }));
    expect(errors).toEqual(['broken']);
  });

  it('tells why a social sign-in failed, unless the user closed its window', async () => {
    const { page, find, forms, identity } = await open();
    for (const [failure, errors] of [
      [new Error('down'), [expect.stringMatching(/^Unable to Sign in with Apple\. /)]],
      [{ code: IDENTITY_ERRORS.popupClosed }, []],
    ]) {
      identity.signInFailure = failure;
      find(APPLE).click();
      await settle();
      expect(forms.errors()).toEqual(errors);
    }
    page.handleSocialLoginError({ error: new PopupBlockedError(), provider: 'Apple' });
    expect(forms.errors()).toEqual(['Unable to Log in with Apple. Pop-up window was blocked.']);
  });

  it('offers no social sign-in without an identity service', async () => {
    const { root } = await open({ social: false });
    expect(root.textContent).toContain('Forgot password?');
    expect(root.querySelector('qv-login-buttons-social')).toBeNull();
  });

  it('ignores a sign-in made after it was left for the wizard', async () => {
    const { page, router, calls } = await open();
    await page.goToSignup();
    page.ionViewWillLeave();
    await signIn();
    await settle();
    expect([router.url, calls]).toEqual(['/signup', ['cancelled']]);
  });
});

describe('LoginButtonComponent', () => {
  @Component({
    imports: [LoginButtonComponent],
    template: `<qv-login-button id="login" (onLoggedIn)="users.push($event.id)" />
      <qv-login-button id="signup" initialMode="signup" />`,
  })
  class Host {
    users: string[] = [];
  }

  it('opens the modal or the wizard, and tells of a sign-in made anywhere', async () => {
    const login = vi.fn();
    const providers = [{ provide: LoginController, useValue: { login } }];
    const { router } = await accountBench({ providers });
    await router.navigateByUrl('/decks');
    const { find, host } = render(Host);
    find('#login ion-button').click();
    find('#signup ion-button').click();
    await settle();
    expect(login).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ mode: 'login' }));
    expect(router.url).toBe('/signup');
    expect(TestBed.inject(SignupWizardService).getReturnURL()).toBe('/decks');
    const { id } = await signIn();
    expect(host.users).toEqual([id]);
  });
});
