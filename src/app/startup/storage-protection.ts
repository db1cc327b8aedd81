import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, exhaustMap, first, startWith } from 'rxjs';
import { StorageService, UnsentItems } from '#core';

/** An edit that can be sent has been sent by then. */
const QUIET_MS = 30_000;

/**
 * Asks the browser to keep what no account has: a visitor's decks and binders, and edits that could
 * not be sent. When its disk runs low, a browser may else delete all that a site has stored.
 */
@Service()
export class StorageProtection {
  private readonly storage = inject(StorageService);
  private readonly unsent = inject(UnsentItems);
  private readonly life = inject(DestroyRef);

  /** Asks once in a run at most: some browsers hand the question on to the user. */
  start(): void {
    this.storage.writes$
      .pipe(
        startWith(null),
        debounceTime(QUIET_MS),
        exhaustMap(() => this.unsent.count()),
        first(Boolean, 0),
        takeUntilDestroyed(this.life),
      )
      .subscribe((count) => {
        // A refusal changes nothing. Over plain HTTP there is nobody to ask.
        if (count) navigator.storage?.persist?.().catch(() => undefined);
      });
  }
}
