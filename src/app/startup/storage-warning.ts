import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, filter, of, switchMap, timer } from 'rxjs';
import { getQueryParam, StorageService } from '#core';
import { PromptsService } from '#ui';

const RETRY_DELAY_MS = 2000;
const SHOWN_FOR_MS = 15_000;

/** Tells the user when the device can't save their work, which closing the page would then lose. */
@Service()
export class StorageWarning {
  private readonly storage = inject(StorageService);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);

  start(): void {
    // A page inside somebody else's often has no storage, and nothing is edited there.
    if (getQueryParam('embedded')) return;
    this.storage.isFailing$
      .pipe(
        // A write also fails when a phone suspends the page in the middle of it.
        switchMap((failing) =>
          failing ? timer(RETRY_DELAY_MS).pipe(switchMap(() => this.failsAgain())) : of(false),
        ),
        distinctUntilChanged(),
        filter(Boolean),
        takeUntilDestroyed(this.life),
      )
      .subscribe(() => void this.warn());
  }

  private failsAgain(): Promise<boolean> {
    return this.storage.flush().then(
      () => false,
      () => true,
    );
  }

  private async warn(): Promise<void> {
    await this.prompts.notifyMessage({
      header: 'This device cannot save your changes.',
      message: 'Its storage is full, or the browser blocks it. Closing Quivane may lose them.',
      color: 'danger',
      duration: SHOWN_FOR_MS,
    });
  }
}
