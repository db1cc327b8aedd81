/*
 * Issues, looks up and withdraws the links that prove someone can read an address. `send` stores a
 * digest and prints the token, and `ownerOf` finds the user by hashing the token again. Looking up
 * doesn't use a link up: the caller must call `revoke` together with the change that the link
 * allows.
 */
import { hash, randomBytes } from 'node:crypto';
import type { Database } from '../database';
import type { User } from './users';

const HOUR = 3_600_000;

/**
 * `mailPageRoutes` registers its routes under these same paths, so link and page can't drift
 * apart.
 */
export const MAILS = {
  reset: {
    subject: 'Set a new password',
    path: '/api/v1/auth/local/new_password',
    lifetime: 2 * HOUR,
  },
  verify: {
    subject: 'Confirm your address',
    path: '/api/v1/auth/local/verify',
    lifetime: 72 * HOUR,
  },
};

export type MailPurpose = keyof typeof MAILS;

/** Mails with a link that works once. They are printed, and only a digest of the link is kept. */
export class MailLinks {
  constructor(private readonly database: Database) {
    database.exec(`CREATE TABLE IF NOT EXISTS mail_links (
      digest TEXT PRIMARY KEY,
      purpose TEXT NOT NULL,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      expires INTEGER NOT NULL
    )`);
  }

  send(purpose: MailPurpose, { id, local }: User, origin: string): void {
    const { subject, path, lifetime } = MAILS[purpose];
    const token = randomBytes(24).toString('base64url');
    // Only expired rows go. Earlier links that are still in time keep working beside the new one
    // until `revoke`.
    this.database.run('DELETE FROM mail_links WHERE expires <= ?', Date.now());
    this.database.run(
      'INSERT INTO mail_links VALUES (?, ?, ?, ?)',
      hash('sha256', token),
      purpose,
      id,
      Date.now() + lifetime,
    );
    console.log(`Mail to ${local.email}: ${subject}\n  ${origin}${path}?token=${token}`);
  }

  /** The id of the user whom a link was sent to, while it still works. */
  ownerOf(purpose: MailPurpose, token: string): string | undefined {
    return this.database.get<{ id: string }>(
      'SELECT user_id AS id FROM mail_links WHERE digest = ? AND purpose = ? AND expires > ?',
      hash('sha256', token),
      purpose,
      Date.now(),
    )?.id;
  }

  revoke(purpose: MailPurpose, userId: string): void {
    // Takes all of the user's links for this purpose, so using one also ends its duplicates.
    this.database.run('DELETE FROM mail_links WHERE purpose = ? AND user_id = ?', purpose, userId);
  }
}
