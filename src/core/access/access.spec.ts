/*
 * Checks access in three layers: the bare rule function with a table of users and owners, the
 * service with its overrides under fake time, and the two guards through a real router. The rules
 * mostly come from the application's own actions, so a change to those can fail a row here. Each
 * guard test makes one navigation and compares the address at which the router ends up.
 */
import { Component, computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { User, type UserRecord } from '../auth';
import { OTHER_USER_ID, provideTestCore, signIn, TEST_USER_ID, testUser } from '../testing';
import { AccessGuard, type AccessGuardOptions } from './access-guard';
import { type AccessRule, ruleAllows } from './access-rule';
import { AccessService } from './access-service';
import { AuthGuard } from './auth-guard';

const { admin, arena, decks, general } = AccessService.actions;
/**
 * Combined with the admin role, this token still passes USE_ADMIN_TOOLS, while SAVE_TO_DECKS
 * refuses its holder.
 */
const expired = { token: 'old', expires: 1 };

// The service and guard tests switch to fake timers, which would otherwise leak into the tests
// after them.
afterEach(() => vi.useRealTimers());

describe('ruleAllows', () => {
  // Each row holds a rule, the user's fields (null for a visitor), the owner's id and the expected
  // answer. The owner with blanks around it passes because ids are trimmed first, and `ada` fails
  // although both ids match, because an owner's id must also be a UUID.
  it.each<[AccessRule, Partial<UserRecord> | null, string | undefined, boolean]>([
    [decks.ADD_DECK, null, undefined, true],
    [arena.CONNECT, { role: 'admin' }, undefined, false],
    [decks.SAVE_TO_DECKS, {}, undefined, true],
    [decks.SAVE_TO_DECKS, { token: expired }, undefined, false],
    [admin.USE_ADMIN_TOOLS, { role: 'admin', token: expired }, undefined, true],
    [admin.USE_ADMIN_TOOLS, null, undefined, false],
    [general.ACCESS_BETA, { role: 'beta' }, undefined, true],
    [general.ACCESS_BETA, { role: 'bet' }, undefined, false],
    [decks.EDIT_DECK, null, undefined, true],
    [decks.EDIT_DECK, null, TEST_USER_ID, false],
    [decks.EDIT_DECK, {}, ` ${TEST_USER_ID} `, true],
    [decks.EDIT_DECK, { role: 'admin' }, OTHER_USER_ID, false],
    [decks.EDIT_DECK, { id: 'ada' }, 'ada', false],
    [{ name: 'own', userId: true, userIdRefNilIfUnauthenticated: true }, {}, undefined, false],
    [{ name: 'exact', tagsRequired: 'a' }, { tags: ['a'] }, undefined, true],
    [{ name: 'exact', tagsRequired: 'a' }, { tags: ['a', 'b'] }, undefined, false],
    [{ name: 'any', tagsAllowed: ['b', 'c'] }, { tags: ['a', 'b'] }, undefined, true],
    [{ name: 'flag', denyAll: 'no' }, null, undefined, true],
  ])('%j for %j and the owner %j: %s', (rule, fields, userId, allowed) => {
    // Null stays null and so means a visitor, whereas an empty record makes a signed-in test user
    // with default fields.
    expect(ruleAllows(rule, fields && new User(testUser(fields)), { userId })).toBe(allowed);
  });
});

describe('AccessService', () => {
  it('tells streams and signals of overrides and of the user', async () => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: provideTestCore() });
    const access = TestBed.inject(AccessService);
    const allowed = computed(() => access.can(general.ACCESS_BETA));
    const seen: boolean[][] = [];
    // Pairs each streamed answer with the signal's at the same moment, so a stream that ran ahead
    // of the signal would show up as an unequal pair.
    access.can$(general.ACCESS_BETA).subscribe((can) => seen.push([can, allowed()]));

    access.override(general.ACCESS_BETA, true, { timeout: 1000 });
    // Replaces the first override and its timer. Had that timer survived, the answer would fall
    // back at 1000 ms and fail the check at 4999 ms.
    access.override(general.ACCESS_BETA, true, { timeout: 5000 });
    vi.advanceTimersByTime(4999);
    expect(allowed()).toBe(true);
    vi.advanceTimersByTime(1);
    await signIn({ role: 'beta' });
    // The four answers are the start, the override, its end at 5000 ms and the sign-in. The second
    // override adds none, as the answer stayed true.
    expect(seen).toEqual([false, true, false, true].map((can) => [can, can]));
  });
});

describe('guards', () => {
  @Component({ template: '' })
  class Page {}

  async function visit(url: string, role: string | null, accessGuard?: AccessGuardOptions) {
    // The inner `page` route carries 0 under the guard's key, which is false-ish, so the options
    // must be found on its parent `area`.
    const routes = [
      { path: '', pathMatch: 'full' as const, component: Page },
      { path: 'login', component: Page },
      { path: 'decks', canLoad: [AuthGuard], loadChildren: () => [{ path: '', component: Page }] },
      {
        path: 'area',
        data: { accessGuard },
        component: Page,
        children: [
          { path: 'page', data: { accessGuard: 0 }, canActivate: [AccessGuard], component: Page },
        ],
      },
    ];
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideRouter(routes)] });
    if (role) await signIn({ role });
    const router = TestBed.inject(Router);
    await router.navigateByUrl(url);
    // A guard may start its redirect without waiting for it, as `AuthGuard` does, so time is given
    // for that second navigation to finish.
    await vi.advanceTimersByTimeAsync(100);
    const reached = router.url;
    // Puts the browser's address back, since it outlives the test bed and could affect the next
    // test.
    history.replaceState(null, '', '/');
    return reached;
  }

  it.each([
    [null, '/login?returnURL=%2Fdecks'],
    ['user', '/decks'],
  ])('AuthGuard takes %s to %s', async (role, reached) => {
    expect(await visit('/decks', role)).toBe(reached);
  });

  // Each row gives the role, the options on the parent route and the final address. A visitor
  // passes as `anonymous`, and the fourth row shows the refused address travelling along as
  // `originURL`.
  it.each<[string | null, AccessGuardOptions, string]>([
    [null, { allowedRoles: ['anonymous'] }, '/area/page'],
    ['admin', { allowedRoles: ['admin', 'beta'] }, '/area/page'],
    ['user', { allowedRoles: ['anonymous'], failureRoute: '/login', silent: true }, '/login'],
    ['user', { allowedRoles: ['admin'], failureRoute: ['/'] }, '/?originURL=%2Farea%2Fpage'],
    ['admin', { requiredRoles: ['admin'] }, '/'],
  ])('AccessGuard takes %s with %j to %s', async (role, options, reached) => {
    expect(await visit('/area/page', role, options)).toBe(reached);
  });
});
