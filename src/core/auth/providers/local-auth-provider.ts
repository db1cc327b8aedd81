import { Service } from '@angular/core';
import { firstValueFrom, timer } from 'rxjs';
import { type RequestPath, RestApi } from '../../api';
import { AuthServiceAddress } from '../auth-service-address';
import { type AuthToken, authorizationOf } from '../auth-token';
import type { User, UserRecord } from '../user';
import { AuthProvider } from './auth-provider';
import { accountOf, type SignInReply } from './sign-in-reply';

const AUTHENTICATE = ['auth', 'local', 'authenticate'];

/** Time for the application to clear the administrator's data before another user arrives. */
const IMPERSONATION_PAUSE_MS = 2000;

/** Signs in with e-mail address and password, and renews the token of every kind of sign-in. */
@Service()
export class LocalAuthProvider extends AuthProvider {
  private readonly api = new RestApi(AuthServiceAddress);

  getName(): string {
    return 'local';
  }

  async login(email: string, password: string): Promise<User> {
    return this.setAuthUser(await this.requestAccount(AUTHENTICATE, { email, password }));
  }

  /** Checks the credentials without signing anybody in, and gives the current user. */
  async authenticate(email: string, password: string): Promise<User | null> {
    await this.requestAccount(AUTHENTICATE, { email, password });
    return this.auth.getUser();
  }

  /** Fails when the credentials are refused. */
  async verify(email: string, password: string): Promise<true> {
    await this.authenticate(email, password);
    return true;
  }

  async register(email: string, password: string): Promise<User> {
    const path = ['auth', 'local', 'register'];
    return this.setAuthUser(await this.requestAccount(path, { email, password }));
  }

  /** Adds signing in by e-mail to the current account. */
  connect(email: string, password: string): Promise<User | null> {
    return this.updateAccount(
      this.requestAccount(['auth', 'connect', 'local'], { email, password }),
    );
  }

  /** Gives null when the user signed out, or another one in, before the reply came. */
  refresh(token: AuthToken): Promise<User | null> {
    const reply = this.api.get<SignInReply>(['auth', 'refresh'], {
      headers: authorizationOf(token),
    });
    return this.updateAccount(accountOf(reply, 'local'));
  }

  sendPasswordResetEmail(email: string): Promise<string> {
    const path = ['auth', 'local', 'reset_password'];
    return firstValueFrom(this.api.text('POST', path, { body: { email } }));
  }

  sendVerification(user: UserRecord): Promise<string> {
    const path = ['users', user.id, 'send_verification'];
    return firstValueFrom(this.api.text('POST', path, { body: user }));
  }

  async impersonate(id: string): Promise<User> {
    const account = await this.requestAccount(['admin', 'auth', 'impersonate'], { id });
    await this.auth.logout();
    await firstValueFrom(timer(IMPERSONATION_PAUSE_MS));
    return this.setAuthUser(account);
  }

  setPassword(id: string, password?: string): Promise<{ password: string }> {
    const path = ['admin', 'auth', 'set_password'];
    return firstValueFrom(this.api.post<{ password: string }>(path, { id, password }));
  }

  async logout(): Promise<void> {
    this.removeAuthUser();
  }

  private requestAccount(path: RequestPath, body: object): Promise<UserRecord> {
    return accountOf(this.api.post<SignInReply>(path, body), 'local');
  }

  private async updateAccount(request: Promise<UserRecord>): Promise<User | null> {
    const session = this.auth.getSession();
    const account = await request;
    return session === this.auth.getSession() ? this.setAuthUser(account) : null;
  }
}
