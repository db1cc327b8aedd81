import type { Backend } from '../backend';
import { hashPassword } from './passwords';
import type { Session } from './sessions';
import type { Profile, User } from './users';

export interface AccountChanges {
  email?: string;
  password?: string;
  profile?: Profile;
}

/** Sets a password, and shuts out whoever knew the old one or holds a link to reset it. */
export function replacePassword(
  { database, users, sessions, mailLinks }: Backend,
  userId: string,
  passwordHash: string,
  staysSignedIn?: Session,
): void {
  database.transaction(() => {
    users.setPasswordHash(userId, passwordHash);
    sessions.endAll(userId, staysSignedIn);
    mailLinks.revoke('reset', userId);
  });
}

/** Makes all of a user's changes to their own account, or none. */
export async function changeAccount(
  backend: Backend,
  session: Session,
  { email, password, profile }: AccountChanges,
  origin: string,
): Promise<User> {
  const { database, users, sessions, mailLinks } = backend;
  const { userId } = session;
  const passwordHash = password && (await hashPassword(password));
  return database.transaction(() => {
    sessions.requireStillOpen(session);
    if (profile) users.setProfile(userId, { ...users.get(userId).profile, ...profile });
    if (passwordHash) replacePassword(backend, userId, passwordHash, session);
    if (email && users.setEmail(userId, email)) {
      // What was sent to the former address proves nothing about the new one.
      mailLinks.revoke('reset', userId);
      mailLinks.revoke('verify', userId);
      mailLinks.send('verify', users.get(userId), origin);
    }
    return users.get(userId);
  });
}
