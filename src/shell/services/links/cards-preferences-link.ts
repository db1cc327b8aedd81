import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AuthService } from '#core';
import { NamedOutletService } from '#navigation';
import { SignupWizardService } from '../login';

/** The page for currency and price source, as commands for the detail outlet. */
export const CARDS_PREFERENCES = ['preferences', 'cards'];

/** Where the currency buttons lead. */
@Service()
export class CardsPreferencesLink {
  private readonly auth = inject(AuthService);
  private readonly outlets = inject(NamedOutletService);
  private readonly router = inject(Router);
  private readonly signup = inject(SignupWizardService);

  /** Opens the page, by default with a link back to the current URL. A visitor goes to sign-up. */
  async goToCardsPreferences({ backLink = true } = {}): Promise<void> {
    const { url } = this.router;
    if (!this.auth.isAuthenticated()) return this.signup.goToSignup({ returnURL: url });
    const queryParams = backLink ? { detailBackHref: url } : undefined;
    await this.outlets.navigate(CARDS_PREFERENCES, { queryParams });
  }
}
