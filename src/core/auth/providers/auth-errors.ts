import type { IdentityCredential } from '#platform';
import type { UserRecord } from '../user';

/** Thrown as this very text when the user closes the identity service's pop-up. */
export const USER_CANCELLED = 'USER_CANCELLED';

/** The identity to be linked belongs to another account, which is `user`. */
export class AuthError extends Error {
  override readonly name = 'AuthError';

  constructor(
    message: string,
    readonly user?: UserRecord,
  ) {
    super(message);
  }
}

export class IdentityError extends Error {
  declare code?: string;
  declare credential?: IdentityCredential | null;

  /** Takes a message, or a failure of the identity service whose fields it copies. */
  constructor(source: string | { message?: string }) {
    super(typeof source === 'string' ? source : source.message);
    if (typeof source !== 'string') Object.assign(this, source);
  }
}

export class PopupBlockedError extends IdentityError {
  constructor(source = 'Pop-up window was blocked.') {
    super(source);
  }
}

/** The e-mail address is registered with another credential. */
export class CredentialConflictError extends IdentityError {}
