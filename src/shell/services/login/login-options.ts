import type { User } from '#core';

export interface LoginOptions {
  /** The mode in which the login page opens. */
  mode?: 'login' | 'signup';
  /** The login page is shown in the modal. */
  modalMode?: boolean;
  /** Signing up goes through the sign-up pages instead of the login page. */
  useSignupRoute?: boolean;
  /** An address to offer. */
  email?: string;
  /** Names the calling page for analytics. */
  page?: string;
  successCallback?: (user: User) => unknown;
  /** Takes the place of the success callback for an account that is not complete. */
  incompleteCallback?: (user: User) => unknown;
  /** The flow has ended with nobody signed in. */
  cancelledCallback?: () => unknown;
}
