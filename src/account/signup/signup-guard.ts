import { ErrorHandler, inject, Service, untracked } from '@angular/core';
import { Router } from '@angular/router';
import {
  AuthService,
  getQueryParam,
  RouteGuardBase,
  type SignupStatus,
  type User,
  UsersClient,
} from '#core';
import { SignupWizardService } from '#shell/services';
import { lookUpStatus } from './look-up-status';

export interface SignupGuardOptions {
  /** Where to go instead of the guarded step, when `nextWhen` holds. */
  nextRoute?: string[];
  nextWhen?: (
    user: User | null,
    status: Partial<SignupStatus>,
    url: string,
  ) => boolean | Promise<boolean>;
}

/** The e-mail address that a link into the wizard carries. */
export function linkedEmailOf(url: string): string | undefined {
  // The router reads the "+" of "ada+decks@…" as a space.
  return getQueryParam('signup-email', url)?.trim().replaceAll(' ', '+');
}

/** Holds a step of the wizard back until the status of the visitor's address is known. */
@Service()
export class SignupGuard extends RouteGuardBase<SignupGuardOptions> {
  static readonly DATA_KEY = 'signupGuard';

  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);
  private readonly signup = inject(SignupWizardService);
  private readonly users = inject(UsersClient);
  private readonly errors = inject(ErrorHandler);
  private loaded?: Promise<void>;

  getOptionsKey(): string {
    return SignupGuard.DATA_KEY;
  }

  /** Asks once. It asks again after a failure, and for a link that brings another address. */
  ready(url = this.router.url): Promise<void> {
    const linked = linkedEmailOf(url);
    if (linked && linked !== this.signup.getEmail()) this.loaded = undefined;
    return (this.loaded ??= this.load(linked).catch((error: unknown) => {
      this.loaded = undefined;
      throw error;
    }));
  }

  async canActivateOrLoad(url: string, options: SignupGuardOptions = {}): Promise<boolean> {
    const { nextRoute, nextWhen } = options;
    const running = () => untracked(this.router.currentNavigation)?.id;
    const navigation = running();
    // The steps can do without the status: the last one signs in or registers, whichever works.
    await this.ready(url).catch((error: unknown) => this.errors.handleError(error));
    if (!nextRoute || !(await nextWhen?.(this.auth.getUser(), this.signup.getStatus(), url))) {
      return true;
    }
    // The user, or another guard, may have gone elsewhere during the lookup.
    if (running() === navigation) {
      const { queryParams } = this.router.parseUrl(url);
      void this.router.navigate(nextRoute, { queryParams, replaceUrl: true });
    }
    return false;
  }

  onAccessDenied(): void {
    // A refusal has redirected already.
  }

  private async load(linked?: string): Promise<void> {
    await this.signup.ready();
    const email = linked ?? this.signup.getEmail();
    if (!email) return;
    if (email !== this.signup.getEmail()) this.signup.setStatus({ email });
    this.signup.setStatus(await lookUpStatus(this.users, email));
  }
}
