export interface AuthToken {
  /** Issued by the back end, and opaque to us. */
  token: string;
  /** Epoch milliseconds. Set far ahead: in practice the back end decides, at each renewal. */
  expires: number;
}

export function isTokenActive(token: AuthToken | null | undefined): token is AuthToken {
  return !!token?.token && token.expires > Date.now();
}

export function authorizationOf({ token }: AuthToken): { Authorization: string } {
  return { Authorization: `JWT ${token}` };
}
