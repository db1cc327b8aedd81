import type { AuthService } from '../auth-service';
import type { User, UserRecord } from '../user';

/** One way of turning credentials into an account. `AuthService` wires it and keeps the user. */
export abstract class AuthProvider {
  protected auth!: AuthService;
  protected setAuthUser!: (record: UserRecord) => User;
  protected removeAuthUser!: () => void;

  abstract getName(): string;

  abstract logout(): Promise<void>;

  async init(): Promise<void> {}

  setAuthService(auth: AuthService): void {
    this.auth = auth;
  }

  setAuthenticatedUserCB(signIn: (record: UserRecord) => User): void {
    this.setAuthUser = signIn;
  }

  setRemoveAuthenticatedUserCB(signOut: () => void): void {
    this.removeAuthUser = signOut;
  }
}
