/*
 * Describes an account as plain data and wraps it in a class that answers questions about it. The
 * constructor copies the record and fills in the two parts that the methods read without checking.
 * The completeness tests build on one another, and each answer is worked out anew from the current
 * fields.
 */
import type { IdentityProviderName } from '#platform';
import type { DiscordDetails, Preferences } from '../users/preferences';
import { type AuthToken, isTokenActive } from './auth-token';

export interface LocalSignIn {
  email?: string;
  /** The e-mail address is confirmed. */
  verified?: boolean;
  /** A password is set. */
  linked?: boolean;
  /** Present only while a new password is being sent. */
  password?: string;
}

export interface UserProfile {
  name?: string;
  phone?: string;
  photo?: string;
  dcinumber?: string;
}

export interface LinkedIdentity {
  id?: string;
  photo?: string;
}

export interface PlaneswalkerPoints {
  lifetime?: number;
  yearly?: number;
  yearlySeasonEnd?: string;
  professional?: number;
  professionalSeasonEnd?: string;
}

/** An account as the back end sends it. */
export class UserRecord {
  /**
   * `declare` states a type without creating a property, so a field that the record lacks stays
   * absent.
   */
  declare id: string;
  declare role?: string;
  declare tags?: string[];
  declare created?: string;
  declare logins?: number;
  /** Proves the user's identity to the support chat. */
  declare hash?: string;
  declare token?: AuthToken;
  declare local?: LocalSignIn;
  declare profile?: UserProfile;
  declare firebase?: { identities?: Record<string, unknown> };
  declare apple?: LinkedIdentity;
  declare facebook?: LinkedIdentity;
  declare google?: LinkedIdentity;
  declare metadata?: { planeswalkerPoints?: PlaneswalkerPoints };
  declare social?: { discord?: DiscordDetails | null };
  declare preferences?: Preferences;
}

export class User extends UserRecord {
  declare local: LocalSignIn;
  declare profile: UserProfile;

  constructor(record: UserRecord) {
    super();
    // A shallow copy: nested objects remain shared with the record, so a change to one shows in
    // both.
    Object.assign(this, record);
    this.local ??= {};
    this.profile ??= {};
  }

  /**
   * Judges the token passed in, not the user's own, which `isAuthenticated` does.
   */
  isTokenActive(token: AuthToken | null | undefined): boolean {
    return isTokenActive(token);
  }

  isAuthenticated(): boolean {
    return isTokenActive(this.token);
  }

  isConnectedTo(provider: IdentityProviderName): boolean {
    return !!this[provider]?.id;
  }

  /**
   * Reads the `firebase` map, whereas `isConnectedTo` reads the provider's own field.
   */
  isConnectedToAny(): boolean {
    return Object.keys(this.firebase?.identities ?? {}).length > 0;
  }

  getFirstName(): string | undefined {
    // "First Last" gives "First", and "Last, First" gives "Last". A blank name gives undefined.
    return this.profile.name?.trim().split(/[\s,]/)[0] || undefined;
  }

  isEmailConfigured(): boolean {
    return !!this.local.email;
  }

  isEmailVerified(): boolean {
    return this.isEmailConfigured() && this.local.verified === true;
  }

  isPasswordConfigured(): boolean {
    return this.local.linked === true;
  }

  isPhoneConfigured(): boolean {
    return !!this.profile.phone;
  }

  isFullNameConfigured(): boolean {
    return !!this.profile.name;
  }

  /**
   * A phone number isn't required.
   */
  isProfileComplete(): boolean {
    return this.isFullNameConfigured();
  }

  /**
   * Linked identities don't count: without a confirmed address and a password the account is
   * incomplete.
   */
  isAccountComplete(): boolean {
    return this.isEmailVerified() && this.isPasswordConfigured();
  }

  isUserComplete(): boolean {
    return this.isAccountComplete() && this.isProfileComplete();
  }
}
