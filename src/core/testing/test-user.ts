import { TestBed } from '@angular/core/testing';
import { AuthService, RememberMeStrategy, type User, type UserRecord } from '../auth';

export const TEST_USER_ID = '11111111-1111-4111-8111-111111111111';
export const OTHER_USER_ID = '22222222-2222-4222-8222-222222222222';

const memory = new RememberMeStrategy('qv_a_t');

/** An account with an active token, which is "token-" and its id. */
export function testUser(fields: Partial<UserRecord> = {}): UserRecord {
  const id = fields.id ?? TEST_USER_ID;
  return {
    id,
    role: 'user',
    token: { token: `token-${id}`, expires: Number.MAX_SAFE_INTEGER },
    local: { email: 'ada@example.test', verified: true, linked: true },
    profile: { name: 'Ada Quill' },
    ...fields,
  };
}

/** Test files share the local storage, so whatever signs in must be forgotten afterwards. */
export function forgetUserAfterTest(): void {
  onTestFinished(() => memory.delete());
}

/** Signs a user in without any request, and resolves once `authenticated$` has told of it. */
export async function signIn(fields?: Partial<UserRecord>): Promise<User> {
  forgetUserAfterTest();
  const auth = TestBed.inject(AuthService);
  await auth.ready();
  const user = auth.setAuthenticated(testUser(fields));
  await auth.settled();
  return user;
}

/** Plays an earlier run in which the user signed in. Call it before `AuthService` is made. */
export function rememberUser(fields?: Partial<UserRecord>): UserRecord {
  forgetUserAfterTest();
  const user = testUser(fields);
  memory.set(user.token);
  memory.setUser(user);
  return user;
}
