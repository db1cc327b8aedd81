/*
 * Offers social sign-in as a row of icon buttons and reports its course to the parent through
 * outputs. The buttons shown are the injected providers less those that an input switches off. A
 * click and the public method for a single provider both end in `login`, which emits the start,
 * awaits the controller, and then emits either the user or the error with the provider's name.
 */
import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { User } from '#core';
import { LoginController } from '#shell/services';
import type { IdentityProviderName } from '#platform';
import {
  APPLE,
  FACEBOOK,
  GOOGLE,
  injectSocialProviders,
  type SocialLoginError,
  type SocialProvider,
} from './social-providers';

/** One button for each identity provider. The page around it tells the user of failures. */
@Component({
  selector: 'qv-login-buttons-social',
  imports: [IonButton, IonIcon],
  template: `
    @if (headerText() && available.length) {
      <p>{{ headerText() }}</p>
    }
    <div>
      @for (provider of shown(); track provider.id) {
        <ion-button color="secondary" [attr.aria-label]="provider.name" (click)="login(provider)">
          <ion-icon slot="icon-only" aria-hidden="true" [name]="'logo-' + provider.id" />
        </ion-button>
      }
    </div>
  `,
  styleUrl: './login-buttons-social-component.css',
})
export class LoginButtonsSocialComponent {
  readonly email = input<string>();
  readonly headerText = input<string>();
  readonly appleEnabled = input(true, { transform: booleanAttribute });
  readonly facebookEnabled = input(true, { transform: booleanAttribute });
  readonly googleEnabled = input(true, { transform: booleanAttribute });

  readonly loginStarted = output<IdentityProviderName>();
  readonly loginComplete = output<User>();
  readonly loginError = output<SocialLoginError>();

  private readonly controller = inject(LoginController);
  private readonly life = inject(DestroyRef);

  protected readonly available = injectSocialProviders();
  /**
   * The input is looked up by name, so id 'apple' reads `appleEnabled`. A further provider needs
   * an input named after its id.
   */
  protected readonly shown = computed(() =>
    this.available.filter(({ id }) => this[`${id}Enabled`]()),
  );

  loginApple(): Promise<void> {
    return this.login(APPLE);
  }

  loginFacebook(): Promise<void> {
    return this.login(FACEBOOK);
  }

  loginGoogle(): Promise<void> {
    return this.login(GOOGLE);
  }

  async login({ id, name }: SocialProvider): Promise<void> {
    this.loginStarted.emit(id);
    try {
      const user = await this.controller.loginSocial(id, { email: this.email() });
      // The component may be gone by the time the sign-in ends, and an Angular output throws when
      // it emits after its component was destroyed.
      if (!this.life.destroyed) this.loginComplete.emit(user);
    } catch (error) {
      if (!this.life.destroyed) this.loginError.emit({ error, provider: name });
    }
  }
}

export const LoginButtonsSocialModule = [LoginButtonsSocialComponent] as const;
