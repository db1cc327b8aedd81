import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AuthService } from '#core';
import { PromptsService } from '#ui';

const SHOWN_FOR_MS = 15_000;

/** Says why the user is sent home when their sign-in has ended, be it before the page was opened. */
@Service()
export class SignInWarning {
  private readonly auth = inject(AuthService);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);

  start(): void {
    this.auth.expired$
      .pipe(
        // They may have signed in again before the warning could start.
        filter(() => this.auth.hasExpired()),
        takeUntilDestroyed(this.life),
      )
      .subscribe(() => void this.warn());
  }

  private async warn(): Promise<void> {
    await this.prompts.notifyMessage({
      header: 'Your sign-in has expired.',
      message: 'Log in again to go on. Changes that were not sent yet are kept on this device.',
      color: 'warning',
      duration: SHOWN_FOR_MS,
    });
  }
}
