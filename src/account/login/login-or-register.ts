import type { LocalAuthProvider, User } from '#core';

/** Whoever "creates" an account that they have already, with its password, is simply signed in. */
export function loginOrRegister(
  local: LocalAuthProvider,
  { email, password }: { email: string; password: string },
): Promise<User> {
  return local.login(email, password).catch(() => local.register(email, password));
}
