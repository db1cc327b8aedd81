import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { SyncResults, type TooLargeItem } from '#core';
import { PromptsService } from '#ui';
import { Time } from '#util';

const SHOWN_FOR_MS = 15_000;
/** Every run fails anew, and some follow each other within seconds. */
const REPEATED_AFTER_MS = 5 * Time.MINUTE;

/** Tells the user when a deck or binder is too large for the account, and what helps. */
@Service()
export class SizeWarning {
  private readonly results = inject(SyncResults);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);
  /** When each deck and binder was last spoken of, by id. */
  private readonly warned = new Map<string, number>();

  start(): void {
    this.results.tooLarge$.pipe(takeUntilDestroyed(this.life)).subscribe((item) => this.warn(item));
  }

  private warn({ type, id, name }: TooLargeItem): void {
    if (Time.ageOf(this.warned.get(id)) < REPEATED_AFTER_MS) return;
    this.warned.set(id, Date.now());
    const kind = type === 'DECK_SYNC' ? 'deck' : 'binder';
    void this.prompts.notifyMessage({
      header: `${name ? `"${name}"` : `This ${kind}`} is too large for your account.`,
      message: `Its changes are on this device only. Move cards to another ${kind}, and it will be saved again.`,
      color: 'danger',
      duration: SHOWN_FOR_MS,
    });
  }
}
