/*
 * Drives the sign-up wizard service through a real router and mocked HTTP, from a page with an
 * open detail outlet. The setup opens sign-up from there, so tests start with a return address
 * already stored. They then check where leaving leads, which sign-ins end the wizard, and that a
 * sign-out clears what it knew.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AuthService } from '#core';
import { provideTestCore, provideTestPlatform, signIn, mockHttp } from '#core/testing';
import { Time } from '#util';
import { SignupWizardService } from './signup-wizard-service';

@Component({ template: '' })
class Page {}

const STATUS = 'POST /signup/status';
/**
 * Accounts count as new up to 15 seconds after they were made, so 5000 is new and a day is not.
 */
const createdAgo = (ms: number) => ({ created: Time.ago(ms).toISOString() });

describe('SignupWizardService', () => {
  let wizard: SignupWizardService;
  let router: Router;
  const settle = () => vi.advanceTimersByTimeAsync(0);

  beforeEach(async () => {
    vi.useFakeTimers();
    const routes = [
      { path: 'cards', outlet: 'detail', component: Page },
      ...['decks', 'signup', ''].map((path) => ({ path, component: Page })),
    ];
    TestBed.configureTestingModule({
      providers: [provideTestCore(), provideTestPlatform(), provideRouter(routes)],
    });
    [wizard, router] = [TestBed.inject(SignupWizardService), TestBed.inject(Router)];
    await wizard.ready();
    await router.navigateByUrl('/decks(detail:cards)');
    await wizard.goToSignup();
  });

  afterEach(() => vi.useRealTimers());

  it('opens without the detail page, and returns to where it came from', async () => {
    expect([router.url, wizard.isInSignup()]).toEqual(['/signup', true]);
    // An address that names login is ignored, so the one stored by the setup still stands.
    wizard.setReturnURL('/login?returnURL=/cards');
    await wizard.exit();
    expect(router.url).toBe('/decks(detail:cards)');
  });

  it('does not return to outlets that were open only for the moment', () => {
    wizard.setReturnURL('/decks(loader:loader/init//modal:modal/login)?q=elf');
    expect(wizard.getReturnURL()).toBe('/decks?q=elf');
  });

  it.each(['https://evil.test', '//evil.test', undefined])('goes home for %s', async (address) => {
    // All three count as no address, so exit goes to the root.
    wizard.setReturnURL(address);
    await wizard.exit();
    expect(router.url).toBe('/');
  });

  it('stays for an account that has just been made', async () => {
    await signIn(createdAgo(5000));
    expect(mockHttp.pending()).not.toContain(STATUS);
    expect([wizard.getEmail(), wizard.isNewAccount()]).toEqual(['ada@example.test', true]);
  });

  it('leaves for an older account, asks once, and forgets it at the sign-out', async () => {
    await signIn(createdAgo(Time.DAY));
    // The first sign-in paused the watch for returning users, so this one sends no further status
    // request.
    await signIn(createdAgo(Time.DAY));
    mockHttp.reply(STATUS, { doc: { account: true, status: 'verified' } });
    await settle();
    expect([wizard.isInSignup(), wizard.getStatusCode()]).toEqual([false, 'verified']);
    await TestBed.inject(AuthService).logout();
    expect([wizard.getStatus(), wizard.getReturnURL()]).toEqual([{}, undefined]);
  });

  it('drops a status that arrives after the sign-out', async () => {
    await signIn(createdAgo(Time.DAY));
    await TestBed.inject(AuthService).logout();
    // The reply still comes, but the session has changed since the request, so neither the status
    // nor the page changes.
    mockHttp.reply(STATUS, { doc: { email: 'ada@example.test', account: true } });
    await settle();
    expect([wizard.getStatus(), wizard.isInSignup()]).toEqual([{}, true]);
  });
});
