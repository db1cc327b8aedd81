/*
 * Tests when SignupGuard sends its lookup request and what it leaves in SignupWizardService.
 * Requests stay pending until a test replies or fails them, so the tests can look at the moment
 * before and after an answer. The guard and the wizard service come from the same TestBed
 * injector, so what one visit stores is there for the next.
 */
import { TestBed } from '@angular/core/testing';
import { signIn, mockHttp } from '#core/testing';
import { SignupWizardService } from '#shell/services';
import { accountBench, settle } from '../testing/account-bench';
import { SignupGuard } from './signup-guard';

const LOOKUP = 'POST /signup/status';
const email = 'ada@example.test';

describe('SignupGuard', () => {
  async function visit(url: string) {
    const answer = TestBed.inject(SignupGuard).canActivateOrLoad(url);
    await settle();
    // Wrapped in an object because an async function that returned the bare promise would wait for
    // it, and the guard answers only after the test has replied.
    return { answer };
  }

  it('asks again after a failed lookup, but not after one that worked', async () => {
    const { errors } = await accountBench();
    const signup = TestBed.inject(SignupWizardService);
    const { answer } = await visit(`/signup/account?signup-email=${email}`);
    mockHttp.fail(LOOKUP, 0);
    expect([await answer, errors.length, signup.getStatus()]).toEqual([true, 1, { email }]);

    // This visit has no address in its URL, so the lookup can only come from the address kept
    // after the failure.
    await visit('/signup/account');
    mockHttp.reply(LOOKUP, { doc: { email, account: true } });
    await visit('/signup/account');
    expect([mockHttp.pending(), signup.isNewAccount()]).toEqual([[], false]);
  });

  it('keeps the address when the reply holds no record', async () => {
    await accountBench();
    await visit(`/signup?signup-email=${email}`);
    mockHttp.reply(LOOKUP, { doc: null });
    await settle();
    expect(TestBed.inject(SignupWizardService).getStatus()).toEqual({ email, account: false });
  });

  it('asks nothing for a signed-in user without an address', async () => {
    await accountBench();
    await signIn({ local: {} });
    const { answer } = await visit('/signup');
    expect(mockHttp.pending()).toEqual([]);
    expect(await answer).toBe(true);
  });
});
