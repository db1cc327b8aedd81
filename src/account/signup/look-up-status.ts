import { firstValueFrom } from 'rxjs';
import type { SignupStatus, UsersClient } from '#core';

/** An address of which the back end has no record is a new one. */
export async function lookUpStatus(
  users: UsersClient,
  email: string,
): Promise<Partial<SignupStatus>> {
  const reply = await firstValueFrom(users.getSignupStatus(email));
  return reply?.doc ?? { email, account: false };
}
