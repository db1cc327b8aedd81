import { firstValueFrom, type Observable } from 'rxjs';
import type { UserRecord } from '../user';

export type SignInReply = { user?: Omit<UserRecord, 'token'>; token?: string } | null;

const EXPIRY = {
  local: () => 37_324_800_000_000,
  social: () => Date.now() + 2_592_000_000_000,
};

/** The account of a sign-in reply with its token stamped in. It is not signed in yet. */
export async function accountOf(
  request: Observable<SignInReply>,
  kind: keyof typeof EXPIRY,
): Promise<UserRecord> {
  const { user, token } = (await firstValueFrom(request)) ?? {};
  if (!user || !token) throw new Error('Response did not contain user data or JSON web token.');
  return { ...user, profile: user.profile ?? {}, token: { token, expires: EXPIRY[kind]() } };
}
