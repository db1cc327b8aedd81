import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthService, type User } from '#core';
import { LoginController } from './login-controller';
import { SignupWizardService } from './signup-wizard-service';

/** The way into signing in that every page can offer: the login modal, or the sign-up wizard. */
@Component({
  selector: 'qv-login-button',
  imports: [IonButton],
  template: `
    <ion-button
      [color]="color()"
      [fill]="fill()"
      [expand]="expand()"
      [size]="size()"
      (click)="login()"
    >
      {{ label() }}
    </ion-button>
    <ng-content />
  `,
  styles: ':host { display: block } ion-button { margin: 0 }',
})
export class LoginButtonComponent {
  readonly color = input('primary');
  readonly fill = input<IonButton['fill']>();
  readonly expand = input<IonButton['expand']>();
  readonly size = input<IonButton['size']>();
  readonly label = input('Sign up / Log in');
  readonly initialMode = input<'login' | 'signup'>('login');
  /** New users go to the sign-up wizard instead of a form in the modal. */
  readonly useSignupRoute = input(true, { transform: booleanAttribute });

  /** Tells of every sign-in, wherever it was made. */
  readonly onLoggedIn = output<User>();
  readonly onCancelled = output();
  readonly onIncomplete = output();

  private readonly controller = inject(LoginController);
  private readonly signup = inject(SignupWizardService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly signIns = inject(AuthService)
    .authenticated$.pipe(takeUntilDestroyed())
    .subscribe((user) => this.onLoggedIn.emit(user));

  async login(): Promise<void> {
    if (this.useSignupRoute() && this.initialMode() === 'signup') {
      this.signup.setReturnURL(this.router.url);
      await this.navigation.navigateForward(SignupWizardService.ROUTE);
      return;
    }
    // Most pages take the button away at the sign-in, before the modal has closed.
    const isAlive = () => !this.signIns.closed;
    await this.controller.login({
      mode: this.initialMode(),
      useSignupRoute: this.useSignupRoute(),
      successCallback: (user) => isAlive() && this.onLoggedIn.emit(user),
      cancelledCallback: () => isAlive() && this.onCancelled.emit(),
      incompleteCallback: () => isAlive() && this.onIncomplete.emit(),
    });
  }
}

export const LoginButtonModule = [LoginButtonComponent] as const;
