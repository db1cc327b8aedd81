import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, filter, of, switchMap, timer } from 'rxjs';
import { getQueryParam, StorageService } from '#core';
import { RELOAD_PAGE, WebStorage } from '#platform';
import { PromptsService, type ToastPromptOptions } from '#ui';

const RETRY_DELAY_MS = 2000;
const SHOWN_FOR_MS = 15_000;
/** Set from the first run without the database until it opens again: some browsers never allow it. */
const MISSING_KEY = 'database_missing';

const UNREADABLE = {
  missing: {
    header: 'The decks and binders on this device could not be read.',
    message: 'Nothing is lost. Close other tabs of Quivane, then reload.',
    color: 'danger',
  },
  late: {
    header: 'Your decks and binders can be read again.',
    message: 'Reload to see them. What you have done since stays.',
    color: 'primary',
  },
};

/**
 * Tells the user when the device can't save their work, which closing the page would then lose, and
 * when it can't read what they have saved earlier.
 */
@Service()
export class StorageWarning {
  private readonly storage = inject(StorageService);
  private readonly prompts = inject(PromptsService);
  private readonly remembered = inject(WebStorage);
  private readonly reload = inject(RELOAD_PAGE);
  private readonly life = inject(DestroyRef);
  private readonly databaseState$ = toObservable(this.storage.databaseState);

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
      .subscribe(() => void this.warnOfLoss());
    this.databaseState$.pipe(takeUntilDestroyed(this.life)).subscribe((state) => {
      if (state === 'usual' || (state === 'missing' && this.remembered.get(MISSING_KEY))) return;
      this.remembered.set(MISSING_KEY, true);
      void this.offerReload(UNREADABLE[state]);
    });
    void this.storage.ready().then(() => {
      if (this.storage.databaseState() === 'usual') this.remembered.remove(MISSING_KEY);
    });
  }

  private failsAgain(): Promise<boolean> {
    return this.storage.flush().then(
      () => false,
      () => true,
    );
  }

  private async warnOfLoss(): Promise<void> {
    await this.prompts.notifyMessage({
      header: 'This device cannot save your changes.',
      message: 'Its storage is full, or the browser blocks it. Closing Quivane may lose them.',
      color: 'danger',
      duration: SHOWN_FOR_MS,
    });
  }

  private async offerReload(options: ToastPromptOptions): Promise<void> {
    const buttons = [{ text: 'Reload', handler: () => this.reload() }];
    await this.prompts.notifyMessage({ ...options, buttons, duration: SHOWN_FOR_MS });
  }
}
