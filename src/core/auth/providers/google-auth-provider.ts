/*
 * Adds one-tap sign-in to the shared Google sign-in. The script is loaded and initialized once, on
 * first use, and a tapped credential goes to the cloud provider, whose state listener completes
 * the sign-in. Any sign-in that `signedIn$` announces hides the prompt.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ONE_TAP, type OneTapApi } from '#platform';
import { Environment } from '../../config';
import { ScriptLoaderService } from '../../runtime';
import type { User } from '../user';
import { SocialAuthProvider } from './social-auth-provider';

@Service()
export class GoogleAuthProvider extends SocialAuthProvider {
  private readonly scripts = inject(ScriptLoaderService);
  private readonly findOneTap = inject(ONE_TAP);
  private oneTap?: Promise<OneTapApi | undefined>;
  protected readonly scopes = [];

  constructor() {
    super();
    this.cloud.signedIn$.pipe(takeUntilDestroyed()).subscribe(() => void this.hideOneTap());
  }

  getName() {
    return 'google' as const;
  }

  /** Gives nothing when one-tap sign-in is not set up, or its script was blocked. */
  initializeOneTap(): Promise<OneTapApi | undefined> {
    return (this.oneTap ??= this.loadOneTap());
  }

  async loginOneTap(): Promise<User | null> {
    await this.auth.ready();
    // Startup may resume a user, who then needs no prompt.
    await this.cloud.init();
    if (!this.auth.isAuthenticated()) {
      const oneTap = await this.initializeOneTap();
      if (!oneTap) return null;
      await new Promise<void>((resolve) =>
        oneTap.prompt((moment) => {
          // A displayed prompt keeps the wait going; any other moment ends it, and so does one
          // without `isDisplayed`.
          if (!moment.isDisplayed?.()) resolve();
        }),
      );
    }
    // The wait covers the prompt, not the exchange of a tapped credential, so this can still be
    // null after a tap.
    return this.auth.getUser();
  }

  async hideOneTap(): Promise<void> {
    // Reads the field instead of calling `initializeOneTap`, so hiding never loads the script.
    (await this.oneTap)?.cancel();
  }

  private async loadOneTap(): Promise<OneTapApi | undefined> {
    const { clientId } = Environment.firebase;
    if (!this.isAvailable() || !clientId) return undefined;
    await this.scripts.loadScripts(Environment.ONE_TAP_SCRIPT_URL);
    const oneTap = this.findOneTap();
    oneTap?.initialize({
      client_id: clientId,
      callback: ({ credential }) => void this.cloud.loginWithCredential({ idToken: credential }),
    });
    return oneTap;
  }
}
