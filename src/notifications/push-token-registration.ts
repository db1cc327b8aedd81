import { ErrorHandler, inject, Service } from '@angular/core';
import { combineLatest, concatMap, type Subscription } from 'rxjs';
import { AuthService, PushTokenClient } from '#core';
import type { PushProvider } from './push-provider';

/** Keeps the back end's record of this device's token in step with the token and the sign-in. */
@Service()
export class PushTokenRegistration {
  private readonly auth = inject(AuthService);
  private readonly client = inject(PushTokenClient);
  private readonly errors = inject(ErrorHandler);

  follow(provider: PushProvider): Subscription {
    let lastToken: string | null = null;
    const register = async (token: string | null, isSignedIn: boolean) => {
      if (token) {
        lastToken = token;
        if (!isSignedIn) await this.client.logoutPush(token).catch(() => undefined);
        await this.client.loginPush(token);
      } else if (lastToken) {
        await this.client.deletePush(lastToken);
      }
    };
    // One after another: a slow registration must not overtake the deletion that follows it.
    return combineLatest([provider.token$, this.auth.isAuthenticated$])
      .pipe(
        concatMap(([token, isSignedIn]) =>
          register(token, isSignedIn).catch((error: unknown) => this.errors.handleError(error)),
        ),
      )
      .subscribe();
  }
}
