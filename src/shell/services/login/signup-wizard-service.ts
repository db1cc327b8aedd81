import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isActive, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { NamedOutletService, PATH_SUBSET, withoutOutlets } from '#navigation';
import {
  AuthService,
  DynamicStore,
  inAppUrl,
  type SignupStatus,
  type User,
  UsersClient,
} from '#core';
import { pausable, shareDistinct } from '#util';

export interface SignupWizardState {
  /** Where to go when signing up has ended. */
  returnURL?: string;
  status: Partial<SignupStatus>;
}

interface ReturnOptions {
  returnURL?: string | null;
}

/** An account that is younger has just been made by the wizard, which still has steps to show. */
const NEW_ACCOUNT_MS = 15_000;

/** What the sign-up pages know between their steps. */
@Service()
export class SignupWizardService {
  static readonly ROUTE = ['/', 'signup'];

  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly users = inject(UsersClient);
  private readonly store = DynamicStore.createStore<SignupWizardState>({
    name: 'signup-wizard',
    initialState: { status: {} },
    reentrant: true,
    resettable: true,
  });
  /** Paused after the first, so that renewals of the same sign-in don't count. */
  private readonly returningUsers$ = pausable(
    this.auth.authenticated$.pipe(
      filter(({ created }) => Date.now() - Date.parse(created ?? '') > NEW_ACCOUNT_MS),
    ),
    true,
  );

  readonly ui$ = this.store.query.select().pipe(shareDistinct());
  readonly status$ = this.store.query.select('status');
  readonly userEmail$ = this.store.query.select(({ status }) => status.email ?? null);
  readonly loginProviders$ = this.store.query.select(({ status }) => status.providers);
  readonly returnURL$ = this.store.query.select('returnURL');
  readonly user$ = this.auth.authenticatedUser$.pipe(shareDistinct());

  constructor() {
    this.user$.pipe(takeUntilDestroyed()).subscribe(({ local }) => this.setEmail(local.email));
    this.returningUsers$.pipe(takeUntilDestroyed()).subscribe((user) => void this.welcome(user));
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.returningUsers$.resume();
      this.store.reset();
    });
    void this.ready().then(() => {
      if (!this.auth.isAuthenticated()) this.returningUsers$.resume();
    });
  }

  ready(): Promise<void> {
    return this.auth.ready();
  }

  async goToSignup({ returnURL }: ReturnOptions = {}): Promise<void> {
    if (this.auth.isAuthenticated()) return;
    this.setReturnURL(inAppUrl(returnURL) ?? this.router.url);
    const outlets = { primary: ['signup'], [NamedOutletService.DETAIL_OUTLET_NAME]: null };
    await this.navigation.navigateForward(['/', { outlets }]);
  }

  goTo(options?: ReturnOptions): Promise<void> {
    return this.goToSignup(options);
  }

  exit(): Promise<boolean> {
    const address = this.getReturnURL();
    return address ? this.router.navigateByUrl(address) : this.navigation.navigateRoot('/');
  }

  getReturnURL(): string | undefined {
    return this.store.getValue().returnURL;
  }

  /** Ignores the sign-up and login pages themselves. An outside URL counts as none. */
  setReturnURL(address: string | null | undefined): void {
    const own = inAppUrl(address);
    // The router's URL also names the outlets that are open only for the moment.
    const returnURL = own && String(withoutOutlets(this.router.parseUrl(own), 'modal', 'loader'));
    if (!/signup|login/.test(returnURL ?? '')) this.update({ returnURL });
  }

  getEmail(): string | undefined {
    return this.getStatus().email;
  }

  setEmail(email: string | null | undefined): void {
    this.updateStatus({ email: email ?? undefined });
  }

  getStatus(): Partial<SignupStatus> {
    return this.store.getValue().status;
  }

  setStatus(status: Partial<SignupStatus> | null | undefined): void {
    this.update({ status: status ?? {} });
  }

  /** The back end's code for the address, and "unknown" before it has been asked. */
  getStatusCode(): string {
    return this.getStatus().status ?? 'unknown';
  }

  isInSignup(): boolean {
    return isActive(
      this.router.createUrlTree(SignupWizardService.ROUTE),
      this.router,
      PATH_SUBSET,
    )();
  }

  isNewAccount(): boolean {
    return this.getStatus().account !== true;
  }

  update(change: Partial<SignupWizardState>): void {
    this.store.update(change);
  }

  updateStatus(change: Partial<SignupStatus>): void {
    this.setStatus({ ...this.getStatus(), ...change });
  }

  /** Whoever signs in to an older account has nothing more to do on the sign-up pages. */
  private async welcome(user: User): Promise<void> {
    this.returningUsers$.pause();
    const session = this.auth.getSession();
    const request = this.users.getSignupStatus(user.local.email || this.getEmail());
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (!reply || session !== this.auth.getSession()) return;
    this.setStatus(reply.doc);
    if (this.isInSignup()) await this.exit();
  }
}
